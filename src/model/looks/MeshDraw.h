#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "model/lights/LightSet.h"
#include "model/lights/PlanarProjection.h"
#include "model/looks/BoneTexture.h"
#include "model/looks/MeshLook.h"
#include "model/looks/MeshShader.h"
#include "renderer/commands/MeshCommand.h"

namespace engine {

class Sprite3DMaterial;
class VertexBuffer;

/// What all draws of a model share in one visit. Taken down then: by the time they are drawn, another camera may visit.
struct ModelSurroundings {
    LightSet lights;
    Mat4 view;
    Vec3 eye;
    std::optional<PlanarProjection> planar;
};

/// One pass over one piece of a mesh. It sets the mesh's material up right before the draw, so several that differ can
/// wait in the queues at once.
class MeshDraw : public MeshCommand {
public:
    struct States {
        BlendFunc blend = BlendFunc::DISABLE;
        bool depthTest = true;
        bool depthWrite = true;
        unsigned culledSide = 0;  // 0: none.
    };

    MeshDraw();
    ~MeshDraw() override;
    /// The one that is being drawn, or null.
    static const MeshDraw* getCurrent();

    const LightSet& getLights() const { return surroundings->lights; }

    // What these point to is deleted at the end of the frame at the earliest.
    Sprite3DMaterial* material = nullptr;
    const MeshLook* look = nullptr;
    Texture2D* texture = nullptr;
    const DirectionalShadow* shadow = nullptr;

    MeshPass pass = PASS_COLOR;
    size_t piece = 0;
    MeshShader shader;
    States states;
    Vec4 flatColor;
    std::shared_ptr<const ModelSurroundings> surroundings;
    std::vector<Vec4> palette;
    BoneTexture bones;
    RefPtr<VertexBuffer> instances;
    /// For a capture, which shows the look that the mesh had then.
    std::unique_ptr<MeshLook> ownLook;

protected:
    void onBeginBatch() override;
    void onEndBatch() override;

private:
    void selectProgram() const;
    void applyStates() const;
};

}  // namespace engine
