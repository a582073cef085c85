#include "drawing/RenderTexture.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/Scheduler.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/image/Image.h"
#include "renderer/targets/RenderTarget.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"
#include "sprites/Sprite.h"

namespace engine {

/// From the outermost to the innermost.
static std::vector<RefPtr<RenderTexture>> openCaptures;

RenderTexture::RenderTexture() : _group(*this, NodeGroup::everyOrder) {
    _cascadeColorEnabled = _cascadeOpacityEnabled = true;
    once([] {
        // After a script's error, else the scene would be drawn into the texture.
        Director::addStepBeforeDrawing(endOpenCaptures);
        Director::addResetStep(ResetStep::CAPTURES, finishCaptures);
    });
}

RenderTexture::~RenderTexture() = default;

RenderTexture* RenderTexture::create(int width, int height, PixelFormat format, unsigned depthStencilFormat) {
    return autoreleased(new RenderTexture, &RenderTexture::initWithWidthAndHeight, width, height, format,
                        depthStencilFormat);
}

static bool canDrawInto(experimental::FrameBuffer& frameBuffer) {
    frameBuffer.applyFBO();
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    frameBuffer.restoreFBO();
    return complete;
}

static unsigned toPixels(int points, float scale) {
    return static_cast<unsigned>(std::clamp(static_cast<float>(points) * scale, 0.0f, 1e9f));
}

bool RenderTexture::initWithWidthAndHeight(int width, int height, PixelFormat format, unsigned depthStencilFormat) {
    using namespace experimental;
    const float scale = _director->getContentScaleFactor();
    const auto pixelsWide = toPixels(width, scale);
    const auto pixelsHigh = toPixels(height, scale);
    _fullRect = Rect(0, 0, static_cast<float>(width), static_cast<float>(height));
    _fullViewport = Rect(0, 0, static_cast<float>(pixelsWide), static_cast<float>(pixelsHigh));

    RenderTarget* target = pixelsWide && pixelsHigh ? RenderTarget::create(pixelsWide, pixelsHigh, format) : nullptr;
    if (!target) {
        logError("ERROR:Can't make a render texture of %d x %d in pixel format %d", width, height,
                 static_cast<int>(format));
        return false;
    }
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

/// Of what shows `area` in the pixels of `viewport`.
static Renderer::ScissorMapping scissorMapping(const Rect& area, const Rect& viewport) {
    const float scaleX = viewport.size.width / area.size.width, scaleY = viewport.size.height / area.size.height;
    return {.active = true,
            .scaleX = scaleX,
            .scaleY = scaleY,
            .originX = area.origin.x - viewport.origin.x / scaleX,
            .originY = area.origin.y - viewport.origin.y / scaleY};
}

RenderTexture::Capture RenderTexture::captureOfDesignRect() const {
    Capture capture;
    Mat4::createOrthographicOffCenter(_designRect.getMinX(), _designRect.getMaxX(), _designRect.getMinY(),
                                      _designRect.getMaxY(), -1024, 1024, &capture.projection);
    capture.viewport =
        Rect(0, 0, static_cast<float>(_frameBuffer->getWidth()), static_cast<float>(_frameBuffer->getHeight()));
    capture.scissor = scissorMapping(_designRect, capture.viewport);
    return capture;
}

RenderTexture::Capture RenderTexture::captureWithKeptMatrix() const {
    const Vec2 offset = _fullRect.origin - _viewportOrigin;
    const Size& pixels = _fullViewport.size;
    const Rect viewport(
        {offset.x * pixels.width / _fullRect.size.width, offset.y * pixels.height / _fullRect.size.height}, pixels);
    return {.projection = _director->getMatrix(Director::MATRIX_STACK_PROJECTION),
            .modelView = _director->getMatrix(Director::MATRIX_STACK_MODELVIEW),
            .viewport = viewport,
            .scissor = scissorMapping(Rect({0, 0}, _director->getWinSize()), viewport)};
}

void RenderTexture::begin() {
    requireMainThread();
    if (isCapturing()) return logError("ERROR:A render texture began a capture before the end of its last one");
    const Capture capture = _keepMatrix ? captureWithKeptMatrix() : captureOfDesignRect();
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
    requireMainThread();
    if (!isCapturing()) return logError("ERROR:A render texture ended a capture that it hadn't begun");
    while (openCaptures.back() != this) openCaptures.back()->end();
    Renderer* renderer = _director->getRenderer();
    _group.end(*renderer, [this] { endDrawing(); });
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    const RefPtr<RenderTexture> self = this;
    openCaptures.pop_back();
    renderer->setTransientMode(!openCaptures.empty());
    renderIfNoFrameWill();
}

void RenderTexture::renderIfNoFrameWill() {
    if (openCaptures.empty() && _director->isNotRender()) _director->getRenderer()->render(false);
}

void RenderTexture::endOpenCaptures() {
    if (openCaptures.empty()) return;
    logError("ERROR:A capture into a render texture was left open");
    openCaptures.front()->end();
}

void RenderTexture::finishCaptures() {
    endOpenCaptures();
    Renderer* renderer = Director::getInstance()->getRenderer();
    if (renderer->getRenderQueue(0).size() > 0) renderer->render(false);
}

/// Its open capture, with those inside, ends before the function and goes on after it.
void RenderTexture::outsideOfCapture(const std::function<void()>& function) {
    const std::vector<RefPtr<RenderTexture>> open(std::find(openCaptures.begin(), openCaptures.end(), this),
                                                  openCaptures.end());
    if (!open.empty()) end();
    function();
    for (const auto& capture : open) capture->begin();
}

void RenderTexture::render() {
    requireMainThread();
    RenderTexture* outermost = openCaptures.empty() ? this : openCaptures.front().get();
    outermost->outsideOfCapture([this] { _director->getRenderer()->render(false); });
}

// --- Clearing ---

void RenderTexture::beginAndClear(unsigned buffers, const ClearValues& values) {
    const bool wasCapturing = isCapturing();
    begin();
    if (wasCapturing) return;
    NodeGroup::addStep(*_director->getRenderer(), *this, -NodeGroup::everyOrder,
                       [=] { clearBuffers(buffers, values); });
}

void RenderTexture::beginWithClear(const Color4F& color) {
    beginAndClear(GL_COLOR_BUFFER_BIT, {.color = color});
}

void RenderTexture::beginWithClear(const Color4F& color, float depth) {
    beginAndClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, {.color = color, .depth = depth});
}

void RenderTexture::beginWithClear(const Color4F& color, float depth, int stencil) {
    beginAndClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT,
                  {.color = color, .depth = depth, .stencil = stencil});
}

