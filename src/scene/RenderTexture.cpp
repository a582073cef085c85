#include "scene/RenderTexture.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/Scheduler.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/Image.h"
#include "renderer/RenderTarget.h"
#include "renderer/Texture2D.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "scene/Director.h"
#include "scene/Sprite.h"

namespace engine {

/// From the outermost to the innermost.
static std::vector<RefPtr<RenderTexture>> openCaptures;

RenderTexture::RenderTexture() : _group(*this) {
    _cascadeColorEnabled = _cascadeOpacityEnabled = true;
}

RenderTexture::~RenderTexture() = default;

RenderTexture* RenderTexture::create(int width, int height, PixelFormat format, unsigned depthStencilFormat) {
    auto* node = new RenderTexture;
    node->autorelease();
    return node->initWithWidthAndHeight(width, height, format, depthStencilFormat) ? node : nullptr;
}

static bool canDrawInto(experimental::FrameBuffer& frameBuffer) {
    frameBuffer.applyFBO();
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    frameBuffer.restoreFBO();
    return complete;
}

bool RenderTexture::initWithWidthAndHeight(int width, int height, PixelFormat format, unsigned depthStencilFormat) {
    using namespace experimental;
    if (width <= 0 || height <= 0) return false;
    const float scale = _director->getContentScaleFactor();
    const auto pixelsWide = static_cast<unsigned>(static_cast<float>(width) * scale);
    const auto pixelsHigh = static_cast<unsigned>(static_cast<float>(height) * scale);
    _fullRect = Rect(0, 0, static_cast<float>(width), static_cast<float>(height));
    _fullViewport = Rect(0, 0, static_cast<float>(pixelsWide), static_cast<float>(pixelsHigh));

    RenderTarget* target = RenderTarget::create(pixelsWide, pixelsHigh, format);
    if (!target) return false;
    _frameBuffer = FrameBuffer::create(0, pixelsWide, pixelsHigh);
    _frameBuffer->attachRenderTarget(target);
    if (!canDrawInto(*_frameBuffer)) {
        logError("ERROR:Could not attach texture to framebuffer:texture2d %u, %u", pixelsWide, pixelsHigh);
        return false;
    }
    if (depthStencilFormat) {
        auto* buffer = RenderTargetDepthStencil::create(pixelsWide, pixelsHigh);
        if (!buffer) {
            logError("ERROR:Could not gen depth or stencil buffer for RenderTexture: %u, %u", pixelsWide, pixelsHigh);
            return false;
        }
        _frameBuffer->attachDepthStencilTarget(buffer);
    }

    Texture2D* texture = target->getTexture();
    texture->setPremultipliedAlpha(true);
    _sprite = Sprite::createWithTexture(texture);
    texture->setTextureType(Texture2D::TextureType::RENDER_TEXTURE);
    _sprite->setFlippedY(true);
    addChild(_sprite);
    _designRect = _fullViewport;
    return true;
}

// --- Captures ---

struct RenderTexture::Capture {
    Mat4 projection, modelView;
    Rect viewport;
    Renderer::ScissorMapping scissor;
};

bool RenderTexture::isCapturing() const {
    return std::find(openCaptures.begin(), openCaptures.end(), this) != openCaptures.end();
}

/// First is before every other group and step of a queue.
float RenderTexture::captureOrder() const {
    return _renderFirst ? -10000 : _globalZOrder;
}

void RenderTexture::begin() {
    if (isCapturing()) return logError("ERROR:A render texture began a capture before the end of its last one");
    Capture capture;
    const Vec2& origin = _designRect.origin;
    const Size& size = _designRect.size;
    if (_keepMatrix) {
        const float scaleX = _fullViewport.size.width / _fullRect.size.width;
        const float scaleY = _fullViewport.size.height / _fullRect.size.height;
        capture.projection = _director->getMatrix(Director::MATRIX_STACK_PROJECTION);
        capture.modelView = _director->getMatrix(Director::MATRIX_STACK_MODELVIEW);
        capture.viewport =
            Rect({(_fullRect.origin.x - _viewportOrigin.x) * scaleX, (_fullRect.origin.y - _viewportOrigin.y) * scaleY},
                 _fullViewport.size);
    } else {
        Mat4::createOrthographicOffCenter(origin.x, origin.x + size.width, origin.y, origin.y + size.height, -1024,
                                          1024, &capture.projection);
        capture.viewport =
            Rect(0, 0, static_cast<float>(_frameBuffer->getWidth()), static_cast<float>(_frameBuffer->getHeight()));
    }
    capture.scissor = {.active = true,
                       .scaleX = static_cast<float>(_frameBuffer->getWidth()) / size.width,
                       .scaleY = static_cast<float>(_frameBuffer->getHeight()) / size.height,
                       .originX = origin.x,
                       .originY = origin.y};

    _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
    _director->loadMatrix(Director::MATRIX_STACK_PROJECTION, capture.projection);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, capture.modelView);
    openCaptures.emplace_back(this);
    Renderer* renderer = _director->getRenderer();
    renderer->setTransientMode(true);
    _group.begin(*renderer, captureOrder(), capture.modelView, 0, [this, capture] { beginDrawing(capture); });
}

