#pragma once

#include <cstdint>
#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {
class CallFunc;
class EventListener;
class Texture2D;
}  // namespace engine

namespace engine::extension {

/// Reads the drawn frame back into a texture, and into a file if one is named.
class ScreenShot : public Ref {
public:
    struct Options {
        /// Anything outside 0 to 1 stands for 1.
        float scale = 1;
        /// A full path, or one from the resource folder.
        std::string outputPath = {};
        uint8_t saveQuality = 90;
    };

    ScreenShot();
    ~ScreenShot() override;

    /// What the frame buffer holds now; null when the scale leaves no pixel.
    static RefPtr<Texture2D> getTexture(const Options& options);
    /// Draws the running scene through that camera alone; null when it has no such camera that is visible.
    static RefPtr<Texture2D> getCameraTexture(unsigned short cameraFlag, float scale);
    /// Calls with the texture of the next frame that is drawn, if this object lives until then. Takes the place of a
    /// request that still waits.
    void getTextureWithCallFunc(CallFunc* callback, Options options);

private:
    void stopWaiting();
    void onFrameDrawn();

    RefPtr<EventListener> _listener;
    RefPtr<CallFunc> _callback;
    Options _options;
};

}  // namespace engine::extension
