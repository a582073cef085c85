#include <set>

#include "base/log.h"
#include "bindings/model/modelArguments.h"
#include "math/Matrix.h"
#include "model/Sprite3D.h"
#include "renderer/gl.h"
#include "renderer/textures/PixelFormatOverride.h"

namespace engine {

// --- Making it ---

static Sprite3D* createModel(const OptString& file, Opt<int, -1> format) {
    if (file.empty()) return Sprite3D::create();
    const PixelFormatOverride override(format);
    Sprite3D* model = Sprite3D::create(file);
    if (!model) logError("CSprite3D init failed!: %s", file.c_str());
    return model;
}

static bool initModelWithFile(Sprite3D& model, const std::string& file, Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    return model.initWithFile(file);
}

static void initWithFileAsync(Sprite3D& model, const std::string& file, const NameList& animations,
                              const NameList& textures, PyObject* callable, PyObject* argument, Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    model.initWithFileAsync(file, animations, textures, callbackWithArgument(callable, argument));
}

static void addSkinAsync(Sprite3D& model, const std::string& file, uint8_t id, PyObject* callable, PyObject* argument,
                         Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    model.addSkinAsync(file, id, callbackWithArgument(callable, argument));
}

/// A vertex is x, y, z, the normal if there is one, then u and v.
static bool initWithMeshData(Sprite3D& model, const std::vector<float>& vertices, const std::vector<int>& indices,
                             Texture2D* texture, Opt<bool> useNormal, const OptString& meshName) {
    const size_t size = useNormal ? 8 : 5;
    if (vertices.size() % size != 0) return false;
    MeshData mesh;
    for (size_t i = 0; i < vertices.size(); i += size) {
        mesh.positions.emplace_back(&vertices[i]);
        if (useNormal) mesh.normals.emplace_back(&vertices[i + 3]);
        mesh.texCoords.emplace_back(vertices[i + size - 2], vertices[i + size - 1]);
    }
    mesh.indices.assign(indices.begin(), indices.end());
    return model.initWithMeshData(std::move(mesh), texture, meshName);
}

namespace {

using OptMatrices = std::optional<ListOrNone<Matrix*>>;

/// The files of a combined model and their matrices, without the gaps that scripts may leave in both lists.
struct Combination {
    Combination(const std::vector<std::string>& givenFiles, const OptMatrices& given) : files(givenFiles) {
        std::erase(files, "");
        if (!given || given->empty()) {
            matrices.resize(files.size());
            return;
        }
        if (given->size() != givenFiles.size()) {
            logError("ERROR: InitWithCombineFiles matrix list size not match file list size!");
        }
        for (const Matrix* matrix : *given) {
            if (matrix) matrices.push_back(matrix->value);
        }
    }

    bool check(const char* method) const {
        if (files.size() != matrices.size()) logError("Sprite3D::%s: files size not match matrix size!", method);
        return files.size() == matrices.size();
    }

