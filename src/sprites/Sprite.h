#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/ResState.h"
#include "renderer/commands/TrianglesCommand.h"
#include "scene/Node.h"
#include "sprites/PolygonInfo.h"

namespace engine {

class SpriteBatchNode;
class SpriteFrame;
class Texture2D;

/// Shows a texture, a part of one, or a mesh over it.
///
/// The texture may still be loading. The sprite then draws nothing, looks again in every visit, and finishes its set-up
/// when the picture is there. Its script object hears "OnAsyncDone" then, and also when the picture will never come.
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
    static Sprite* createWithSpriteFrameName(const std::string& name);

    bool init() override;
    /// Without a texture the sprite is white and has no size.
    virtual bool initWithTexture(Texture2D* texture);
    virtual bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    virtual bool initWithFile(const std::string& file);
    virtual bool initWithFile(const std::string& file, const Rect& rect);
    /// With a texture whose sides are powers of two, for patterns.
    virtual bool initWithFilePOT(const std::string& file);
    virtual bool initWithSpriteFrame(SpriteFrame* frame);
    virtual bool initWithSpriteFrameName(const std::string& name);
    virtual bool initWithPolygon(const PolygonInfo& polygon);
    /// A mesh over the texture, in pixels, y counting downwards. Without a size it is as large as the texture.
    /// False, and no change, when the lists don't fit together.
    bool initWithPolygonData(Texture2D* texture, Size size, const std::vector<int>& vertices,
                             const std::vector<int>& verticesUV, const std::vector<int>& triangles);
    std::string getDescription() const override;
    int getResState() const override { return _resState; }

    // --- What it shows ---
    void setTexture(const std::string& file);
    virtual void setTexture(Texture2D* texture);
    Texture2D* getTexture() const { return _texture; }
    /// In points of the texture.
    virtual void setTextureRect(const Rect& rect) { setTextureRect(rect, false, rect.size, false); }
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize, bool halfTexCoords);
    /// Only notes the rectangle; the quad follows when it is next laid out.
    void setVertexRect(const Rect& rect) { _rect = rect; }
    const Rect& getTextureRect() const { return _rect; }
    bool isTextureRectRotated() const { return _rectRotated; }
    virtual void setSpriteFrame(SpriteFrame* frame);
    // Unknown names and numbers change nothing.
    void setSpriteFrame(const std::string& name);
    void setDisplayFrameWithAnimationName(const std::string& animationName, ssize_t frameIndex);
    /// A new one when none was set.
    virtual SpriteFrame* getSpriteFrame() const;
    bool isFrameDisplayed(const SpriteFrame* frame) const;
    /// The picture's rectangle, also where a mesh is drawn instead.
    const TexturedQuad& getQuad() const { return _quad; }
    const PolygonInfo& getPolygonInfo() const { return _polyInfo; }
    /// Who rewrites its vertices sets `triangles.verticesChanged`.
    PolygonInfo& getPolygonInfo() { return _polyInfo; }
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
    virtual void setBlendFunc(const BlendFunc& blend);
    virtual const BlendFunc& getBlendFunc() const { return _blendFunc; }
    /// Are the colours multiplied by the opacity, as for textures that are?
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    void updateColor() override;

    // --- In a batch it draws a part of the batch's texture, as the batch blends ---
    void setParent(Node* parent) override;
    SpriteBatchNode* getBatchNode() const { return _batchNode; }
    void setBatchNode(SpriteBatchNode* batch);

    // --- As the skin of a bone it is nobody's child: the armature moves its vertices and draws it ---
    const Mat4& updateArmatureTransform(const Mat4& boneToArmature);
    void updateSkinTransform();

    /// May the sprite draw itself? Finishes its set-up when the texture has just arrived.
    bool checkAsyncTextureLoaded();
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Sprite();
    ~Sprite() override;

    /// As the picture asks for, unless another was chosen.
    virtual void updateBlendFunc();
    virtual void setDefaultProgram();
    /// Was another than the default program chosen?
    virtual bool hasOwnProgram() const;
    virtual void setTextureCoords(const Rect& rect);
    /// The vertices go where the matrix takes them in the plane.
    void placeSkin(const Mat4& transform);
    /// Is it in the visiting camera's view?
    bool updateInsideBounds(Renderer* renderer, const Mat4& transform, uint32_t flags);
    static Rect wholeRect(const Texture2D* texture);

    ResState _resState = RES_LOADING;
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
    /// In place of a frame or another texture.
    void showTexture(Texture2D* texture);
    void takePicture();
    void finishSetUp();
    void showPolygon(const PolygonInfo& polygon);
    void placeQuad();
    void applyFlips();
    void updateTextureCoords();
    /// The batch's, or its own.
    Texture2D* drawnTexture() const;

    bool _hasOwnBlendFunc = false;      // Set since it got its texture.
    bool _texCoordsAreGuessed = false;  // The texture was still loading.
    std::unique_ptr<Mat4> _skinTransform;
};

}  // namespace engine
