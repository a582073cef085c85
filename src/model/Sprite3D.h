#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/ResState.h"
#include "model/Mesh.h"
#include "model/animation/Animator.h"
#include "model/animation/Skeleton3D.h"
#include "model/lights/ShadowCasting.h"
#include "scene/Node.h"

namespace engine {

class Camera;
class ModelPainter;

/// A 3D model: the meshes of a file, the skeleton that moves them, and how each of them looks.
///
/// A setting with a `meshName` goes to all meshes of that name, or with an empty one to all. Its parts:
/// Sprite3DLoading.cpp, Sprite3DLooks.cpp, Sprite3DAnimation.cpp, Sprite3DBounds.cpp.
class Sprite3D : public Node {
public:
    using Names = std::vector<std::string>;
    /// Hears whether a load has succeeded. It isn't called when the model ends, or is made anew, before that.
    using LoadCallback = std::function<void(bool)>;

    static Sprite3D* create();
    /// Null when the file can't be loaded.
    static Sprite3D* create(const std::string& file);
    /// With the same meshes, looks and pose, and with copies of the models that hang on it. It stands at the origin,
    /// plays nothing and has no overlay.
    Sprite3D* clone();

    // --- Making it anew. What fails leaves it as it was ---
    bool initWithFile(const std::string& file);
    /// Loads the animations and textures too. With all of them cached it is done before it returns.
    void initWithFileAsync(const std::string& file, const Names& animationFiles, const Names& textureFiles,
                           LoadCallback callback);
    /// False when the file isn't in the cache.
    bool loadFromCache(const std::string& file);
    void initFrom(Sprite3DData& data);
    bool initWithMeshData(MeshData mesh, Texture2D* texture, const std::string& meshName);
    /// One still model of all the files, each moved by its matrix.
    bool initWithCombineFiles(const Names& files, const std::vector<Mat4>& matrices, const std::string& meshName);
    void initWithCombineFilesAsync(const Names& files, const std::vector<Mat4>& matrices, const std::string& meshName,
                                   LoadCallback callback);
    /// 0 loading, 2 ready, 3 failed.
    int getResState() const override { return _resState; }

    /// Takes the animation, the effects and the looks of a ".mod" file. effect/ fills the hook.
    void applyMod(const std::string& file) { applyModHook(*this, file); }
    static inline void (*applyModHook)(Sprite3D& model, const std::string& file) = nullptr;

    // --- Skins: the meshes of other files, on this model's bones. The same id replaces ---
    bool addSkin(const std::string& file, uint8_t id);
    void addSkinAsync(const std::string& file, uint8_t id, LoadCallback callback);
    void removeSkin(uint8_t id);
    void removeAllSkins();

    // --- Meshes and bones ---
    const std::vector<RefPtr<Mesh>>& getMeshes() const { return _meshes; }
    std::vector<Mesh*> getMeshesByName(const std::string& meshName) const;
    /// The first of them, or null.
    Mesh* getMeshByName(const std::string& meshName) const;
    Mesh* getMeshByIndex(size_t index) const { return index < _meshes.size() ? _meshes[index].get() : nullptr; }
    /// Null for a model without bones.
    const Skeleton3D* getSkeleton() const { return _skeleton.getBoneCount() ? &_skeleton : nullptr; }
    /// A child that follows the bone, made at the first request; null when there is no such bone.
    Node* getAttachNode(const std::string& boneName);

    // --- Animation. Times are the file's, in seconds; a negative duration or end frame means to the end ---
    void playAnim(Animation3D* animation, bool loop, float transTime);
    void playAnimRange(Animation3D* animation, bool loop, float startTime, float duration, float transTime,
                       float firstStartTime);
    void playAnimWithFrames(Animation3D* animation, int startFrame, int endFrame, bool loop, int firstStartFrame,
                            float frameRate, float transTime);
    /// Once, over the main one, on this bone and those below it; an empty name means all.
    void playSubAnim(Animation3D* animation, const std::string& subBoneRoot, float weight);
    void stopAnim() { _animator.stop(); }
    void pauseAnim() { _animator.setPaused(true); }
    void resumeAnim() { _animator.setPaused(false); }
    /// Below 0 it plays backwards. Each play starts at 1.
    void setAnimSpeed(float speed);
    float getAnimSpeed() const { return _animator.getSpeed(); }
    /// Poses at most so often in a second; 0 is every frame.
    void setAnimFps(int fps) { _animator.setFps(fps); }
    float getCurAnimTime() const { return _animator.getTime(); }
    float getAnimOriginalInterval() const { return _animator.getRange().length(); }
    /// Hears true when a loop wraps round, false when an animation ends.
    void setAnimCallback(std::function<void(bool)> callback) { _animCallback = std::move(callback); }
    /// Plays what the source plays: from `startTime`, or with a negative one from where the source is, and then only
    /// if it is forced or plays something else. A negative time with a speed that isn't above 0 stops.
    void syncAnimation(const Sprite3D& source, bool force, float startTime, float speed);
    void copyPose(Sprite3D& source);
    /// For actions, which move the pose on themselves.
    void showLayer(const Animator::Layer& layer);
    void endLayer(int owner);
    /// All nodes of the file, as they stand now.
    const Skeleton3D& getPose();

