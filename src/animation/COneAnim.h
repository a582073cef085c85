#pragma once

#include <memory>
#include <string>
#include <vector>

#include "actions/FiniteTimeAction.h"
#include "animation/PartDescription.h"
#include "animation/actions/PartPlay.h"
#include "animation/nodes/PartContent.h"
#include "base/RefPtr.h"
#include "scene/Node.h"

namespace engine::extension {

class CAnimSet;

/// One part of an animation set: a node, an action for each state that it knows, and the parts inside it. Its set, or
/// the part around it, owns it.
class COneAnim {
public:
    /// The tag of the one action that a part runs on its node.
    static constexpr int actionTag = 777;
    struct Attached {
        std::unique_ptr<COneAnim> part;
        std::string boneName;
    };

    /// Makes the node. Where none of the kind can be had it is a plain one, and so is the kind.
    explicit COneAnim(PartDescription description);
    /// With a node of its own, as the file sets it up.
    COneAnim(const COneAnim& source);
    ~COneAnim();

    /// The part whose node it is; null once that has been let go.
    static COneAnim* of(const Node& node) { return static_cast<COneAnim*>(node.getUserData()); }
    static CAnimSet* setOf(const Node& node) { return of(node) ? of(node)->_set : nullptr; }

    /// Only the outermost parts have one.
    CAnimSet* getAnimSet() const { return _set; }
    const std::vector<std::unique_ptr<COneAnim>>& getChildren() const { return _children; }
    const std::vector<Attached>& getAttached() const { return _attached; }

    Node* getNode() const { return _node; }
    /// Null for other kinds.
    spine::SpineAnimation* getSkeleton() const { return _content->skeleton(); }
    const PartDescription& getDescription() const { return _description; }
    const std::string& getName() const { return _description.name; }
    PartKind getAnimType() const { return _description.kind; }
    int getBaseZOrder() const { return _description.localZOrder; }

    // --- Putting it together ---
    void setAnimSet(CAnimSet* set) { _set = set; }
    void setDefaultAction(FiniteTimeAction* action) { _defaultAction = action; }
    /// In place of an earlier one for the state.
    void addStateAction(const std::string& state, FiniteTimeAction* action);
    /// In the order of the file.
    std::vector<std::string> getStateNames() const;
    bool knowsState(const std::string& state) const;
    void addChild(std::unique_ptr<COneAnim> child);
    /// Hangs it on a bone of this part's skeleton; without such a bone it is dropped, with a log line.
    void attach(std::unique_ptr<COneAnim> part, const std::string& boneName);
    /// Cuts it and its inner parts off: their actions end, and one that is just running reports nothing more.
    void letGo();

    // --- Playing. The inner parts do the same ---
    /// A part that doesn't know the state plays its default action, or hides; its inner parts aren't told.
    void play(const std::string& state, bool loop, bool skeletonsOnly, float speed);
    void playDefault(bool restart, bool loop, float speed);
    void stop();
    void pause();
    void resume();
    void step(float dt);
    /// Only this part, from 0 to 1.
    void updateTo(float progress);
    /// Of a round of the default action, if that is a loop.
    float getDuration() const;

    // --- Ends ---
    bool isDone() const { return !_play || _play->isOver(); }
    /// False for what is left of a step in which its action was stopped or replaced: an end there is not the state's.
    bool isItsActionUnderWay() const { return _play && _play->isUnderWay(); }
    void onActionEnd();
    /// Done from now on means that no action runs.
    void updateDone();

    /// Reaches shader sprites, also those of children.
    void setGrey(bool grey);
    bool isGrey() const { return _content->isGrey(); }
    void setLight(float level);

private:
    struct StateAction {
        std::string state;
        RefPtr<FiniteTimeAction> action;
    };

    void setUpNode();
    PartPlay* runningPlay() const { return _node->getActionByTag(actionTag) == _play ? _play.get() : nullptr; }
    void stopPlay();
    /// In place of the one that runs.
    void run(const FiniteTimeAction& action, bool loop, float speed);
    void sitOut(bool loop, float speed);
    /// The children, then those on bones.
    template <typename Function>
    void forInnerParts(Function function);

    PartDescription _description;
    RefPtr<Node> _node;  // Its user data is this part.
    std::unique_ptr<PartContent> _content;
    // Never run themselves, only their copies: so clones share them.
    RefPtr<FiniteTimeAction> _defaultAction;
    std::vector<StateAction> _stateActions;
    RefPtr<PartPlay> _play;  // The last.
    std::vector<std::unique_ptr<COneAnim>> _children;
    std::vector<Attached> _attached;
    // Its owner: at most one of the two, and neither for a part on a bone.
    CAnimSet* _set = nullptr;
    COneAnim* _parent = nullptr;
};

}  // namespace engine::extension
