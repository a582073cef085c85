#pragma once

#include <optional>
#include <string>

#include "base/RefPtr.h"
#include "base/ResState.h"
#include "math/BlendFunc.h"
#include "math/Color.h"
#include "math/Size.h"
#include "renderer/buffers/TexturedVertex.h"
#include "renderer/commands/QuadCommand.h"

namespace engine {

class Node;
class Renderer;
class Texture2D;
struct FontDefinition;

/// A text in the machine's fonts, as a picture that its node draws itself with. Any node may show one; it draws with
/// the node's program and opacity.
class SystemText {
public:
    SystemText();
    ~SystemText();

    /// Draws the text. With `async` a worker does it, and the picture before stays until the new one is there.
    void setText(const std::string& text, const FontDefinition& definition, bool async);
    /// Forgets the picture, and one that a worker still draws.
    void clear();
    /// Takes over what a worker has finished; ask once in every visit. True when that changed anything.
    bool update();
    /// An empty text is ready at once.
    ResState getResState() const { return _resState; }
    bool isLoading() const { return _next; }
    /// Has a point other pixels than when the text was set?
    bool isOutdated() const;

    /// Null when there is nothing to see.
    Texture2D* getTexture() const { return _texture; }
    /// In points.
    Size getSize() const;

    /// Below the text, in points from it. Without a colour it is the text once more, which makes it bold.
    void setShadow(const Size& offset, const std::optional<Color4B>& color);
    /// Black, as opaque as the definition says.
    static Color4B shadowColorOf(const FontDefinition& definition);
    void removeShadow() { _hasShadow = false; }
    /// Until one is set, the picture's own.
    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    BlendFunc getBlendFunc() const;

    /// With its lower left corner at the node's origin, and multiplied by `light`.
    void draw(Node& node, const Color3B& light, Renderer& renderer, const Mat4& transform, uint32_t flags);

private:
    struct Picture {
        QuadCommand command;
        TexturedQuad quad;
    };
    void drawPicture(Picture& picture, const Color4B& color, bool isSilhouette, Node& node, Renderer& renderer,
                     const Mat4& transform, uint32_t flags);

    RefPtr<Texture2D> _texture;
    RefPtr<Texture2D> _next;  // Drawn by a worker.
    ResState _resState = RES_LOADING;
    float _contentScale;
    bool _isWhite = true;
    std::optional<BlendFunc> _blend;
    bool _hasShadow = false;
    std::optional<Color4B> _shadowColor;
    Size _shadowOffset;
    Picture _text;
    Picture _shadow;
};

}  // namespace engine
