#include <algorithm>

#include "base/log.h"
#include "base/utils.h"
#include "model/Sprite3D.h"
#include "model/looks/MeshShader.h"
#include "renderer/textures/TextureCache.h"
#include "sprites/palettes/TColorManager.h"

// The settings of a model's meshes. They only note what is wanted: ModelPainter makes the draws from it.

namespace engine {

template <typename Change>
void Sprite3D::changeLooks(const std::string& meshName, Change change) {
    for (Mesh* mesh : _meshes) {
        if (meshName.empty() || mesh->getName() == meshName) change(mesh->look);
    }
}

void Sprite3D::changeFamily(const std::function<void(Sprite3D&)>& change) {
    change(*this);
    const auto changeChildren = [&](Node& parent) {
        for (Node* child : parent.getChildren()) {
            if (auto* model = dynamic_cast<Sprite3D*>(child)) model->changeFamily(change);
        }
    };
    changeChildren(*this);
    for (const Attachment& attachment : _attachments) {
        if (attachment.node->getParent() == this) changeChildren(*attachment.node);
    }
}

static Texture2D* loadTexture(const std::string& file) {
    return file.empty() ? nullptr : TextureCache::getInstance()->addImage(file);
}

// --- Picture and states ---

void Sprite3D::setTexture(const std::string& file) {
    if (Texture2D* texture = loadTexture(file)) setTexture(texture);
}

void Sprite3D::setTexture(Texture2D* texture) {
    setMeshTexture({}, texture);
}

void Sprite3D::setMeshTexture(const std::string& meshName, Texture2D* texture, bool transparent) {
    for (Mesh* mesh : getMeshesByName(meshName)) {
        mesh->look.texture = texture;
        mesh->look.sampling.minFilter = mesh->look.sampling.magFilter = 0;
        mesh->look.transparent = transparent || mesh->getMaterialData().transparent;
    }
}

void Sprite3D::setTextureWrap(unsigned wrapS, unsigned wrapT, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) {
        look.sampling.wrapS = wrapS;
        look.sampling.wrapT = wrapT;
    });
}

void Sprite3D::setMeshVisible(bool visible, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.visible = visible; });
}

void Sprite3D::setColorAndOpacity(const Color4B& color) {
    if (getColor() != Color3B(color)) setColor(Color3B(color));
    if (getOpacity() != color.a) setOpacity(color.a);
}

void Sprite3D::setBlendFunc(const BlendFunc& blend, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.blend = blend; });
}

void Sprite3D::setDepthTestEnabled(bool enabled, bool forceDepthWrite, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) {
        look.depthTest = enabled;
        look.depthWrite = forceDepthWrite ? std::optional(true) : std::nullopt;
    });
}

void Sprite3D::setDepthWriteEnabled(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.depthWrite = enabled; });
}

void Sprite3D::setCullFaceEnabled(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.cullFace = enabled; });
}

void Sprite3D::setCullFaceMode(unsigned side, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.cullFaceSide = side; });
}

void Sprite3D::setBlendAndCull(const BlendFunc& blend, unsigned cullSide) {
    changeFamily([&](Sprite3D& model) {
        model.setBlendFunc(blend);
        model.setCullFaceEnabled(cullSide != 0);
        if (cullSide) model.setCullFaceMode(cullSide);
    });
}

void Sprite3D::enableAlphaTest(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.alphaTest = enabled; });
}

void Sprite3D::enableFog(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.fog = enabled; });
}

void Sprite3D::enableDrawLine(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.drawLine = enabled; });
}

void Sprite3D::enablePriorDraw(bool enabled, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.priorDraw = enabled; });
}

void Sprite3D::setSecondDrawOrder(uint8_t order, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.secondDrawOrder = order; });
}

// --- Light and surface ---

void Sprite3D::setLightMask(uint32_t mask) {
    changeFamily([mask](Sprite3D& model) { model._lightMask = mask; });
    setLightMaskExclusions({});
}

void Sprite3D::setLightMaskExclusions(const Names& meshNames) {
    for (Mesh* mesh : _meshes) mesh->look.excludedFromLight = std::ranges::count(meshNames, mesh->getName());
}

void Sprite3D::enableSpecular(bool enabled, Texture2D* texture, float intensity, float power,
                              const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) {
        look.specular.enabled = enabled;
        look.specular.texture = texture;
        if (intensity >= 0) look.specular.intensity = intensity;
        if (power >= 0) look.specular.power = power;
    });
}

void Sprite3D::enableNormalTex(bool enabled, Texture2D* texture, const std::string& meshName) {
    for (Mesh* mesh : getMeshesByName(meshName)) {
        mesh->look.normalTexture = !enabled ? nullptr : texture ? texture : mesh->getFileTexture(TextureData::NORMAL);
    }
}

void Sprite3D::enableEnvTex(bool enabled, TextureCube* cube, Texture2D* reflectTexture, float mix,
                            const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) {
        TextureCube* shown = cube ? cube : look.environment.cube.get();
        look.environment = enabled ? MeshLook::Environment{shown, reflectTexture, mix} : MeshLook::Environment();
    });
}