void RenderTexture::end() {
    if (!isCapturing()) return logError("ERROR:A render texture ended a capture that it hadn't begun");
    while (openCaptures.back() != this) openCaptures.back()->end();
    Renderer* renderer = _director->getRenderer();
    _group.end(*renderer, [this] { endDrawing(); });
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    const RefPtr<RenderTexture> self = this;
    openCaptures.pop_back();
    renderer->setTransientMode(!openCaptures.empty());
    if (openCaptures.empty() && _director->isNotRender()) renderer->render(false);
}

void RenderTexture::endOpenCaptures() {
    if (openCaptures.empty()) return;
    logError("ERROR:A capture into a render texture was left open");
    openCaptures.front()->end();
}

void RenderTexture::render() {
    // An open capture is drawn as far as it has come, and goes on afterwards.
    const std::vector<RefPtr<RenderTexture>> open = openCaptures;
    if (!open.empty()) open.front()->end();
    _director->getRenderer()->render(false);
    for (const auto& capture : open) capture->begin();
}

void RenderTexture::addClear(unsigned buffers, const ClearValues& values) {
    NodeGroup::addStep(*_director->getRenderer(), *this, NodeGroup::firstOrder, [=] { clearBuffers(buffers, values); });
}

void RenderTexture::beginWithClear(const Color4F& color) {
    begin();
    addClear(GL_COLOR_BUFFER_BIT, {.color = color});
}

void RenderTexture::beginWithClear(const Color4F& color, float depth) {
    begin();
    addClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, {.color = color, .depth = depth});
}

void RenderTexture::beginWithClear(const Color4F& color, float depth, int stencil) {
    begin();
    addClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT,
             {.color = color, .depth = depth, .stencil = stencil});
}

void RenderTexture::clear(const Color4F& color) {
    beginWithClear(color);
    end();
}

void RenderTexture::clearDepth(float depth) {
    begin();
    addClear(GL_DEPTH_BUFFER_BIT, {.depth = depth});
    end();
}

void RenderTexture::clearStencil(int stencil) {
    begin();
    addClear(GL_STENCIL_BUFFER_BIT, {.stencil = stencil});
    end();
}

void RenderTexture::setDesignSize(float x, float y, float width, float height) {
    if (width > 0 && height > 0) _designRect = Rect(x, y, width, height);
}

void RenderTexture::setVirtualViewport(const Vec2& origin, const Rect& fullRect, const Rect& fullViewport) {
    _viewportOrigin = origin;
    _fullRect = fullRect;
    _fullViewport = fullViewport;
}

// --- While a capture is drawn ---

