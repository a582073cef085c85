#pragma once

#include "math/BlendFunc.h"
#include "scene/Node.h"

namespace engine {

class Sprite;
class Texture2D;

/// Draws sprites, and the sprites below them, with one texture, one blending and one program: the renderer then needs a
/// single draw. The sprites show their own parts of the batch's texture, to the batch's cameras.
class SpriteBatchNode : public Node {
public:
    /// The capacity is a wish of old; the batch grows by itself.
    static SpriteBatchNode* create(const std::string& file, ssize_t capacity = 29);
    static SpriteBatchNode* createWithTexture(Texture2D* texture, ssize_t capacity = 29);
    /// False without a texture.
    bool initWithTexture(Texture2D* texture);
    std::string getDescription() const override;

    Texture2D* getTexture() const { return _texture; }
    /// Null changes nothing.
    void setTexture(Texture2D* texture);
    const BlendFunc& getBlendFunc() const { return _blend; }
    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }

    void setCameraMask(unsigned short mask, bool) override { Node::setCameraMask(mask, true); }
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    SpriteBatchNode() = default;
    ~SpriteBatchNode() override;
    /// Takes sprites only.
    void addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) override;

private:
    RefPtr<Texture2D> _texture;
    BlendFunc _blend = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _waitsForTexture = false;
};

}  // namespace engine