void Sprite3D::setSecondUVTexture(Texture2D* texture, const std::string& colorCode, float strength,
                                  const std::string& meshName) {
    float tint[] = {255, 255, 255};
    utils::readNumbers(colorCode.c_str(), tint);
    changeLooks(meshName, [&](MeshLook& look) { look.secondUV = {texture, Vec3(tint) * (1.0f / 255), strength}; });
}

// --- Effects ---

void Sprite3D::setOutlineEffect(bool enabled, const MeshLook::Outline& outline, const std::string& meshName) {
    for (Mesh* mesh : getMeshesByName(meshName)) {
        if (enabled && !mesh->hasNormals()) {
            logError("ERROR:mesh:%s not exported with normal data for SetOutlineEffect!", mesh->getName().c_str());
        } else {
            mesh->look.outline = enabled ? std::optional(outline) : std::nullopt;
        }
    }
}

void Sprite3D::setFlow(bool enabled, const std::string& meshName, const Vec2& speeds, Texture2D* texture) {
    setFlow2(enabled, meshName, speeds, nullptr, texture, false, true);
}

void Sprite3D::setFlow2(bool enabled, const std::string& meshName, const Vec2& speeds, Texture2D* mask,
                        Texture2D* texture, bool secondCoords, bool adds) {
    const MeshLook::Flow flow{speeds, texture, mask, adds, secondCoords};
    changeLooks(meshName, [&](MeshLook& look) { look.flow = enabled ? std::optional(flow) : std::nullopt; });
}

void Sprite3D::setOverlay(const MeshOverlay* overlay) {
    changeFamily([&](Sprite3D& model) {
        model.changeLooks({}, [&](MeshLook& look) { look.overlay = overlay ? std::optional(*overlay) : std::nullopt; });
    });
}

void Sprite3D::setOverlayParams(const Vec4& color, const Vec4& scaleAndOffset, float alphaThreshold) {
    const MeshLook::OverlayParams params{color, scaleAndOffset, alphaThreshold};
    changeFamily([&](Sprite3D& model) { model.changeLooks({}, [&](MeshLook& look) { look.overlayParams = params; }); });
}

void Sprite3D::enableBloom(bool enabled, const std::string& meshName, const std::string& bloomMapFile) {
    Texture2D* map = enabled ? loadTexture(bloomMapFile) : nullptr;
    changeLooks(meshName, [&](MeshLook& look) {
        look.bloom = enabled;
        look.bloomMap = map;
    });
}

void Sprite3D::setIsBloomMask(bool isMask, const std::string& meshName) {
    changeLooks(meshName, [&](MeshLook& look) { look.bloomMask = isMask; });
}

void Sprite3D::setColorEffect(const std::string& tColor, const std::string& colorKey, int mode, float bloom,
                              const std::string& meshName) {
    TColor* found = TColorManager::getInstance()->getTColor(tColor);
    if (!found) return logError("ERROR: no palette has the TColor %s", tColor.c_str());
    Texture2D* mask = found->getTexture();
    if (found->namesMask() && !mask) return logError("ERROR: the mask of the TColor %s can't be read", tColor.c_str());
    const TColorTransform& colors = *found->getColorVector(colorKey);
    const MeshLook::Palette palette{
        mask, found->getSubRectangle(), colors.matrixR, colors.matrixG, colors.matrixB, mode, bloom};
    changeLooks(meshName, [&](MeshLook& look) { look.palette = palette; });
}

// --- Scripts' shaders ---

void Sprite3D::setCustomShaderCode(const std::string& key, const std::string& meshName) {
    ShaderCodeContainer* code = FindShaderCodeContainer(key);
    if (!code) return logError("do not exist shaderCode cache key:%s", key.c_str());
    const std::vector<Mesh*> meshes = getMeshesByName(meshName);
    const auto compiles = [code](Mesh* mesh) { return MeshShader::of(*mesh, PASS_COLOR).getProgram(code) != nullptr; };
    if (!std::ranges::all_of(meshes, compiles)) return logError("ERROR: the shader code %s fails", key.c_str());
    for (Mesh* mesh : meshes) mesh->look.shaderCode = code;
}

void Sprite3D::removeCustomShaderCode(const std::string& meshName) {
    changeLooks(meshName, [](MeshLook& look) { look.shaderCode = nullptr; });
}

void Sprite3D::setCustomEffect(GLProgramState* state, const std::string& meshName) {
    if (state && !state->getGLProgram()->getProgram()) return logError("ERROR: a custom effect needs a program");
    changeLooks(meshName, [&](MeshLook& look) { look.customEffect = state; });
}

void Sprite3D::setGLProgramState(GLProgramState* state) {
    Node::setGLProgramState(state);
    setCustomEffect(state);
}

void Sprite3D::removeEffect(const std::string& meshName) {
    changeLooks(meshName, [](MeshLook& look) {
        look.customEffect = nullptr;
        look.palette.reset();
        look.outline.reset();
    });
}

}  // namespace engine
