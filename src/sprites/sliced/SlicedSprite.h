#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/ResState.h"
#include "scene/Node.h"
#include "sprites/SpriteFrame.h"
#include "sprites/sliced/PieceGrid.h"

namespace engine::extension {

/// A picture that takes any content size while its caps keep theirs: what three-slice and nine-slice sprites share.
///
/// It is made of one image, which is cut at the cap insets, or of separate pieces. Neither are children: the sprite
/// draws them itself and passes its colour, program, order and cameras on. Each initialiser starts afresh, and loads in
/// the background when scripts asked for that ("EnableAsync"); they hear "OnAsyncDone" once, however it ends.
class SlicedSprite : public Node {
public:
    /// 0 loading, 2 ready, 3 failed.
    int getResState() const override { return _resState; }

    // --- One image that isn't cut until slicing is enabled. A zero rectangle is the whole picture ---
    bool initWithFile(const std::string& file, const Rect& rect = {}, const Rect& capInsets = {});
    bool initWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets = {});
    bool initWithSpriteFrameName(const std::string& name, const Rect& capInsets = {});
    /// With the sprite's texture.
    bool updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                          const Size& untrimmedSize, const Rect& capInsets);
    void setSlicingEnabled(bool enabled);

    // --- Size. The layout waits for the next visit ---
    void setContentSize(const Size& size) override;
    /// Now, when the picture is there. A content size that is less than the caps grows.
    void updateLayout();
    /// Of the picture, untrimmed; zero while it loads.
    const Size& getNaturalSize() const { return _naturalSize; }

    // --- Where an image is cut. Ignored while slicing is off ---
    /// The centre, from the top left corner of the untrimmed picture.
    void setCapInsets(const Rect& centre);
    const Rect& getCapInsets() const { return _capInsets; }
    // The same by the widths of the caps.
    float getInsetLeft() const { return _capInsets.origin.x; }
    float getInsetTop() const { return _capInsets.origin.y; }
    float getInsetRight() const { return hasCapInsets() ? _naturalSize.width - _capInsets.getMaxX() : 0; }
    float getInsetBottom() const { return hasCapInsets() ? _naturalSize.height - _capInsets.getMaxY() : 0; }
    void setInsetLeft(float left) { setInsets(left, getInsetTop(), getInsetRight(), getInsetBottom()); }
    void setInsetTop(float top) { setInsets(getInsetLeft(), top, getInsetRight(), getInsetBottom()); }
    void setInsetRight(float right) { setInsets(getInsetLeft(), getInsetTop(), right, getInsetBottom()); }
    void setInsetBottom(float bottom) { setInsets(getInsetLeft(), getInsetTop(), getInsetRight(), bottom); }

    // --- Effects, as those of a shader sprite ---
    void setGrey(bool grey);
    bool isGrey() const { return _effect == Effect::GREY; }
    void setLight(int level);

    // --- Passed on ---
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    void setGLProgram(GLProgram* program) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    struct PieceName {
        const char* suffix;
        int column, row;
        /// What the player is told when its file isn't there.
        const char* alert;
    };
    /// What a kind of sliced sprite differs in.
    struct Kind {
        std::span<const PieceName> pieces;
        bool slicesX, slicesY;
        /// Of an image that isn't cut, on both axes.
        float imageAnchor;
        const char* alertTitle;
        const char* logName;
    };

    explicit SlicedSprite(const Kind& kind) : _kind(&kind) {}

    /// The centre of an image of this size: the one that was set, made whole.
    virtual Rect centreOf(const Size& naturalSize) const = 0;
    bool hasCapInsets() const { return !_capInsets.equals(Rect::ZERO); }
    void updateColor() override;

    bool loadImage(const std::string& name, bool tiled, bool isFrame);
    /// The frames of a sheet that begin with the name of its file.
    bool loadSheet(const std::string& plist, bool antiAlias);
    /// Frames that are loaded already.
    bool loadGroup(const std::string& prefix);
    /// The name may be that of any piece.
    bool loadTiledPieces(const std::string& name, bool areFrames);

    const Kind* _kind;

private:
    enum class Effect { NONE, LIGHT, GREY };

    template <typename Function>
    void forEachPart(Function function);
    void startAfresh();
    void startWithPieces(bool tiled);
    bool takeImage(ShaderSprite* image, bool sliced);
    bool takeFrames(const std::string& prefix);
    bool takeSheet(Texture2D* texture, const std::string& plist, bool antiAlias);
    void loadSheetInBackground(const std::string& plist, bool antiAlias);
    void adopt(ShaderSprite& part);
    void applyEffect(ShaderSprite& part) const;
    bool fail();

    bool checkResLoaded();
    void finishSetUp();
    void layOutImage();
    void setInsets(float left, float top, float right, float bottom);

    ResState _resState = RES_LOADING;
    bool _layoutDirty = false;
    RefPtr<ShaderSprite> _image;
    /// In the order of the kind's names; or, beside an image, those for the tiles that its mesh has no room for.
    std::vector<RefPtr<ScaleSpriteUnit>> _pieces;
    PieceGrid _grid;
    RefPtr<SpriteFrame> _frame;  // Of the image, once it is loaded.
    Size _naturalSize;
    Rect _capInsets;
    bool _slicingEnabled = false;
    bool _tiled = false;
    bool _opacityModifyRGB = false;
    Effect _effect = Effect::NONE;
    int _lightLevel = ShaderSprite::noLight;
    unsigned _loadNumber = 0;  // A sheet that comes for an earlier one is ignored.
};

}  // namespace engine::extension
