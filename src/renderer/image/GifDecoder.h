#pragma once

#include <array>
#include <string>
#include <string_view>

#include "base/ByteReader.h"
#include "base/Data.h"
#include "base/Vector.h"
#include "renderer/image/GifFrame.h"

namespace engine {

/// Turns an animated GIF into whole pictures, each as it looks on the screen after all before it.
class GifDecoder {
public:
    /// False when the file is damaged; the frames before the damage are there all the same.
    bool loadFile(const std::string& path);
    bool loadData(std::string_view file);

    int getFrameCount() const { return static_cast<int>(_frames.size()); }
    GifFrame* getFrame(int index) const { return _frames.at(index); }
    /// How often the animation repeats; 0 when the file doesn't say.
    int getLoopCount() const { return _loopCount; }

private:
    /// Pixels as the pictures hold them: R, G, B, A. Zero is transparent.
    using Palette = std::array<uint32_t, 256>;

    struct Rectangle {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };

    /// What becomes of a frame when the next one is drawn.
    enum Disposal { Clear, Keep, FillWithBackground, Restore };

    /// What stands in front of an image and concerns only it.
    struct Control {
        int disposal = Clear;
        int delay = 0;
        bool hasTransparency = false;
    };

    bool readContents(ByteReader& reader);
    void readExtension(ByteReader& reader);
    void readControl(ByteReader& reader);
    void readApplication(ByteReader& reader);
    bool readImage(ByteReader& reader);
    Data makeCanvas();
    void fillLastArea(Data& canvas) const;
    void draw(ByteReader& reader, const Rectangle& area, bool interlaced, const Palette& palette, Data& canvas) const;

    /// In all frames together.
    int64_t _mostPixels = 0;
    int _screenWidth = 0;
    int _screenHeight = 0;
    bool _hasGlobalPalette = false;
    Palette _globalPalette{};
    int _backgroundIndex = 0;
    uint32_t _backgroundColor = 0;
    int _transparentIndex = 0;
    int _loopCount = 0;
    Control _control;

    // How the newest frame came about, for the one that follows it.
    int _lastDisposal = Clear;
    Rectangle _lastArea;
    uint32_t _lastBackgroundColor = 0;
    /// What it was drawn on, if that is to come back.
    Data _canvasBefore;

    Vector<GifFrame*> _frames;
};

}  // namespace engine
