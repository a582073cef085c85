#pragma once

#include <vector>

#include "actions/ActionInterval.h"
#include "base/autoreleased.h"
#include "scene/Scene.h"

namespace engine {

/// Stands in for the running scene while that gives way to another: it shows both, keeps input from them, and at its
/// end hands the new one to the Director. `create` of every kind gives null for the scene that is running.
///
/// All that moves the two scenes runs on the transition itself, so nothing of it is left on them when it is cut short.
class TransitionScene : public Scene {
public:
    /// This one only waits.
    static TransitionScene* create(float duration, Scene* inScene) { return make<TransitionScene>(duration, inScene); }

    Scene* getInScene() const { return _inScene; }
    /// Both scenes stand as they did, with only the new one shown; the hand-over follows in a later tick.
    void finish();
    void hideOutShowIn();

    bool isTransition() const override { return true; }
    Scene* finishAtOnce() override;
    void onEnter() override;
    void onExit() override;
    void onExitAndCleanup() override;
    void destroy() override;
    void cleanup() override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    using Actions = std::vector<FiniteTimeAction*>;

    template <typename Kind, typename... Settings>
    static Kind* make(float duration, Scene* inScene, Settings... settings) {
        return autoreleased(new Kind(settings...),
                            [&](Kind& transition) { return transition.initWithDuration(duration, inScene); });
    }
    /// Places the scenes, and gives the action whose end is the transition's.
    virtual FiniteTimeAction* begin();
    /// Each scene plays its actions in turn, both at the same time.
    FiniteTimeAction* playOnScenes(const Actions& ofInScene, const Actions& ofOutScene) const;
    /// What is drawn in the transition's place, from back to front; null is passed over.
    void show(Node* back, Node* front);

    RefPtr<Scene> _inScene;
    RefPtr<Scene> _outScene;
    float _duration = 0;

private:
    bool initWithDuration(float duration, Scene* inScene);
    void setNewScene();
    void leave(void (Node::*step)());

    RefPtr<Node> _shown[2];
    Vec2 _inAnchor, _outAnchor;  // as they were
    bool _sendCleanupToScene = false;
};

/// A kind whose pace a derived one may change.
class TransitionEaseScene {
public:
    virtual ~TransitionEaseScene() = default;
    /// The action inside the kind's ease, or the action itself.
    virtual ActionInterval* easeActionWithAction(ActionInterval* action) = 0;
};

}  // namespace engine
