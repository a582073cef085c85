#include "base/RefProxy.h"

#include "base/log.h"
#include "base/typeName.h"

namespace engine {

int RefProxy::retain() {
    const int before = _referenceCount.fetch_add(1, std::memory_order_relaxed);
    if (before == 0) {
        logError("ASSERT Proxy Retain Error:%s：Proxy Retain---ref count should be >= 0 ", typeName(*this).c_str());
    }
    return before + 1;
}

void RefProxy::release() {
    const int before = _referenceCount.fetch_sub(1, std::memory_order_acq_rel);
    if (before == 0) {
        logError("ASSERT Proxy Release Error:%s：Proxy Release---ref count should be >= 0 ", typeName(*this).c_str());
    }
    if (before == 1) delete this;
}

}  // namespace engine
