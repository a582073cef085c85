#pragma once

#include <array>
#include <deque>

#include "model/Sprite3D.h"
#include "model/looks/ModelPainter.h"

namespace engine {

/// Draws one model many times, with a draw for each mesh. Every Sprite3D among its children stands for a copy, which
/// takes the child's place, pose, colour and visibility; the child's own meshes aren't drawn.
class Sprite3DBatchNode : public Node {
public:
    static Sprite3DBatchNode* create();
    bool initWithFile(const std::string& file);

    void addBatchChild(Sprite3D* child);
    void addChildAndAnimation(Sprite3D* child, Animation3D* animation, int startFrame, int endFrame, bool loop,
                              float frameRate, float transTime, int firstStartFrame);

    // --- For all copies ---
    void setLightMask(uint32_t mask) { _model->setLightMask(mask); }
    void setCastShadow(bool casts, const ShadowCasting& casting = {}) { _model->setCastShadow(casts, casting); }
    void enableAlphaTest(bool enabled) { _model->enableAlphaTest(enabled); }
    void enableFog(bool enabled) { _model->enableFog(enabled); }
    void enableSpecular(bool enabled, Texture2D* texture, float intensity, float power) {
        _model->enableSpecular(enabled, texture, intensity, power);
    }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Sprite3DBatchNode();

    void addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) override;

private:
    struct Group {
        ModelPainter::Copies copies;
        ModelPainter painter;
    };

    void lendSkeleton(Node* child);
    void addCopy(Sprite3D& child);

    RefPtr<Sprite3D> _model;                // It stands in no scene, and holds meshes and settings.
    std::array<Group, 2> _groups;           // Solid copies and fading ones: these blend, and write no depths.
    std::deque<Skeleton3D> _borrowedPoses;  // Those of children that are of another file, for one draw.
};

}  // namespace engine
