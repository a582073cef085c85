#include "base/legacy/__Array.h"

#include <cstdlib>

#include "base/autoreleased.h"
#include "base/legacy/DataVisitor.h"
#include "base/log.h"
#include "base/typeName.h"

namespace engine {

__Array* __Array::create(std::initializer_list<Ref*> objects) {
    __Array* array = create();
    return array->initWithObjects(objects) ? array : nullptr;
}

__Array* __Array::createWithCapacity(int64_t capacity) {
    auto* array = autoreleased(new __Array);
    array->initWithCapacity(capacity);
    return array;
}

bool __Array::initWithCapacity(int64_t capacity) {
    removeAllObjects();
    _data.ensureExtraCapacity(capacity);
    return true;
}

bool __Array::initWithObjects(std::initializer_list<Ref*> objects) {
    init();
    for (Ref* object : objects) {
        if (!object) break;
        addObject(object);
    }
    return count() > 0;
}

bool __Array::initWithArray(const __Array* other) {
    initWithCapacity(other->count());
    addObjectsFromArray(other);
    return true;
}

Ref* __Array::randomObject() const {
    if (count() == 0) return nullptr;
    float part = static_cast<float>(std::rand()) * 0x1p-31f;
    // The largest numbers round up to 1, which is no place in the array.
    if (part == 1) part = 0;
    return getObjectAtIndex(static_cast<int64_t>(static_cast<float>(count()) * part));
}

bool __Array::isEqualToArray(const __Array* other) const {
    if (count() > other->count()) return false;
    for (int64_t i = 0; i < count(); ++i) {
        if (getObjectAtIndex(i) != other->getObjectAtIndex(i)) return false;
    }
    return true;
}

void __Array::removeLastObject(bool release) {
    if (count() > 0) removeObjectAtIndex(count() - 1, release);
}

void __Array::exchangeObject(const Ref* first, const Ref* second) {
    const int64_t i = getIndexOfObject(first), j = getIndexOfObject(second);
    if (i >= 0 && j >= 0) exchangeObjectAtIndex(i, j);
}

void __Array::reverseObjects() {
    std::reverse(_data.items.begin(), _data.items.end());
}

void __Array::acceptVisitor(DataVisitor& visitor) const {
    visitor.visit(*this);
}

__Array* __Array::clone() const {
    __Array* array = createWithCapacity(count());
    for (const RefPtr<Ref>& object : _data.items) {
        if (!object) break;
        if (const auto* clonable = dynamic_cast<const Clonable*>(object.get())) {
            array->addObject(dynamic_cast<Ref*>(clonable->clone()));
        } else {
            logDebug("%s isn't clonable.", typeName(*object).c_str());
        }
    }
    return array;
}

}  // namespace engine
