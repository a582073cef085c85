#pragma once

#include "armature/displays/ColliderBody.h"
#include "base/Vector.h"

namespace engine::armature {

class Bone;

/// The contours of one display. They follow the bone while the display is shown.
class ColliderDetector : public Ref {
public:
    explicit ColliderDetector(Bone* bone = nullptr) : _bone(bone) {}

    void addContourData(ContourData* contour) {
        _bodies.pushBack(RefPtr<ColliderBody>::adopt(new ColliderBody(contour)));
    }
    void addContourDataList(const Vector<ContourData*>& contours) {
        for (ContourData* contour : contours) addContourData(contour);
    }
    void removeContourData(const ContourData* contour) {
        for (auto body = _bodies.begin(); body != _bodies.end();) {
            body = (*body)->getContourData() == contour ? _bodies.erase(body) : body + 1;
        }
    }
    void removeAll() { _bodies.clear(); }
    const Vector<ColliderBody*>& getColliderBodyList() const { return _bodies; }

    void setActive(bool active) { _active = active; }
    bool getActive() const { return _active; }
    void setBone(Bone* bone) { _bone = bone; }
    Bone* getBone() const { return _bone; }
    void updateTransform(const Mat4& transform) {
        if (!_active) return;
        for (ColliderBody* body : _bodies) body->updateTransform(transform);
    }

private:
    Vector<ColliderBody*> _bodies;
    Bone* _bone;  // It owns the detector, through its display.
    bool _active = false;
};

}  // namespace engine::armature
