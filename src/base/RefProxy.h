#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

/// A plain reference count for data that scripts never see: deleted at once, on whichever thread lets go last.
class RefProxy {
public:
    RefProxy() = default;
    virtual ~RefProxy() = default;
    RefProxy(const RefProxy&) = delete;
    RefProxy& operator=(const RefProxy&) = delete;

    int retain();
    virtual void release();
    int getReferenceCount() const { return _referenceCount.load(std::memory_order_relaxed); }

private:
    std::atomic<int32_t> _referenceCount{1};
};

}  // namespace engine
