// How a sliced sprite comes by its image or its pieces.
#include <algorithm>

#include "base/log.h"
#include "files/withSlashes.h"
#include "platform/MessageBox.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/sliced/SlicedSprite.h"

namespace engine::extension {

void SlicedSprite::startAfresh() {
    // Those of pieces mean nothing to an image.
    if (!_image) _capInsets = {};
    _image = nullptr;
    _frame = nullptr;
    _pieces.clear();
    _grid = {};
    _naturalSize = {};
    _slicingEnabled = false;
    _resState = RES_LOADING;
    ++_loadNumber;
}

bool SlicedSprite::fail() {
    _pieces.clear();
    _resState = RES_FAILED;
    if (isAsyncEnabled()) executeRefAsyncCallback();
    return false;
}

// --- One image ---

bool SlicedSprite::takeImage(ShaderSprite* image, bool sliced) {
    startAfresh();
    if (!image) return fail();
    _image = image;
    _slicingEnabled = sliced;
    adopt(*image);
    checkResLoaded();
    return true;
}

bool SlicedSprite::initWithFile(const std::string& file, const Rect& rect, const Rect& capInsets) {
    ShaderSprite* image = rect.equals(Rect::ZERO) ? ShaderSprite::create(file) : ShaderSprite::create(file, rect);
    const bool taken = takeImage(image, _slicingEnabled);
    _capInsets = capInsets;
    return taken;
}

bool SlicedSprite::initWithSpriteFrame(SpriteFrame* frame, const Rect& capInsets) {
    const bool taken = takeImage(ShaderSprite::createWithSpriteFrame(frame), _slicingEnabled);
    _capInsets = capInsets;
    return taken;
}

bool SlicedSprite::initWithSpriteFrameName(const std::string& name, const Rect& capInsets) {
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
    if (!frame) logError("%s SpriteFrame:%s is NULL", _kind->logName, name.c_str());
    return initWithSpriteFrame(frame, capInsets);
}

bool SlicedSprite::updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                                    const Size& untrimmedSize, const Rect& capInsets) {
    if (!sprite) return initWithSpriteFrame(nullptr);
    SpriteFrame* frame =
        SpriteFrame::createWithTexture(sprite->getTexture(), rect.equals(Rect::ZERO) ? sprite->getTextureRect() : rect);
    frame->setRotated(rotated);
    frame->setOffset(offset);
    const float scale = _director->getContentScaleFactor();
    if (!untrimmedSize.equals(Size::ZERO)) {
        frame->setOriginalSizeInPixels({untrimmedSize.width * scale, untrimmedSize.height * scale});
    }
    return initWithSpriteFrame(frame, capInsets);
}

bool SlicedSprite::loadImage(const std::string& name, bool tiled, bool isFrame) {
    _tiled = tiled;
    if (isFrame) {
        _slicingEnabled = true;
        return initWithSpriteFrameName(name);
    }
    ShaderSprite* image = ShaderSprite::create();
    image->setAsyncCallback(isAsyncEnabled(), nullptr);
    return takeImage(image->initWithFile(name) ? image : nullptr, true);
}

// --- Pieces ---

static std::string withoutExtension(const std::string& path) {
    return path.substr(0, path.rfind('.'));
}

static std::string textureOfSheet(const std::string& plist) {
    return withoutExtension(plist) + ".png";
}

void SlicedSprite::startWithPieces(bool tiled) {
    startAfresh();
    _tiled = tiled;
    setAnchorPoint({0.5f, 0.5f});
    // The pieces bring their own size, unless the script had to choose one before they could be there.
    if (tiled || !isAsyncEnabled()) setContentSize({});
}

bool SlicedSprite::takeFrames(const std::string& prefix) {
    for (const PieceName& name : _kind->pieces) {
        ScaleSpriteUnit* piece = ScaleSpriteUnit::createWithSpriteFrameName(prefix + name.suffix);
        if (!piece) {
            logDebugError("Scale3Sprite can not load :%s%s", prefix.c_str(), name.suffix);
            return fail();
        }
        adopt(*_pieces.emplace_back(piece));
    }
    checkResLoaded();
    return true;
}

