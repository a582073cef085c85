#include <algorithm>

#include "base/DeleteQueue.h"
#include "bindings/model/modelArguments.h"
#include "model/Sprite3D.h"
#include "model/Sprite3DCache.h"
#include "model/animation/Animation3DCache.h"
#include "model/files/Bundle3D.h"
#include "particle3d/script/PSMaterialCache.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/programs/GLProgramCache.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"

// The functions of "C_extend" that concern models.

namespace engine {

// --- Caches ---

static void purge3DCaches(Opt<bool> models, Opt<bool> animations, Opt<bool> particles) {
    const DeleteQueue::ImmediateSection immediately;
    if (models) Sprite3DCache::getInstance()->removeAllSprite3DData();
    if (animations) Animation3DCache::getInstance()->removeAllAnimations();
    if (particles) purgeParticle3DCaches();
    PostProcessManager::getInstance()->purgeUnused();
}

static void removeUnusedShaders() {
    const DeleteQueue::ImmediateSection immediately;
    GLProgramCache::getInstance()->removeUnusedGLPrograms();
}

static void loadAnimationAsync(const std::string& file, PyObject* callable, PyObject* argument) {
    Animation3DCache::getInstance()->loadAnimAsync(file, callbackWithArgument(callable, argument));
}

static void addShaderCodes(const std::string& key, const OptString& vertVarCode, const OptString& vertCode,
                           const OptString& fragVarCode, const OptString& fragCode, OptObject<GLProgramState> state) {
    const auto code = RefPtr<ShaderCodeContainer>::adopt(new ShaderCodeContainer);
    code->key = key;
    code->vertVarCode = vertVarCode;
    code->vertCode = vertCode;
    code->fragVarCode = fragVarCode;
    code->fragCode = fragCode;
    code->setUniformShaderState(state);
    AddShaderCodeContainer(key, code);
}

static auto getTriangleList(const std::string& file) {
    const std::vector<float> numbers = Bundle3D::loadTriangleList(file);
    std::vector<std::tuple<Vec3, float, float>> corners;
    for (size_t i = 0; i < numbers.size(); i += 5)
        corners.emplace_back(Vec3(&numbers[i]), numbers[i + 3], numbers[i + 4]);
    return corners;
}

// --- Counting ---

template <typename Count>
static void countVisibleModels(Node& node, Camera& camera, Count count) {
    for (Node* child : node.getChildren()) {
        if (!child->isVisible()) continue;
        if (const auto* model = dynamic_cast<Sprite3D*>(child)) {
            const AABB box = model->getAABB();
            count(*model, !box.isEmpty() && camera.isVisibleInFrustum(box));
        }
        countVisibleModels(*child, camera, count);
    }
}

/// Calls count(model, isInView). False without a scene, or when the first camera of the mask is hidden or missing.
template <typename Count>
static bool countModels(unsigned cameraMask, Count count) {
    Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene) return false;
    const std::vector<Camera*>& cameras = scene->getCameras();
    const auto camera =
        std::ranges::find_if(cameras, [&](Camera* found) { return found->getCameraFlag() & cameraMask; });
    if (camera == cameras.end() || !(*camera)->isVisible()) return false;
    countVisibleModels(*scene, **camera, count);
    return true;
}

static PyObject* countTrianglesAndBones(unsigned cameraMask) {
    size_t triangles = 0, bones = 0;
    const bool counted = countModels(cameraMask, [&](const Sprite3D& model, bool isInView) {
        if (const Skeleton3D* skeleton = model.getSkeleton()) bones += skeleton->getBoneCount();
        for (const Mesh* mesh : model.getMeshes()) {
            if (isInView && mesh->isVisible()) triangles += mesh->getIndexCount() / 3;
        }
    });
    if (!counted) Py_RETURN_NONE;
    return makeTuple(triangles, bones);
}

static PyObject* countModelsInView(bool onlySkinned, unsigned cameraMask) {
    size_t models = 0;
    const bool counted = countModels(cameraMask, [&](const Sprite3D& model, bool isInView) {
        const Skeleton3D* skeleton = model.getSkeleton();
        models += isInView && (!onlySkinned || (skeleton && skeleton->getRootCount() > 0));
    });
    if (!counted) Py_RETURN_NONE;
    return toScript(models);
}

static constexpr ScriptMethod modelFunctions[] = {
    function<purge3DCaches>("Remove3DCacheData", "rmSprite3DCache", "rmAnim3DCache", "rmParticle3DCache"),
    function<removeUnusedShaders>("Remove3DCacheShader"),
    function<loadAnimationAsync>("LoadAnimation3DAsync(file, callback, argument)"),
    function<addShaderCodes>("AddShaderCodesToCache(key)", "vertVarCode", "vertCode", "fragVarCode", "fragCode",
                             "uniformShaderState"),
    function<getTriangleList>("GetSprite3DTriangleList(file)"),
    function<countTrianglesAndBones>("Get3DTrianglesAndBonesNum(cameraMask)"),
    function<countModelsInView>("GetSprite3DNum(onlySkinned, cameraMask)"),
};

std::span<const ScriptMethod> modelExtendFunctions() {
    return modelFunctions;
}

}  // namespace engine
