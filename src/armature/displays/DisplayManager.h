#pragma once

#include "armature/data/BoneData.h"
#include "armature/displays/DecorativeDisplay.h"

namespace engine::armature {

class Skin;

/// What one bone can show, and which of it it shows.
///
/// A node that it can show belongs to the bone, as to a parent: it can't be a child or a display elsewhere, nor have
/// the bone below it. It is no child, though, and stays out of the running scene: the armature draws it.
class DisplayManager {
public:
    explicit DisplayManager(Bone& bone) : _bone(bone) {}
    ~DisplayManager() { initDisplayList(nullptr); }

    void initDisplayList(const BoneData* data);
    // In place of the entry at the index, or as a new last one when there is none.
    void addDisplay(const DisplayData& data, int index);
    void addDisplay(Node* node, int index);
    void removeDisplay(int index);
    /// An index outside the list hides the bone. Key frames don't overrule a forced choice.
    void changeDisplayWithIndex(int index, bool force);
    void changeDisplayWithName(const std::string& name, bool force);
    void setCurrentDecorativeDisplay(DecorativeDisplay* entry);
    /// The bone has joined an armature or left one.
    void followArmature(const Node* former);
    /// Empties the displays that hold the node.
    void removeNode(Node* node);

    Node* getDisplayRenderNode() const { return _renderNode; }
    DisplayType getDisplayRenderNodeType() const { return _displayType; }
    int getCurrentDisplayIndex() const { return _displayIndex; }
    DecorativeDisplay* getCurrentDecorativeDisplay() const { return _current; }
    /// Null outside the list.
    DecorativeDisplay* getDecorativeDisplayByIndex(int index) const;
    const Vector<DecorativeDisplay*>& getDecorativeDisplayList() const { return _entries; }
    void setForceChangeDisplay(bool force) { _forceChangeDisplay = force; }
    bool isForceChangeDisplay() const { return _forceChangeDisplay; }
    void setForcedDisplayIndex(int index) { _forcedDisplayIndex = index; }
    int getForcedDisplayIndex() const { return _forcedDisplayIndex; }

    void setVisible(bool visible);
    bool isVisible() const { return _visible; }
    /// The point is in the world. Only sprites contain any.
    bool containPoint(const Vec2& point) const;
    Size getContentSize() const { return _renderNode ? _renderNode->getContentSize() : Size(); }
    Rect getBoundingBox() const { return _renderNode ? _renderNode->getBoundingBox() : Rect(); }
    Vec2 getAnchorPoint() const { return _renderNode ? _renderNode->getAnchorPoint() : Vec2(); }
    Vec2 getAnchorPointInPoints() const;

private:
    /// Stores the entry, and shows it if the one that it replaces was shown.
    void place(DecorativeDisplay* entry, int index);
    RefPtr<DisplayData> describe(Node* node, DecorativeDisplay& entry, int index);
    RefPtr<DisplayData> describeSkin(Skin& skin, DecorativeDisplay& entry, int index);
    void own(Node* node, DisplayType type);
    /// Not when the bone is a part of the node. Logs it.
    bool mayOwn(const Node* node) const;
    /// A script may have moved it on, out of a bone that only waits to be deleted.
    bool owns(const Node* node, const Node* armature) const;
    /// Once no display holds it.
    void letGo(Node* node);
    void applyArmatureSettings();

    Bone& _bone;
    RefPtr<Node> _renderNode;
    DisplayType _displayType = DISPLAY_NONE;
    RefPtr<DecorativeDisplay> _current;
    Vector<DecorativeDisplay*> _entries;
    int _displayIndex = -1;
    int _forcedDisplayIndex = -1;
    bool _forceChangeDisplay = false;
    bool _visible = true;
};

}  // namespace engine::armature
