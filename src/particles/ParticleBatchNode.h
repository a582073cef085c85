#pragma once

#include "base/RefPtr.h"
#include "math/BlendFunc.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Node.h"

namespace engine {

/// Gives the particle effects below it one texture, blending and global order, so that the renderer draws them in one
/// go. The blending is that of the first effect.
class ParticleBatchNode : public Node {
public:
    static ParticleBatchNode* create(Texture2D* texture);
    /// Null for a picture that can't be read.
    static ParticleBatchNode* create(const std::string& imageFile);

    Texture2D* getTexture() const { return _texture; }
    /// Blending for multiplied colours gives way to that for straight ones, if the picture has those.
    void setTexture(Texture2D* texture);
    const BlendFunc& getBlendFunc() const { return _blend; }
    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }

protected:
    /// Takes particle effects only.
    void addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) override;

private:
    RefPtr<Texture2D> _texture;
    BlendFunc _blend = BlendFunc::ALPHA_PREMULTIPLIED;
};

}  // namespace engine
