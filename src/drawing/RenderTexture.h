#pragma once

#include <functional>
#include <string>

#include "renderer/Renderer.h"
#include "renderer/clearBuffers.h"
#include "renderer/image/PixelFormat.h"
#include "renderer/targets/FrameBuffer.h"
#include "scene/Node.h"
#include "scene/NodeGroup.h"

namespace engine {

class Image;
class Sprite;

/// A picture that other nodes are drawn into, and that shows itself as a sprite.
///
/// What is visited between begin() and end() goes into the picture, once the renderer draws the frame. Captures come
/// before everything else in their queue, so a picture is ready for the sprites that show it.
class RenderTexture : public Node {
public:
    /// The size is in points. With any GL format for depth and stencil it gets a buffer for both.
    static RenderTexture* create(int width, int height, PixelFormat format = PixelFormat::RGBA8888,
                                 unsigned depthStencilFormat = 0);
    bool initWithWidthAndHeight(int width, int height, PixelFormat format, unsigned depthStencilFormat);

    // --- Captures. They may nest ---
    void begin();
    void beginWithClear(const Color4F& color);
    void beginWithClear(const Color4F& color, float depth);
    void beginWithClear(const Color4F& color, float depth, int stencil);
    void end();
    void clear(const Color4F& color);
    void clearDepth(float depth);
    void clearStencil(int stencil);
    /// Draws all that waits in the renderer now.
    void render();
    /// Ends the captures that a script has left open, with a log line.
    static void endOpenCaptures();
    /// The same, and draws and saves what waits in the renderer: for moments that no frame follows in time.
    static void finishCaptures();

    // --- What a capture shows ---
    /// The part of the visited nodes' space that fills the picture; at first as many points as it has pixels.
    void setDesignSize(float x, float y, float width, float height);
    const Rect& getDesignRect() const { return _designRect; }
    /// Captures then keep the projection that is in force, and show what setVirtualViewport says.
    void setKeepMatrix(bool keep) { _keepMatrix = keep; }
    /// `fullRect` is what the projection shows, and `origin` the point of it where the picture begins; `fullViewport`
    /// is the size of it all in pixels.
    void setVirtualViewport(const Vec2& origin, const Rect& fullRect, const Rect& fullViewport);
    /// Are captures drawn before all else, or in their place by global order?
    void setRenderFirst(bool first) { _renderFirst = first; }

    // --- The picture ---
    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return _sprite; }
    /// Reads it back, as it is at this moment. The caller owns the image. `flip` puts the top row first.
    Image* newImage(bool flip = true, bool premultiplied = true);
    /// Writes a ".png", ".jpg" or ".webp", as the name says, when the renderer has drawn the captures up to now. A
    /// relative name lies in the writable folder. `done` is called when that frame is drawn, also when writing failed.
    /// False for other names.
    bool saveToFile(const std::string& name, bool keepAlpha, std::function<void()> done = nullptr, uint8_t quality = 90,
                    bool reversePremultipliedAlpha = true);

    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    RenderTexture();
    ~RenderTexture() override;

private:
    struct Capture;

    bool isCapturing() const;
    float captureOrder() const;
    Capture captureOfDesignRect() const;
    Capture captureWithKeptMatrix() const;
    void outsideOfCapture(const std::function<void()>& function);
    void renderIfNoFrameWill();
    void beginAndClear(unsigned buffers, const ClearValues& values);
    void clearAlone(unsigned buffers, const ClearValues& values);
    void beginDrawing(const Capture& capture);
    void endDrawing();
    void write(const std::string& path, bool keepAlpha, bool premultiplied, uint8_t quality);

    RefPtr<experimental::FrameBuffer> _frameBuffer;
    RefPtr<Sprite> _sprite;
    Rect _designRect;
    Vec2 _viewportOrigin;
    Rect _fullRect;
    Rect _fullViewport;
    bool _keepMatrix = false;
    bool _renderFirst = true;
    // While a capture is drawn, what was in force before.
    int _savedViewport[4] = {};
    Renderer::ScissorMapping _savedScissor;
    bool _savedPremultiplied = false;
    NodeGroup _group;
};

}  // namespace engine
