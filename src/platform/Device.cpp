#include "platform/Device.h"

#include <GLFW/glfw3.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <cstring>

#include "base/unicode.h"
#include "platform/FontDefinition.h"
#include "platform/pango/TextLayout.h"

namespace engine {

int Device::getDPI() {
    GLFWmonitor* monitor = glfwGetPrimaryMonitor();
    int millimetres = 0;
    if (monitor) glfwGetMonitorPhysicalSize(monitor, &millimetres, nullptr);
    // A screen that doesn't tell its size counts as an ordinary one.
    if (millimetres <= 0) return 96;
    return static_cast<int>(glfwGetVideoMode(monitor)->width / static_cast<float>(millimetres) * 25.4f);
}

static constexpr int standardFontSize = 12;
/// In pixels: no texture could take more.
static constexpr float largestSide = 16384;

static bool isDrawable(const char* text) {
    return text && utf8StringLength(text) > 0;
}

Size Device::getTextSize(const char* text, const std::string& fontFile, int size) {
    return isDrawable(text)
               ? TextLayout(text, fontFile, static_cast<float>(size > 0 ? size : standardFontSize)).getSize()
               : Size();
}

/// Makes the font smaller, a point at a time, until the text fits the box or stands at 1 point. Returns the font size.
static int shrink(TextLayout& layout, int fontSize, const Size& box) {
    const auto fits = [&] {
        const Size size = layout.getSize();
        return (box.width <= 0 || size.width <= box.width) && (box.height <= 0 || size.height <= box.height);
    };
    while (fontSize > 1 && !fits()) layout.setFontSize(static_cast<float>(--fontSize));
    return fontSize;
}

/// Turns Cairo's pixels, 32 bits with alpha highest, into bytes in the order R, G, B, A.
static void orderBytes(unsigned char* pixels, size_t count) {
    for (unsigned char* pixel = pixels; count > 0; --count, pixel += 4) {
        uint32_t value;
        std::memcpy(&value, pixel, 4);
        pixel[0] = static_cast<unsigned char>(value >> 16);
        pixel[1] = static_cast<unsigned char>(value >> 8);
        pixel[2] = static_cast<unsigned char>(value);
        pixel[3] = static_cast<unsigned char>(value >> 24);
    }
}

Data Device::getTextureDataForText(const char* text, const FontDefinition& definition, TextAlign alignment, int& width,
                                   int& height, bool& hasPremultipliedAlpha) {
    if (!isDrawable(text)) return {};
    enum Place { START = 1, END = 2, CENTER = 3 };
    const int horizontal = static_cast<int>(alignment) & 0xF;
    const int vertical = static_cast<int>(alignment) >> 4 & 0xF;
    const bool clamp = definition.overflow == 1;
    const bool shrinks = definition.overflow == 2;
    const Size box(std::trunc(definition.dimensions.width), std::trunc(definition.dimensions.height));
    // This font has empty space above its letters.
    const float raise = definition.fontName.find("FZLanTingYuan-DB-GBK") != std::string::npos ? 3 : 0;

    const int wantedFontSize = definition.fontSize > 0 ? definition.fontSize : standardFontSize;
    TextLayout layout(text, definition.fontName, static_cast<float>(wantedFontSize));
    if (definition.underline) layout.underline();
    const bool wraps = definition.wrap || !(clamp || shrinks);
    layout.setWidth(wraps ? box.width : 0);
    const int fontSize = shrinks ? shrink(layout, wantedFontSize, box) : wantedFontSize;
    if (!clamp && !shrinks && box.height > 0) layout.limitHeight(box.height);

    Size size = layout.getSize();
    size.height -= raise;
    if (size.width <= 0 || size.height <= 0) return {};
    const Size image(box.width > 0 ? box.width : size.width, box.height > 0 ? box.height : size.height);
    if (image.width > largestSide || image.height > largestSide) return {};
    const int imageWidth = static_cast<int>(image.width);
    const int imageHeight = static_cast<int>(image.height);

    // Each line is aligned within the text's own width, then the text within the box.
    layout.setWidth(size.width);
    layout.setAlignment(horizontal == END      ? PANGO_ALIGN_RIGHT
                        : horizontal == CENTER ? PANGO_ALIGN_CENTER
                                               : PANGO_ALIGN_LEFT);
    const auto place = [](int where, float room) { return where == END ? room : where == CENTER ? room / 2 : 0; };
    const Vec2 position(place(horizontal, imageWidth - size.width), place(vertical, imageHeight - size.height) - raise);

    const size_t pixelCount = static_cast<size_t>(imageWidth) * imageHeight;
    auto* pixels = static_cast<unsigned char*>(std::calloc(pixelCount, 4));
    if (!pixels) return {};
    Data result;
    result.fastSet(pixels, static_cast<int64_t>(pixelCount * 4));
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(pixels, CAIRO_FORMAT_ARGB32, imageWidth, imageHeight, imageWidth * 4);
    cairo_t* target = cairo_create(surface);
    if (definition.strokeEnabled) {
        const Color3B& color = definition.strokeColor;
        layout.stroke(target, position, {color.r, color.g, color.b, definition.strokeAlpha},
                      definition.strokeSize * fontSize / wantedFontSize);
    }
    const Color3B& color = definition.fillColor;
    layout.fill(target, position, {color.r, color.g, color.b, definition.fillAlpha});
    const bool drawn = cairo_status(target) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(target);
    cairo_surface_destroy(surface);
    if (!drawn) return {};

    orderBytes(pixels, pixelCount);
    width = imageWidth;
    height = imageHeight;
    hasPremultipliedAlpha = true;
    return result;
}

}  // namespace engine
