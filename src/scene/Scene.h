#pragma once

#include <vector>

#include "scene/Node.h"

namespace engine {

class BaseLight;
class Camera;
class EventListenerCustom;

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
    /// For a transition: jumps to its end, and gives the scene that it leads to.
    virtual Scene* finishAtOnce() { return this; }
    /// All but the default camera.
    void removeAllChildren() override;

    // --- Drawing ---
    virtual void render(Renderer* renderer);
    /// Queues the same into what the renderer draws next: into a render texture, or into the running scene's frame.
    virtual void queueRender();
    /// Draws what one camera sees. False when no visible camera has exactly this flag.
    bool renderWithCameraFlag(unsigned short flag);
    /// Visits the scene without drawing, for frames in which drawing is off.
    void visitCamerasWithoutDrawing(Renderer* renderer);

    // --- Cameras: they join when they enter and leave when they exit ---
    Camera* getDefaultCamera() const { return _defaultCamera; }
    /// In the order in which they draw.
    const std::vector<Camera*>& getCameras();
    void addCamera(Camera* camera);
    void removeCamera(Camera* camera);
    void setCameraOrderDirty() { _cameraOrderDirty = true; }

    // --- Lights: they join when they enter while they are on ---
    const std::vector<BaseLight*>& getLights() const { return _lights; }
    void addLight(BaseLight* light);
    void removeLight(BaseLight* light);
    void updateLightMask();
    /// The flags of all lights that are on.
    uint32_t getLightMask() const { return _lightMask; }
    /// While the scene draws: the flags of those that have changed since the last time.
    uint32_t getChangedLightMask() const { return _changedLightMask; }

protected:
    Scene();
    ~Scene() override;

private:
    void collectChangedLights();

    std::vector<Camera*> _cameras;
    RefPtr<Camera> _defaultCamera;
    bool _cameraOrderDirty = true;
    std::vector<BaseLight*> _lights;
    uint32_t _lightMask = 0;
    uint32_t _changedLightMask = 0;
    RefPtr<EventListenerCustom> _projectionListener;
};

}  // namespace engine
