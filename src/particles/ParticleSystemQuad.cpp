#include "particles/ParticleSystemQuad.h"

#include <cmath>

#include "base/autoreleased.h"
#include "math/angles.h"
#include "particles/ParticleBatchNode.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"
#include "sprites/SpriteFrame.h"

namespace engine {

ParticleSystemQuad* ParticleSystemQuad::create(const std::string& plist, bool useSpriteFrame) {
    auto* effect = autoreleased(new ParticleSystemQuad);
    return plist.empty() || effect->initWithFile(plist, useSpriteFrame) ? effect : nullptr;
}

ParticleSystemQuad* ParticleSystemQuad::create(const ValueMap& dictionary) {
    return autoreleased(new ParticleSystemQuad,
                        [&](ParticleSystemQuad& effect) { return effect.initWithDictionary(dictionary); });
}

ParticleSystemQuad* ParticleSystemQuad::createWithTotalParticles(int total) {
    ParticleSystemQuad* effect = create();
    effect->setTotalParticles(total);
    return effect;
}

std::string ParticleSystemQuad::getDescription() const {
    return "<ParticleSystemQuad | Tag = " + std::to_string(_tag) +
           ", Total Particles = " + std::to_string(getSettings().totalParticles) + ">";
}

void ParticleSystemQuad::updateTexCoords() {
    _cells.clear();
    if (!_texture || _texture->getPixelsWide() == 0 || _texture->getPixelsHigh() == 0) return;
    const auto wide = static_cast<float>(_texture->getPixelsWide());
    const auto high = static_cast<float>(_texture->getPixelsHigh());
    // An ETC picture's lower half is its alpha.
    Rect rect(0, 0, wide, _texture->isFromETC() ? high / 2 : high);
    if (_spriteFrame) rect = _spriteFrame->getRectInPixels();
    const int columns = getSettings().textureUNum, rows = getSettings().textureVNum;
    const float width = rect.size.width / static_cast<float>(columns);
    const float height = rect.size.height / static_cast<float>(rows);
    const bool turned = _spriteFrame && _spriteFrame->isRotated();

    _cells.reserve(static_cast<size_t>(columns) * rows);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const float across =
                turned ? static_cast<float>(rows - 1 - row) * height : static_cast<float>(column) * width;
            const float down = turned ? static_cast<float>(column) * width : static_cast<float>(row) * height;
            const float left = (rect.origin.x + across) / wide, top = (rect.origin.y + down) / high;
            const float right = left + (turned ? height : width) / wide,
                        bottom = top + (turned ? width : height) / high;
            if (turned) {
                _cells.push_back({{right, top}, {left, top}, {right, bottom}, {left, bottom}});
            } else {
                _cells.push_back({{left, top}, {left, bottom}, {right, top}, {right, bottom}});
            }
        }
    }
}

void ParticleSystemQuad::fillQuads() {
    const std::span<const Particle> particles = _simulation.particles();
    if (_quads.size() < particles.size()) _quads.resize(particles.size());
    const ParticleSettings& settings = getSettings();
    const bool premultiplied = isOpacityModifyRGB();
    const bool animated = _cells.size() > 1;

    // Particles that stay where they were born move back as the emitter goes on.
    const Vec2 emitter = emitterPosition();
    const bool stay = getPositionType() == FREE || getPositionType() == RELATIVE;
    const Mat4 toNode = getPositionType() == FREE ? getWorldToNodeTransform() : Mat4();
    const float xx = toNode.m[0], xy = toNode.m[4], yx = toNode.m[1], yy = toNode.m[5];

    TexturedQuad* quad = _quads.data();
    for (const Particle& particle : particles) {
        const Vec2 moved = stay ? emitter - particle.start : Vec2();
        const float x = particle.position.x - (xx * moved.x + xy * moved.y);
        const float y = particle.position.y - (yx * moved.x + yy * moved.y);
        const float halfWidth = particle.size / 2 * settings.particleScaleX;
        const float halfHeight = particle.size / 2 * settings.particleScaleY;
        float cosine = 1, sine = 0;
        if (particle.rotation != 0) {
            const float angle = -particle.rotation * radiansPerDegree;
            cosine = std::cos(angle);
            sine = std::sin(angle);
        }
        const Vec2 right(halfWidth * cosine, halfWidth * sine), up(-halfHeight * sine, halfHeight * cosine);
        const float alpha = premultiplied ? particle.color.a : 1;
        const Color4B color(
            Color4F(particle.color.r * alpha, particle.color.g * alpha, particle.color.b * alpha, particle.color.a));
        const Cell& cell = _cells[animated ? _simulation.cellOf(particle) : 0];
        quad->topLeft = {{x - right.x + up.x, y - right.y + up.y, 0}, color, cell.topLeft};
        quad->bottomLeft = {{x - right.x - up.x, y - right.y - up.y, 0}, color, cell.bottomLeft};
        quad->topRight = {{x + right.x + up.x, y + right.y + up.y, 0}, color, cell.topRight};
        quad->bottomRight = {{x + right.x - up.x, y + right.y - up.y, 0}, color, cell.bottomRight};
        ++quad;
    }
}

void ParticleSystemQuad::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const auto* batch = dynamic_cast<const ParticleBatchNode*>(_parent);
    const Texture2D* texture = batch ? batch->getTexture() : _texture.get();
    if (getParticleCount() == 0 || !texture || _cells.empty()) return;
    fillQuads();
    QuadCommand& command = frameCommand(*renderer, _quadCommand, *this, flags);
    command.init(batch ? batch->getGlobalZOrder() : _globalZOrder, texture->getName(), getGLProgramState(),
                 batch ? batch->getBlendFunc() : getBlendFunc(), _quads.data(), getParticleCount(), transform, flags);
    renderer->addCommand(&command);
}

}  // namespace engine