    // --- Looks ---
    void setTexture(const std::string& file);
    void setTexture(Texture2D* texture);
    void setMeshTexture(const std::string& meshName, Texture2D* texture, bool transparent = false);
    void setTextureWrap(unsigned wrapS, unsigned wrapT, const std::string& meshName = {});
    void setMeshVisible(bool visible, const std::string& meshName = {});
    void setColorAndOpacity(const Color4B& color);
    void setBlendFunc(const BlendFunc& blend, const std::string& meshName = {});
    void setDepthTestEnabled(bool enabled, bool forceDepthWrite = false, const std::string& meshName = {});
    void setDepthWriteEnabled(bool enabled, const std::string& meshName = {});
    void setCullFaceEnabled(bool enabled, const std::string& meshName = {});
    /// GL_BACK, GL_FRONT or GL_FRONT_AND_BACK.
    void setCullFaceMode(unsigned side, const std::string& meshName = {});
    /// Also for the models that hang on it. The side 0 switches culling off.
    void setBlendAndCull(const BlendFunc& blend, unsigned cullSide);
    void enableAlphaTest(bool enabled, const std::string& meshName = {});
    void enableFog(bool enabled, const std::string& meshName = {});
    void enableDrawLine(bool enabled, const std::string& meshName = {});
    void enablePriorDraw(bool enabled, const std::string& meshName = {});
    void setSecondDrawOrder(uint8_t order, const std::string& meshName = {});

    /// Also for the models that hang on it.
    void setLightMask(uint32_t mask);
    uint32_t getLightMask() const { return _lightMask; }
    /// These meshes stay unlit, until the next mask is set.
    void setLightMaskExclusions(const Names& meshNames);
    /// A negative intensity or power keeps the present one.
    void enableSpecular(bool enabled, Texture2D* texture, float intensity, float power,
                        const std::string& meshName = {});
    /// Null takes the file's.
    void enableNormalTex(bool enabled, Texture2D* texture, const std::string& meshName = {});
    void enableEnvTex(bool enabled, TextureCube* cube, Texture2D* reflectTexture, float mix,
                      const std::string& meshName = {});
    /// The colour code is "r,g,b" in bytes, or empty.
    void setSecondUVTexture(Texture2D* texture, const std::string& colorCode, float strength,
                            const std::string& meshName = {});
    void setOutlineEffect(bool enabled, const MeshLook::Outline& outline, const std::string& meshName = {});
    /// Adds a scrolling texture; without one the mesh's own scrolls. Speeds are in pictures a second.
    void setFlow(bool enabled, const std::string& meshName, const Vec2& speeds, Texture2D* texture);
    /// The red of the still `mask` tells where `texture` shows.
    void setFlow2(bool enabled, const std::string& meshName, const Vec2& speeds, Texture2D* mask, Texture2D* texture,
                  bool secondCoords, bool adds);
    // Both also for the models that hang on it. Null takes the overlay away.
    void setOverlay(const MeshOverlay* overlay);
    void setOverlayParams(const Vec4& color, const Vec4& scaleAndOffset, float alphaThreshold);
    void enableBloom(bool enabled, const std::string& meshName = {}, const std::string& bloomMapFile = {});
    void setIsBloomMask(bool isMask, const std::string& meshName = {});
    /// Recolours by a palette's TColor and a key "red,green,blue" of its colour names.
    void setColorEffect(const std::string& tColor, const std::string& colorKey, int mode, float bloom,
                        const std::string& meshName = {});