void RenderTexture::clearAlone(unsigned buffers, const ClearValues& values) {
    outsideOfCapture([&] {
        beginAndClear(buffers, values);
        end();
    });
}

void RenderTexture::clear(const Color4F& color) {
    clearAlone(GL_COLOR_BUFFER_BIT, {.color = color});
}

void RenderTexture::clearDepth(float depth) {
    clearAlone(GL_DEPTH_BUFFER_BIT, {.depth = depth});
}

void RenderTexture::clearStencil(int stencil) {
    clearAlone(GL_STENCIL_BUFFER_BIT, {.stencil = stencil});
}

// --- What a capture shows ---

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
    _savedPremultiplied = GLStateCache::setTargetPremultiplied(true);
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
    GLStateCache::setTargetPremultiplied(_savedPremultiplied);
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

/// Scripts must not run while the renderer draws.
static void callAfterDrawing(const std::function<void()>& function) {
    Director* director = Director::getInstance();
    if (director->isNotRender()) return Scheduler::getMain()->performFunctionInMainThread(function);
    EventDispatcher* dispatcher = director->getEventDispatcher();
    const auto listener = std::make_shared<EventListener*>();
    *listener = dispatcher->addCustomEventListener("director_after_draw", [=](EventCustom*) {
        dispatcher->removeEventListener(*listener);
        function();
        // What it has captured may not live until the next frame.
        RenderTexture::finishCaptures();
    });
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
    outsideOfCapture([&] {
        NodeGroup::addStep(*_director->getRenderer(), *this, captureOrder(), [=, this] {
            write(path, keepAlpha && png, png || reversePremultipliedAlpha, quality);
            if (done) callAfterDrawing(done);
        });
        renderIfNoFrameWill();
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
