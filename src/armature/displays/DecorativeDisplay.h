#pragma once

#include "armature/data/DisplayData.h"
#include "armature/displays/ColliderDetector.h"
#include "scene/Node.h"

namespace engine::armature {

/// One of the things that a bone can show.
class DecorativeDisplay : public Ref {
public:
    void setDisplay(Node* node) { _display = node; }
    /// Null when its picture or file is missing.
    Node* getDisplay() const { return _display; }
    void setDisplayData(DisplayData* data) { _data = data; }
    DisplayData* getDisplayData() const { return _data; }
    void setColliderDetector(ColliderDetector* detector) { _detector = detector; }
    ColliderDetector* getColliderDetector() const { return _detector; }

private:
    RefPtr<Node> _display;
    RefPtr<DisplayData> _data;
    RefPtr<ColliderDetector> _detector;
};

}  // namespace engine::armature
