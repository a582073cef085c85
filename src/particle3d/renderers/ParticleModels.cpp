#include "particle3d/renderers/ParticleModels.h"

#include "model/Sprite3D.h"
#include "particle3d/ParticleSystem3D.h"
#include "renderer/textures/StraightAlphaSection.h"

namespace engine {

ParticleModels::ParticleModels() = default;
ParticleModels::ParticleModels(const ParticleModels& other) : modelFile(other.modelFile), texFile(other.texFile) {}
ParticleModels::~ParticleModels() = default;

void ParticleModels::clear() {
    _spriteList.clear();
    tryAgain();
}

Sprite3D* ParticleModels::getModel(size_t index, const Particle3DRender& render) {
    if (index < _spriteList.size()) return _spriteList[index];
    if (_failed) return nullptr;

    const ParticleSystem3D& system = *render.particleSystem;
    const StraightAlphaSection straightAlpha(!system.isUseOldTexture());
    Sprite3D* model = Sprite3D::create(modelFile);
    _failed = !model;
    if (_failed) return nullptr;
    if (!texFile.empty()) model->setTexture(texFile);
    model->setCullFaceEnabled(false);
    model->setDepthTestEnabled(render.depthTest, render.depthWrite);
    model->setBlendFunc(system.getBlendFunc());
    return _spriteList.emplace_back(model);
}

void ParticleModels::dress(Sprite3D& model, const Particle3D& particle, const Particle3DRender& render) {
    const auto byte = [](float share) { return static_cast<uint8_t>(share > 0 ? std::min(share, 1.0f) * 255 : 0); };
    const Vec4& color = particle.color;
    model.setColorAndOpacity({byte(color.x), byte(color.y), byte(color.z), byte(color.w)});

    const Particle3DRender::DrawSettings& settings = render.getDrawSettings();
    model.setCameraMask(render.particleSystem->getCameraMask());
    model.setCameraDepthKey(settings.cameraDepthKey, false);
    model.setGlobalZOrder(settings.globalZOrder);
    model.enableCheckAABBVisible(settings.checkAABBVisible);
    model.enableBloom(settings.renderFlags & Particle3DRender::BLOOM);
}

void ParticleModels::place(Sprite3D& model, const Particle3D& particle, const Quaternion& rotation, Renderer& renderer,
                           bool overlay) {
    const AABB& box = model.getLocalAABB();
    const auto stretch = [](float wanted, float own) { return own < 1e-4f ? 0 : wanted / own; };
    Mat4 world;
    Mat4::createTranslation(particle.position, &world);
    world.rotate(ps::product(rotation, particle.orientation));
    world.scale(Vec3::map(stretch, particle.getSize(), box.max - box.min));
    model.visit(&renderer, world, Node::FLAGS_DIRTY_MASK | (overlay ? +Node::FLAGS_DEPTH_KEY_TO_CHILDREN : 0u));
}

}  // namespace engine
