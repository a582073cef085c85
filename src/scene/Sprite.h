#pragma once

#include <string>

#include "renderer/TrianglesCommand.h"
#include "scene/Node.h"
#include "scene/PolygonInfo.h"

namespace engine {

class SpriteBatchNode;
class SpriteFrame;
class Texture2D;

/// Shows a texture, a part of one, or a mesh over it.
///
/// The texture may still be loading. The sprite then draws nothing, looks again in every visit, and finishes its set-up
/// when the picture is there; its script object hears "OnAsyncDone".
class Sprite : public Node {
public:
    static Sprite* create();
    /// `async` loads the file in the background.
    static Sprite* create(const std::string& file, bool async = false);
    static Sprite* create(const std::string& file, const Rect& rect);
    static Sprite* create(const PolygonInfo& polygon);
    static Sprite* createWithTexture(Texture2D* texture, bool async = false);
    static Sprite* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    static Sprite* createWithSpriteFrame(SpriteFrame* frame);

    bool init() override;
    /// Without a texture the sprite is white and has no size.
    virtual bool initWithTexture(Texture2D* texture);
    virtual bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    virtual bool initWithFile(const std::string& file);
    virtual bool initWithFile(const std::string& file, const Rect& rect);
    /// With a texture whose sides are powers of two, for patterns.
    virtual bool initWithFilePOT(const std::string& file);
    virtual bool initWithSpriteFrame(SpriteFrame* frame);
    virtual bool initWithPolygon(const PolygonInfo& polygon);
    /// A mesh over the texture, in pixels, y counting downwards. Without a size it is as large as the texture.
    bool initWithPolygonData(Texture2D* texture, Size size, const std::vector<int>& vertices,
                             const std::vector<int>& verticesUV, std::vector<int> triangles);
    std::string getDescription() const override;
    int getResState() const override { return _resState; }

    // --- What it shows ---
    void setTexture(const std::string& file);
    virtual void setTexture(Texture2D* texture);
    Texture2D* getTexture() const { return _texture; }
    /// In points of the texture.
    void setTextureRect(const Rect& rect) { setTextureRect(rect, false, rect.size, false); }
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize, bool halfTexCoords);
    const Rect& getTextureRect() const { return _rect; }
    bool isTextureRectRotated() const { return _rectRotated; }
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// A new one when none was set.
    virtual SpriteFrame* getSpriteFrame() const;
    bool isFrameDisplayed(const SpriteFrame* frame) const;
    /// The picture's rectangle, also where a mesh is drawn instead.
    const TexturedQuad& getQuad() const { return _quad; }
    const PolygonInfo& getPolygonInfo() const { return _polyInfo; }
    void setPolygonInfo(const PolygonInfo& info);
    /// The frame's picture inside its untrimmed one.
    Rect getSourceColorRect() const;
    const Vec2& getOffsetPosition() const { return _offsetPosition; }

    // --- How it shows it ---
    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return _flippedX; }
    bool isFlippedY() const { return _flippedY; }
    /// Keeps half a texel from the edges, so that a stretched picture takes nothing from its neighbours.
    void setFixStrechTexel(bool fix);
    virtual void setBlendFunc(const BlendFunc& blend) { _blendFunc = blend; }
    virtual const BlendFunc& getBlendFunc() const { return _blendFunc; }
    /// Are the colours multiplied by the opacity, as for textures that are?
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    // --- In a batch it draws a part of the batch's texture, as the batch blends ---
    void setParent(Node* parent) override;
    SpriteBatchNode* getBatchNode() const { return _batchNode; }
    void setBatchNode(SpriteBatchNode* batch);

    /// May the sprite draw itself? Finishes its set-up when the texture has just arrived.
    bool checkAsyncTextureLoaded();
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Sprite();
    ~Sprite() override;

    void updateColor() override;
    virtual void updateBlendFunc();
    virtual void setTextureCoords(const Rect& rect);
    virtual void setDefaultProgram();
    /// Is it in the visiting camera's view?
    bool updateInsideBounds(Renderer* renderer, const Mat4& transform, uint32_t flags);
    static bool isReady(const Texture2D* texture);
    static Rect wholeRect(const Texture2D* texture);

    int _resState = 0;
    RefPtr<Texture2D> _texture;
    RefPtr<SpriteFrame> _spriteFrame;
    TrianglesCommand _trianglesCommand;
    TexturedQuad _quad;
    PolygonInfo _polyInfo;  // What is drawn: the quad above, or a mesh.
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    Rect _rect;
    Vec2 _offsetPosition;             // Of the picture's lower left corner.
    Vec2 _unflippedOffsetFromCenter;  // As the frame has it.
    bool _rectRotated = false;
    bool _halfTexCoords = false;
    bool _flippedX = false;
    bool _flippedY = false;
    bool _opacityModifyRGB = true;
    bool _fixStrechTexel = false;
    bool _insideBounds = true;
    SpriteBatchNode* _batchNode = nullptr;  // It tells its sprites when it goes.

private:
    bool waitsFor(const Texture2D* texture) const { return isAsyncEnabled() && !isReady(texture); }
    void placeQuad();
    /// The batch's, or its own.
    Texture2D* drawnTexture() const;
};

}  // namespace engine