    std::vector<std::string> files;
    std::vector<Mat4> matrices;
};

}  // namespace

static bool initWithCombineFiles(Sprite3D& model, const std::vector<std::string>& files, const OptMatrices& matrices,
                                 const std::optional<std::string>& meshName) {
    const Combination all(files, matrices);
    return all.check("InitWithCombineFiles") &&
           model.initWithCombineFiles(all.files, all.matrices, meshName.value_or("none"));
}

static bool initWithCombineFilesAsync(Sprite3D& model, const std::vector<std::string>& files, PyObject* callable,
                                      PyObject* argument, const OptMatrices& matrices,
                                      const std::optional<std::string>& meshName) {
    const Combination all(files, matrices);
    if (!all.check("InitWithCombineFilesAsync")) return false;
    model.initWithCombineFilesAsync(all.files, all.matrices, meshName.value_or("none"),
                                    callbackWithArgument(callable, argument));
    return true;
}

// --- Questions ---

static auto getBox(Sprite3D& model, const std::optional<NameList>& included, const std::optional<NameList>& excluded) {
    const AABB box = model.getAABB(included.value_or(NameList()), excluded.value_or(NameList()));
    return std::tuple(box.min, box.max);
}

static PyObject* getChildByName(Sprite3D& model, const std::string& name, Opt<bool> recursive) {
    Node* child = recursive ? model.getChildByNameRecursive(name) : model.getChildByName(name);
    auto* childModel = dynamic_cast<Sprite3D*>(child);
    return childModel ? toScript(childModel) : toScript(child);
}

template <bool OnlySkinned>
static PyObject* getMeshNames(Sprite3D& model) {
    std::set<std::string> names;
    for (const Mesh* mesh : model.getMeshes()) {
        if (!OnlySkinned || mesh->hasSkin()) names.insert(mesh->getName());
    }
    return makeList(names);
}

static GLProgramState* getShaderState(Sprite3D& model, const std::string& meshName) {
    Mesh* mesh = model.getMeshByName(meshName);
    return mesh ? mesh->getGLProgramState() : nullptr;
}

static PyObject* getParam(Sprite3D& model, const std::string& key, const OptString& meshName) {
    const Mesh* mesh = model.getMeshByName(meshName);
    if (!mesh) Py_RETURN_NONE;
    const MeshLook& look = mesh->look;
    const auto fileOf = [](const Texture2D* texture) { return toScript(texture ? texture->getFilePath() : ""); };
    if (key == "specularIntensity") return toScript(look.specular.intensity);
    if (key == "specularPower") return toScript(look.specular.power);
    if (key == "transparent") return toScript(look.transparent);
    if (key == "specularTexName") return fileOf(look.specular.texture);
    if (key == "normalTexName") return fileOf(look.normalTexture);
    Py_RETURN_NONE;
}

// --- Animation ---

static void playAnim(Sprite3D& model, const std::string& file, Opt<float> startTime, Opt<float, -1.f> duration,
                     Opt<bool> loop, Opt<float> transTime, Opt<float> firstStartTime) {
    Animation3D* animation = Animation3D::create(file);
    if (startTime < 0 && duration < 0) return model.playAnim(animation, loop, transTime);
    model.playAnimRange(animation, loop, startTime, duration, transTime, firstStartTime);
}

static void playAnimWithFrames(Sprite3D& model, const std::string& file, Opt<int> startFrame, Opt<int, -1> endFrame,
                               Opt<float, 30.f> frameRate, Opt<bool> loop, Opt<float> transTime, Opt<int> firstFrame) {
    model.playAnimWithFrames(Animation3D::create(file), startFrame, endFrame, loop, firstFrame, frameRate, transTime);
}

static PyObject* playSubAnim(Sprite3D& model, const std::string& file, Opt<float, 1.f> weight, const OptString& root) {
    Animation3D* animation = Animation3D::create(file);
    if (!animation) return PyErr_Format(PyExc_Exception, "Animation3D");
    model.playSubAnim(animation, root, weight);
    Py_RETURN_NONE;
}

static float getOriginalInterval(Sprite3D& model, const OptString& file) {
    if (file.empty()) return model.getAnimOriginalInterval();
    const Animation3D* animation = Animation3D::create(file);
    return animation ? animation->getDuration() : 0;
}

// --- Looks ---

static void setLightMask(Sprite3D& model, unsigned mask, const std::optional<NameList>& excluded) {
    model.setLightMask(mask);
    if (excluded) model.setLightMaskExclusions(*excluded);
}

static void setCullFaceMode(Sprite3D& model, unsigned mode, const OptString& meshName) {
    model.setCullFaceMode(mode == 0 ? GL_BACK : mode == 1 ? GL_FRONT : GL_FRONT_AND_BACK, meshName);
}

static void setColorEffect(Sprite3D& model, const std::string& meshName, const std::string& tColor,
                           const std::string& red, const std::string& green, const std::string& blue, Opt<int> body1,
                           Opt<int> body2, Opt<int> body3, Opt<int> mode, Opt<float, 1.f> bloom) {
    const auto nameOr = [](const std::string& name, int body) { return name.empty() ? std::to_string(body) : name; };
    const std::string key = nameOr(red, body1) + "," + nameOr(green, body2) + "," + nameOr(blue, body3);
    model.setColorEffect(tColor, key, mode, bloom, meshName);
}

static void setColorEffectEx(Sprite3D& model, const std::string& tColor, const OptString& variant, const OptString& key,
                             Opt<int> body1, Opt<int> body2, Opt<int> body3, Opt<int> mode, Opt<float, 1.f> bloom) {
    if (!key.empty()) return model.setColorEffect(tColor + variant, key, mode, bloom);
    setColorEffect(model, {}, tColor + variant, {}, {}, {}, body1, body2, body3, mode, bloom);
}

static void setOutline(Sprite3D& model, bool enabled, float width, Color3B color, bool depthTest,
                       const OptString& meshName, Opt<bool> keepDisplayWidth, Opt<uint8_t, 255> alpha,
                       Opt<uint8_t> type) {
    const Color4B withAlpha(color.r, color.g, color.b, alpha);
    model.setOutlineEffect(enabled, {withAlpha, width, depthTest, keepDisplayWidth, type == 0}, meshName);
}

template <auto Operation, typename Value>
static void setForMesh(Sprite3D& model, Value value, const OptString& meshName) {
    (model.*Operation)(value, meshName);
}

template <auto Operation, typename... Values>
static auto call(Sprite3D& model, Values... values) {
    return (model.*Operation)(values...);
}

/// A method whose name is also the one in the warning for a dead object.
template <FixedText Name, auto Function, typename... Keywords>
static constexpr ScriptMethod own(Keywords... keywords) {
    return method<"Sprite3D", Name, Function>(Name.text, keywords...);
}

static constexpr ScriptMethod modelMethods[] = {
    own<"InitWithFile(file)", initModelWithFile>("pixelFormat"),
    own<"InitWithFileAsync(file, animations, textures, callback, argument)", initWithFileAsync>("pixelFormat"),
    own<"InitWithMeshData(vertices, indices, texture)", initWithMeshData>("useNormal", "meshName"),
    own<"InitWithCombineFiles(files)", initWithCombineFiles>("matrixs", "combineMeshName"),
    own<"InitWithCombineFilesAsync(files, callback, argument)", initWithCombineFilesAsync>("matrixs",
                                                                                           "combineMeshName"),
    method<"Sprite3D", "AddExtraSkin",
           [](Sprite3D& m, const std::string& file, uint8_t id) { return m.addSkin(file, id); }>("AddSkin(file, skin)"),
    own<"AddSkinAsync(file, skin, callback, argument)", addSkinAsync>("pixelFormat"),
    own<"RemoveSkin(skin)", call<&Sprite3D::removeSkin, uint8_t>>(),
    own<"RemoveAllSkins", call<&Sprite3D::removeAllSkins>>(),

    own<"GetAABB", getBox>("includeList", "excludeList"),
    own<"SetCustomLocalAABB(minX, minY, minZ, maxX, maxY, maxZ)",
        [](Sprite3D& m, Vec3 min, Vec3 max) {
            m.setCustomLocalAABB({min, max});
        }>(),
    own<"EnableCheckBoundingSphereVisible(enabled)",
        [](Sprite3D& m, bool on, Opt<float, -1.f> radius, Opt<bool> withChildren) {
            m.enableCheckBoundingSphereVisible(on, withChildren, radius);
        }>("radius", "effectChild"),
    own<"EnableCheckAABBVisible(enabled)", call<&Sprite3D::enableCheckAABBVisible, bool, Opt<bool>>>("effectChild"),
    own<"GetAttachNode(bone)", call<&Sprite3D::getAttachNode, std::string>>().about("A child that follows the bone."),
    own<"GetBoneNameList", [](Sprite3D& m) { return m.getPose().getBoneNames(); }>(),
    own<"GetChildByName(name)", getChildByName>("recursive"),
    own<"GetMeshList", getMeshNames<false>>(),
    own<"GetSkeletonMeshList", getMeshNames<true>>(),
    own<"GetParam(key)", getParam>("meshName"),

    own<"PlayAnim(file)", playAnim>("startTime", "duration", "loop", "transTime", "firstStartTime"),
    own<"PlayAnimWithFrames(file)", playAnimWithFrames>("startFrame", "endFrame", "frameRate", "loop", "transTime",
                                                        "firstStartFrame"),
    own<"PlaySubAnim(file)", playSubAnim>("weight", "subBoneRoot"),
    own<"StopAnim", call<&Sprite3D::stopAnim>>(),
    own<"PauseAnim", call<&Sprite3D::pauseAnim>>(),
    own<"ResumeAnim", call<&Sprite3D::resumeAnim>>(),
    method<"Sprite3D", "SetAnimEndCallback",
           [](Sprite3D& m, PyObject* callable, PyObject* argument) {
               m.setAnimCallback(callbackWithArgument(callable, argument));
           }>("SetAnimCallback(callback, argument)"),
    own<"SetAnimSpeed(speed)", call<&Sprite3D::setAnimSpeed, float>>(),
    own<"GetAnimSpeed", call<&Sprite3D::getAnimSpeed>>(),
    own<"SetAnimFps(framesPerSecond)", call<&Sprite3D::setAnimFps, int>>(),
    own<"GetAnimOriginalInterval", getOriginalInterval>("animPath"),
    own<"GetCurAnimTime", call<&Sprite3D::getCurAnimTime>>(),

    own<"SetMeshTexture(meshName, texture)",
        [](Sprite3D& m, const std::string& meshName, Texture2D& texture, Opt<bool> transparent) {
            m.setMeshTexture(meshName, &texture, transparent);
        }>("transparent"),
    own<"SetMeshVisible(visible)", setForMesh<&Sprite3D::setMeshVisible, bool>>("meshName"),
    own<"SetBlendFunc(source, destination)",
        [](Sprite3D& m, BlendFunc blend, const OptString& meshName) { m.setBlendFunc(blend, meshName); }>("meshName"),
    own<"SetDepthTestEnabled(enabled)", call<&Sprite3D::setDepthTestEnabled, bool, Opt<bool>, OptString>>(
        "forceDepthWrite", "meshName"),
    own<"SetCullFaceEnabled(enabled)", setForMesh<&Sprite3D::setCullFaceEnabled, bool>>("meshName"),
    own<"SetCullFaceMode(mode)", setCullFaceMode>("meshName"),
    own<"EnableAlphaTest(enabled)", setForMesh<&Sprite3D::enableAlphaTest, bool>>("meshName"),
    own<"EnableFog(enabled)", setForMesh<&Sprite3D::enableFog, bool>>("meshName"),
    own<"EnableDrawLine(enabled)", setForMesh<&Sprite3D::enableDrawLine, bool>>("meshName"),
    own<"EnablePriorDraw(enabled)", setForMesh<&Sprite3D::enablePriorDraw, bool>>("meshName"),
    own<"SetSecondDrawOrder(order)", setForMesh<&Sprite3D::setSecondDrawOrder, uint8_t>>("meshName"),

    own<"ApplyMod(file)", [](Sprite3D& model, const std::string& file) { model.applyMod(file); }>().about(
        "Takes the animation, the effects and the looks of a .mod file."),

    own<"SetLightMask(mask)", setLightMask>("excludeList"),
    own<"GetLightMask", call<&Sprite3D::getLightMask>>(),
    own<"EnableSpecular(enabled)",
        [](Sprite3D& m, bool on, Opt<float, -1.f> intensity, Opt<float, -1.f> power, const OptString& meshName,
           OptObject<Texture2D> texture) { m.enableSpecular(on, texture, intensity, power, meshName); }>(
        "intensity", "power", "meshName", "texture"),
    own<"EnableNormalTex(enabled)", [](Sprite3D& m, bool on, const OptString& meshName,
                                       OptObject<Texture2D> texture) { m.enableNormalTex(on, texture, meshName); }>(
        "meshName", "texture"),
    own<"EnableEnvTex(enabled)",
        [](Sprite3D& m, bool on, const OptString& meshName, OptObject<TextureCube> cube, OptObject<Texture2D> reflect,
           Opt<float, 0.5f> mix) { m.enableEnvTex(on, cube, reflect, mix, meshName); }>("meshName", "envTexCube",
                                                                                        "reflectTex", "mix"),
    own<"SetSecondUVTexture(texture, strength)",
        [](Sprite3D& m, Texture2D* texture, float strength, const OptString& meshName, const OptString& colorCode) {
            if (texture) m.setSecondUVTexture(texture, colorCode, strength, meshName);
        }>("meshName", "colorCode"),
    own<"SetColorEffect(meshName, paletteColor, red, green, blue)", setColorEffect>("body1", "body2", "body3", "mode",
                                                                                    "bloom"),
    own<"SetColorEffectEx(paletteColor)", setColorEffectEx>("variantCode", "colorCode", "body1", "body2", "body3",
                                                            "mode", "bloom"),
    own<"SetOutlineEffect(enabled, width, red, green, blue, depthTest)", setOutline>("meshName", "keepDisplayWidth",
                                                                                     "outlineAlpha", "type"),
    own<"EnableBloom(enabled, meshName)", call<&Sprite3D::enableBloom, bool, std::string, OptString>>("bloomMapFile"),
    own<"SetIsBloomMask(enabled)", setForMesh<&Sprite3D::setIsBloomMask, bool>>("meshName"),

    own<"SetCustomEffect(meshName, shader)",
        [](Sprite3D& m, const std::string& meshName, GLProgramState* state) { m.setCustomEffect(state, meshName); }>(),
    own<"SetCustomShaderCode(key)", setForMesh<&Sprite3D::setCustomShaderCode, std::string>>("meshName"),
    own<"RemoveCustomShaderCode", call<&Sprite3D::removeCustomShaderCode, OptString>>("meshName"),
    own<"RemoveEffect(meshName)", call<&Sprite3D::removeEffect, std::string>>(),
    own<"GetShaderStateByMeshName(meshName)", getShaderState>(),

    own<"SetCastShadow(enabled)", [](Sprite3D& m, bool on, OptGroundHeight height, Opt<int> x,
                                     Opt<int> z) { m.setCastShadow(on, shadowCastingOf(height, x, z)); }>(
        "groundHeight", "offsetX", "offsetZ"),
    own<"IsCastShadow", call<&Sprite3D::isCastShadow>>(),
    own<"SetReceiveShadow(enabled, meshName, lightMask)",
        call<&Sprite3D::setReceiveShadow, bool, std::string, unsigned>>(),
    own<"IsReceiveShadow", call<&Sprite3D::isReceiveShadow>>(),
};

extern ScriptType cSprite3D;
ScriptType cSprite3D{
    .name = "CSprite3D",
    .wraps = &scriptTypeOf<Sprite3D>,
    .methods = modelMethods,
    .ancestor = &cNode,
    .creator = creator<createModel>("filename", "pixelFormat"),
    .creationError = "CSprite3D",
};

}  // namespace engine