    /// By its key in the cache of shader code. Code that doesn't compile changes nothing.
    void setCustomShaderCode(const std::string& key, const std::string& meshName = {});
    void removeCustomShaderCode(const std::string& meshName = {});
    void setCustomEffect(GLProgramState* state, const std::string& meshName = {});
    void setGLProgramState(GLProgramState* state) override;
    /// Drops custom effect, palette and outline.
    void removeEffect(const std::string& meshName = {});

    // --- Shadows ---
    void setCastShadow(bool casts, const ShadowCasting& casting = {});
    bool isCastShadow() const { return _shadowCasting.has_value(); }
    const std::optional<ShadowCasting>& getShadowCasting() const { return _shadowCasting; }
    void setReceiveShadow(bool receives, const std::string& meshName, uint32_t lightMask);
    bool isReceiveShadow() const;

    // --- Boxes, of the vertices at rest ---
    const AABB& getLocalAABB() const { return _customBox ? *_customBox : _box; }
    void setCustomLocalAABB(const AABB& box) { _customBox = box; }
    /// In the world.
    AABB getAABB() const;
    /// With the models that hang on it.
    AABB getAABBRecursively() const { return getAABB({}, {}); }
    /// The names are those of models and of meshes. An empty list includes all.
    AABB getAABB(const Names& included, const Names& excluded) const;
    // Out of view it isn't drawn; `withChildren` lets its answer count for what hangs on it.
    void enableCheckAABBVisible(bool enabled, bool withChildren = false);
    /// A negative radius comes from the box.
    void enableCheckBoundingSphereVisible(bool enabled, bool withChildren = false, float radius = -1);
    float checkIntersectWithRayRecursive(const Ray& ray, const Mat4& parentWorld, Vec3& hit, bool recursive,
                                         bool returnIfFound, float best, const Vec3& c0, const Vec3& c1, const Vec3& c2,
                                         const Vec3& c3) override;

    // --- In a batch, which draws in its place ---
    void setParent(Node* parent) override;
    /// A model without meshes takes the file's nodes, so that it can be animated.
    void borrowSkeleton(Sprite3DData& data);
    Sprite3DData* getData() const { return _skeleton.getData(); }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void resume() override;
    void pause() override;

protected:
    Sprite3D();
    ~Sprite3D() override;

    void onLeave() override;

private:
    struct Attachment {
        int bone;
        RefPtr<Node> node;
    };
    struct ViewCheck {
        bool enabled = false;
        bool withChildren = false;
    };
    /// A load in the background holds it weakly, and is dropped when it is gone.
    using LoadTicket = std::shared_ptr<bool>;

    LoadCallback whileWanted(LoadTicket& ticket, LoadCallback callback);
    void finishLoad(Sprite3DData* data, const LoadCallback& callback);
    bool addSkin(Sprite3DData& data, uint8_t id);
    void setSkeleton(Sprite3DData& data);
    void cloneChildrenInto(Node& source, Node& target);

    /// Calls `change` with the look of each mesh that the name selects.
    template <typename Change>
    void changeLooks(const std::string& meshName, Change change);
    /// Calls `change` with this model and all that hang on it.
    void changeFamily(const std::function<void(Sprite3D&)>& change);

    void onPoseChanged();
    void updateAttachments();
    void updateTicking();
    void tick(float dt);

    void updateBox();
    bool isInView(Camera& camera) const;
    uint32_t checkView(uint32_t flags);
    float intersectMeshes(const Ray& ray, const Mat4& world, Vec3& hit) const;

    std::vector<RefPtr<Mesh>> _meshes;
    Skeleton3D _skeleton;
    Animator _animator;
    std::vector<Attachment> _attachments;
    std::function<void(bool)> _animCallback;
    bool _mayTick = false;  // It is in a running scene, and not paused.
    bool _ticking = false;

    std::unique_ptr<ModelPainter> _painter;  // Made for the first draw.
    uint32_t _lightMask = ~0u;
    std::optional<ShadowCasting> _shadowCasting;
    bool _inBatch = false;
    bool _inView = true;

    AABB _box;
    std::optional<AABB> _customBox;
    ViewCheck _boxCheck;
    ViewCheck _sphereCheck;
    float _sphereRadius = -1;

    ResState _resState = RES_READY;
    LoadTicket _load;
    std::unordered_map<uint8_t, LoadTicket> _skinLoads;
};

}  // namespace engine
