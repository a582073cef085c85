#include "particle3d/renderers/ParticleModels.h"

#include "model/Sprite3D.h"
#include "particle3d/particleMath.h"
#include "renderer/textures/StraightAlphaSection.h"

namespace engine {

ParticleModels::ParticleModels() = default;
ParticleModels::ParticleModels(const ParticleModels& other) : modelFile(other.modelFile), texFile(other.texFile) {}
ParticleModels::~ParticleModels() = default;

void ParticleModels::clear() {
    _spriteList.clear();
    tryAgain();
}

Sprite3D* ParticleModels::getModel(size_t index, const PSRender& render) {
    if (index < _spriteList.size()) return _spriteList[index];
    if (_failed) return nullptr;

    const PSTechnique& technique = *render.technique;
    const StraightAlphaSection straightAlpha(!technique.useOldTexture);
    Sprite3D* model = Sprite3D::create(modelFile);
    _failed = !model;
    if (_failed) return nullptr;
    if (!texFile.empty()) model->setTexture(texFile);
    model->setCullFaceEnabled(false);
    model->setDepthTestEnabled(render.depthTest, render.depthWrite);
    model->setBlendFunc(technique.blendFunc);
    return _spriteList.emplace_back(model);
}

static void dress(Sprite3D& model, const Particle3D& particle, const PSDrawing& drawing) {
    const auto byte = [](float share) { return static_cast<uint8_t>(share > 0 ? std::min(share, 1.0f) * 255 : 0); };
    const Vec4& color = particle.color;
    model.setColorAndOpacity({byte(color.x), byte(color.y), byte(color.z), byte(color.w)});

    model.setCameraMask(drawing.node.getCameraMask());
    model.setCameraDepthKey(drawing.node.getCameraDepthKey(), false);
    model.setGlobalZOrder(drawing.node.getGlobalZOrder());
    model.enableCheckAABBVisible(drawing.checkAABBVisible);
    model.enableBloom(drawing.renderFlags & PSDrawing::BLOOM);
}

/// Where the particle is, stretched to its size.
static Mat4 placeOf(const Sprite3D& model, const Particle3D& particle, const Quaternion& rotation) {
    const AABB& box = model.getLocalAABB();
    const auto stretch = [](float wanted, float own) { return own < 1e-4f ? 0 : wanted / own; };
    Mat4 world;
    Mat4::createTranslation(particle.position, &world);
    world.rotate(ps::product(rotation, particle.orientation));
    world.scale(Vec3::map(stretch, particle.getSize(), box.max - box.min));
    return world;
}

void ParticleModels::draw(const PSDrawing& drawing, const PSRender& render) {
    const Quaternion rotation = ps::rotationOf(drawing.transform);
    const uint32_t flags = Node::FLAGS_DIRTY_MASK | (drawing.isOverlay ? +Node::FLAGS_DEPTH_KEY_TO_CHILDREN : 0u);
    size_t index = 0;
    for (const Particle3D& particle : render.technique->getVisualParticles()) {
        Sprite3D* model = getModel(index++, render);
        if (!model) return;
        dress(*model, particle, drawing);
        model->visit(&drawing.renderer, placeOf(*model, particle, rotation), flags);
    }
}

}  // namespace engine
