#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "math/Matrix.h"
#include "math/Vec3.h"

namespace engine {

/// What scripts written for phones talk to about augmented reality. A desktop tracks nothing: every operation fails or
/// does nothing, and the delegate never hears of an event.
class ARManager : public Ref {
public:
    /// A surface or an object that was found in the room.
    struct Anchor : Ref {
        std::string name;
        RefPtr<Matrix> transform;
        Vec3 center;
        Vec3 extent;
    };

    ~ARManager() override { setDelegate(nullptr); }

    static bool isARSupportDevice() { return false; }
    bool initManager() { return false; }
    bool resetAR(bool, bool) { return false; }
    void pause() {}
    void notifyRecreateBgSprite() {}
    /// A new, empty list. The interpreter must be held.
    PyObject* getFeaturesPoints() const;

    /// Doesn't keep the object alive.
    void setDelegate(PyObject* object);
    /// Borrowed; null when there is none, or it is gone.
    PyObject* getDelegate() const;

    void addAnchor(uint64_t identifier, Anchor* anchor) { _anchors[identifier] = anchor; }
    // Null for an unknown identifier.
    Anchor* getAnchor(uint64_t identifier) const;
    RefPtr<Anchor> takeAnchor(uint64_t identifier);

private:
    std::map<uint64_t, RefPtr<Anchor>> _anchors;
    PyObject* _delegate = nullptr;  // A weak reference, owned.
};

}  // namespace engine
