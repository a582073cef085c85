#include "map/ARManager.h"

#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptCalls.h"
#include "script/scriptErrors.h"

namespace engine {

PyObject* ARManager::getFeaturesPoints() const {
    return PyList_New(0);
}

void ARManager::setDelegate(PyObject* object) {
    if (!object && !_delegate) return;
    const PythonHold hold;
    const PyOwned old(std::exchange(_delegate, nullptr));
    if (!object || object == Py_None) return;
    _delegate = PyWeakref_NewRef(object, nullptr);
    ReportPyError();
}

PyObject* ARManager::getDelegate() const {
    return GetPyWeakRefTarget(_delegate);
}

ARManager::Anchor* ARManager::getAnchor(uint64_t identifier) const {
    const auto found = _anchors.find(identifier);
    return found == _anchors.end() ? nullptr : found->second.get();
}

RefPtr<ARManager::Anchor> ARManager::takeAnchor(uint64_t identifier) {
    const auto entry = _anchors.extract(identifier);
    return entry ? entry.mapped() : nullptr;
}

}  // namespace engine