void RenderTexture::beginDrawing(const Capture& capture) {
    _savedScissor = std::exchange(Renderer::getCurrent()->renderTextureScissor, capture.scissor);
    _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
    _director->loadMatrix(Director::MATRIX_STACK_PROJECTION, capture.projection);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, capture.modelView);
    glGetIntegerv(GL_VIEWPORT, _savedViewport);
    _frameBuffer->applyFBO();
    const Rect& viewport = capture.viewport;
    glViewport(static_cast<int>(viewport.origin.x), static_cast<int>(viewport.origin.y),
               static_cast<int>(viewport.size.width), static_cast<int>(viewport.size.height));
    checkGLError();
}

void RenderTexture::endDrawing() {
    _frameBuffer->restoreFBO();
    glViewport(_savedViewport[0], _savedViewport[1], _savedViewport[2], _savedViewport[3]);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    Renderer::getCurrent()->renderTextureScissor = _savedScissor;
    checkGLError();
}

// --- Reading back ---

Image* RenderTexture::newImage(bool flip, bool premultiplied) {
    const auto width = static_cast<int>(_frameBuffer->getWidth()), height = static_cast<int>(_frameBuffer->getHeight());
    const int64_t rowLength = int64_t{width} * 4;
    Data pixels = Data::allocate(rowLength * height);
    if (pixels.isNull()) return nullptr;
    _frameBuffer->applyFBO();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.getBytes());
    _frameBuffer->restoreFBO();
    checkGLError();
    for (int64_t low = 0, high = height - 1; flip && low < high; ++low, --high) {
        unsigned char* row = pixels.getBytes() + low * rowLength;
        std::swap_ranges(row, row + rowLength, pixels.getBytes() + high * rowLength);
    }
    auto* image = new Image;
    image->initWithRawData(std::move(pixels), width, height, premultiplied);
    return image;
}

bool RenderTexture::saveToFile(const std::string& name, bool keepAlpha, std::function<void()> done, uint8_t quality,
                               bool reversePremultipliedAlpha) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string extension = files->getFileExtension(name);
    const bool png = extension == ".png";
    if (!png && extension != ".jpg" && extension != ".jpeg" && extension != ".webp") {
        logError("ERROR:Can't save a render texture as \"%s\": only .png, .jpg and .webp can be written", name.c_str());
        return false;
    }
    const std::string path = files->isAbsolutePath(name) ? name : files->getWritablePath() + name;
    NodeGroup::addStep(*_director->getRenderer(), *this, captureOrder(), [=, this] {
        write(path, keepAlpha && png, png || reversePremultipliedAlpha, quality);
        if (done) Scheduler::getMain()->performFunctionInMainThread(done);
    });
    return true;
}

void RenderTexture::write(const std::string& path, bool keepAlpha, bool premultiplied, uint8_t quality) {
    Image* image = newImage(true, premultiplied);
    if (!image || !image->saveToFile(path, !keepAlpha, quality)) {
        logError("ERROR:Can't save a render texture as \"%s\"", path.c_str());
    }
    if (image) image->release();
}

// --- The sprite ---

void RenderTexture::setSprite(Sprite* sprite) {
    _sprite = sprite;
}

void RenderTexture::setGlobalZOrder(float z) {
    Node::setGlobalZOrder(z);
    if (_sprite) _sprite->setGlobalZOrder(z);
}

void RenderTexture::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    if (_sprite) _sprite->setCameraMask(mask, true);
}

void RenderTexture::setCameraDepthKey(uint32_t key, bool recursive) {
    Node::setCameraDepthKey(key, recursive);
    if (_sprite) _sprite->setCameraDepthKey(key, false);
}

void RenderTexture::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    // It is never drawn into itself.
    if (!_visible || !_sprite || isCapturing()) return;
    const uint32_t flags = processParentFlags(parentTransform, parentFlags);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    _sprite->visit(renderer, _modelViewTransform, flags);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine
