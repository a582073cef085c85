#pragma once

#include <string>

#include "base/Data.h"
#include "math/Size.h"

namespace engine {

struct FontDefinition;

/// Where a text stands in its box: the vertical place in the high four bits (1 top, 2 bottom, 3 centre), the
/// horizontal one in the low four (1 left, 2 right, 3 centre).
enum class TextAlign : int {
    TOP_LEFT = 0x11,
    TOP_RIGHT = 0x12,
    TOP = 0x13,
    BOTTOM_LEFT = 0x21,
    BOTTOM_RIGHT = 0x22,
    BOTTOM = 0x23,
    LEFT = 0x31,
    RIGHT = 0x32,
    CENTER = 0x33,
};

/// What the player's device does for the game: text in the machine's fonts, the screen, and services that only a hand
/// device has and that do nothing here.
class Device {
public:
    /// Dots per inch of the main screen. For the main thread.
    static int getDPI();

    /// The size of a text on one line, or on as many as it has itself. For any thread, as is the next.
    static Size getTextSize(const char* text, const std::string& fontFile, int size);
    /// Draws a text into premultiplied RGBA pixels; empty, with the other results untouched, when there is nothing to
    /// draw.
    static Data getTextureDataForText(const char* text, const FontDefinition& definition, TextAlign alignment,
                                      int& width, int& height, bool& hasPremultipliedAlpha);

    static void setAccelerometerEnabled(bool) {}
    static void setAccelerometerInterval(float /*seconds*/) {}
    static void setGyroEnabled(bool) {}
    static void setGyroInterval(float /*seconds*/) {}
    static void vibrate(float /*seconds*/) {}
    static void setKeepScreenOn(bool) {}
};

}  // namespace engine