bool SlicedSprite::loadGroup(const std::string& prefix) {
    startWithPieces(false);
    return takeFrames(prefix);
}

bool SlicedSprite::takeSheet(Texture2D* texture, const std::string& plist, bool antiAlias) {
    if (!texture) return fail();
    if (!antiAlias) texture->setAliasTexParameters();
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plist);
    return takeFrames(withoutExtension(plist.substr(plist.rfind('/') + 1)));
}

bool SlicedSprite::loadSheet(const std::string& path, bool antiAlias) {
    startWithPieces(false);
    const std::string plist = withSlashes(path);
    if (isAsyncEnabled()) {
        loadSheetInBackground(plist, antiAlias);
        return true;
    }
    Texture2D* texture =
        TextureCache::getInstance()->addImageEX(textureOfSheet(plist), Texture2D::getDefaultAlphaPixelFormat(), false,
                                                SpriteFrameCache::getInstance()->isUsingLowRes(), false);
    return takeSheet(texture, plist, antiAlias);
}

void SlicedSprite::loadSheetInBackground(const std::string& plist, bool antiAlias) {
    const auto takeOver = [this, kept = RefPtr<Node>(this), number = _loadNumber, plist, antiAlias] {
        if (number != _loadNumber) return;
        const std::string file = textureOfSheet(plist);
        Texture2D* texture = TextureCache::getInstance()->getTextureForKey(file);
        if (takeSheet(texture, plist, antiAlias)) return;
        if (texture) return logError("S9Sprite::initWithPlist:%s Async initFromName error!", file.c_str());
        logError("S9Sprite::initWithPlist Async should not be null texture:%s !", file.c_str());
    };
    SpriteFrameCache::getInstance()->addSpriteFramesWithFileAsync(plist, takeOver);
}

bool SlicedSprite::loadTiledPieces(const std::string& name, bool areFrames) {
    startWithPieces(true);
    const auto named = std::ranges::find_if(
        _kind->pieces, [&](const PieceName& piece) { return name.find(piece.suffix) != name.npos; });
    const std::string base = name.substr(0, name.rfind(named == _kind->pieces.end() ? ".png" : named->suffix));
    for (const PieceName& pieceName : _kind->pieces) {
        const std::string file = base + pieceName.suffix;
        ScaleSpriteUnit* piece = areFrames ? ScaleSpriteUnit::createWithSpriteFrameName(file)
                                           : ScaleSpriteUnit::createWithFile(file, isAsyncEnabled());
        if (!piece) {
            MessageBox(pieceName.alert, _kind->alertTitle);
            return fail();
        }
        adopt(*_pieces.emplace_back(piece));
    }
    checkResLoaded();
    return true;
}

// --- Pictures that come late ---

static int stateOf(Sprite& part) {
    part.checkAsyncTextureLoaded();
    return part.getResState();
}

bool SlicedSprite::checkResLoaded() {
    if (_resState != RES_LOADING) return _resState == RES_READY;
    int state = _image ? stateOf(*_image) : _pieces.empty() ? RES_LOADING : RES_READY;
    for (auto piece = _pieces.begin(); piece != _pieces.end() && state == RES_READY; ++piece) state = stateOf(**piece);
    if (state == RES_LOADING) return false;
    if (state == RES_FAILED) return fail();
    finishSetUp();
    return true;
}

void SlicedSprite::finishSetUp() {
    if (_image) {
        _frame = _image->getSpriteFrame();
        _naturalSize = _frame->getOriginalSize();
        _opacityModifyRGB = _image->isOpacityModifyRGB();
    } else {
        for (size_t i = 0; i < _pieces.size(); ++i) {
            const PieceName& name = _kind->pieces[i];
            _pieces[i]->prepare(_tiled && _kind->slicesX && name.column == 1,
                                _tiled && _kind->slicesY && name.row == 1);
            _grid.put(name.column, name.row, _pieces[i]);
        }
        _naturalSize = _grid.getNaturalSize();
        _capInsets = _grid.getCentre();
    }
    if (_contentSize.equals(Size::ZERO)) setContentSize(_naturalSize);
    _layoutDirty = true;
    _resState = RES_READY;
    if (isAsyncEnabled()) executeRefAsyncCallback();
}

}  // namespace engine::extension
