#pragma once

#include "particles/ParticleSystem.h"
#include "renderer/commands/QuadCommand.h"

namespace engine {

/// A particle effect that draws one textured quad for each particle.
class ParticleSystemQuad : public ParticleSystem {
public:
    /// Without a file it emits nothing until one is read. Null for a file that can't be used.
    static ParticleSystemQuad* create(const std::string& plist = "", bool useSpriteFrame = false);
    static ParticleSystemQuad* create(const ValueMap& dictionary);
    static ParticleSystemQuad* createWithTotalParticles(int total);
    std::string getDescription() const override;

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void updateTexCoords() override;

private:
    /// Where one cell of the picture lies in the texture.
    struct Cell {
        Vec2 topLeft, bottomLeft, topRight, bottomRight;
    };

    void fillQuads();

    std::vector<TexturedQuad> _quads;
    std::vector<Cell> _cells;
    QuadCommand _quadCommand;
};

}  // namespace engine
