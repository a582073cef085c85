#pragma once

#include "base/RefPtr.h"
#include "base/Vector.h"

namespace engine {

class Camera;
class Node;
class Scene;

/// Which scene is shown, which wait beneath it, and what is drawn on top of them all. A change takes place when the
/// next frame begins to draw.
class SceneStack {
public:
    void runWithScene(Scene* scene);
    void pushScene(Scene* scene);
    /// The running scene goes on as it is when it replaces itself.
    void replaceScene(Scene* scene);
    void popScene();
    void popToRootScene() { popToSceneStackLevel(1); }
    void popToSceneStackLevel(int level);

    Scene* getRunningScene() const { return _runningScene; }
    /// The one that takes over at the next frame, or null.
    Scene* getNextScene() const { return _nextScene; }
    /// Has the scene before the running one left for good? Then its timers and actions end with it.
    bool isSendCleanupToScene() const { return _sendCleanupToScene; }
    /// The running scene's first visible camera whose flag shares a bit with the mask, or null.
    Camera* getVisibleCameraByFlag(unsigned short mask) const;

    /// Drawn on top of every scene.
    void setNotificationNode(Node* node);
    Node* getNotificationNode() const { return _notificationNode; }

protected:
    SceneStack();
    ~SceneStack();

    /// The first scene starts the frames, and the last one ends the game.
    virtual void startAnimation() = 0;
    virtual void end() = 0;

    /// Lets the next scene take over, if there is one.
    void setNextScene();
    void leaveAllScenes();

private:
    void dropTop();
    void showTop();
    void endTransition();

    Vector<Scene*> _scenes;
    RefPtr<Scene> _runningScene;
    RefPtr<Scene> _nextScene;
    RefPtr<Node> _notificationNode;
    bool _sendCleanupToScene = false;
};

}  // namespace engine
