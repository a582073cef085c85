#pragma once

#include <vector>

#include "scene/Node.h"

namespace engine {

class Camera;

/// The root of what the Director shows. It is drawn once per visible camera, in the cameras' order.
class Scene : public Node {
public:
    static Scene* create();
    static Scene* createWithSize(const Size& size);
    bool init() override;
    bool initWithSize(const Size& size);
    std::string getDescription() const override;
    /// Does it lead from one scene to another?
    virtual bool isTransition() const { return false; }

    Camera* getDefaultCamera() const { return _defaultCamera; }
    const std::vector<Camera*>& getCameras();
    /// All but the default camera.
    void removeAllChildren() override;

    virtual void render(Renderer* renderer);
    /// Queues the same into what the renderer draws next: into a render texture, or into the running scene's frame.
    void queueRender();
    /// Visits the scene without drawing, for frames in which drawing is off.
    void visitCamerasWithoutDrawing(Renderer* renderer);

    // The cameras' side: they join when they enter and leave when they exit.
    void addCamera(Camera* camera);
    void removeCamera(Camera* camera);
    void setCameraOrderDirty() { _cameraOrderDirty = true; }

protected:
    Scene();
    ~Scene() override;

private:
    /// Lets one camera see the scene: its commands wait in the renderer.
    void visitWithCamera(Camera& camera, Renderer* renderer, bool clearDirty = true);
    void beginCamera(Camera& camera);

    std::vector<Camera*> _cameras;
    RefPtr<Camera> _defaultCamera;
    bool _cameraOrderDirty = true;
};

}  // namespace engine
