#include "platform/pango/TextLayout.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>

#include "math/Color.h"
#include "platform/pango/FontLibrary.h"

namespace engine {

static float points(int units) {
    return static_cast<float>(units) / PANGO_SCALE;
}
static int units(float points) {
    return static_cast<int>(std::min(points, 1e6f) * PANGO_SCALE);
}

TextLayout::TextLayout(const std::string& text, const std::string& font, float size) {
    // Found before the context is made, so that the context knows it.
    const PangoFontDescription* description = FontLibrary::getInstance().find(font);
    PangoContext* context = FontLibrary::getInstance().createContext();
    _layout = pango_layout_new(context);
    g_object_unref(context);
    pango_layout_set_wrap(_layout, PANGO_WRAP_WORD_CHAR);
    setText(text);
    pango_layout_set_font_description(_layout, description);
    setFontSize(size);
}

TextLayout::~TextLayout() {
    g_object_unref(_layout);
}

void TextLayout::setText(const std::string& text) {
    pango_layout_set_text(_layout, text.data(), static_cast<int>(text.size()));
}

void TextLayout::setFontSize(float size) {
    PangoFontDescription* description = pango_font_description_copy(pango_layout_get_font_description(_layout));
    pango_font_description_set_absolute_size(description, std::clamp(size, 1.0f, 10000.0f) * PANGO_SCALE);
    pango_layout_set_font_description(_layout, description);
    pango_font_description_free(description);
}

void TextLayout::setWidth(float width) {
    pango_layout_set_width(_layout, width > 0 ? units(width) : -1);
}

void TextLayout::limitHeight(float height) {
    PangoLayoutIter* line = pango_layout_get_iter(_layout);
    int end = -1;
    while (end < 0 && pango_layout_iter_next_line(line)) {
        PangoRectangle area;
        pango_layout_iter_get_line_extents(line, nullptr, &area);
        if (points(area.y + area.height) > height) end = pango_layout_iter_get_line_readonly(line)->start_index;
    }
    pango_layout_iter_free(line);
    if (end < 0) return;
    std::string text(pango_layout_get_text(_layout), end);
    // A line break at the end would make one more, empty line.
    if (text.ends_with('\n')) text.pop_back();
    setText(text);
}

void TextLayout::truncateHead(float width) {
    pango_layout_set_ellipsize(_layout, PANGO_ELLIPSIZE_START);
    setWidth(width);
}

/// Takes over the attribute, which then is the only one.
static void setAttribute(PangoLayout* layout, PangoAttribute* attribute) {
    PangoAttrList* attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, attribute);
    pango_layout_set_attributes(layout, attributes);
    pango_attr_list_unref(attributes);
}

void TextLayout::underline() {
    setAttribute(_layout, pango_attr_underline_new(PANGO_UNDERLINE_SINGLE));
}

void TextLayout::mark(int begin, int end, const Color4B& color) {
    // Pango counts 16 bits for a colour, 255 becomes 65535.
    PangoAttribute* background = pango_attr_background_new(color.r * 257, color.g * 257, color.b * 257);
    background->start_index = begin;
    background->end_index = end;
    setAttribute(_layout, background);
}

Size TextLayout::getSize() const {
    PangoRectangle area;
    pango_layout_get_extents(_layout, nullptr, &area);
    return {std::ceil(points(area.width)), std::ceil(points(area.height))};
}

Rect TextLayout::getCaret(int index) const {
    PangoRectangle caret;
    pango_layout_get_cursor_pos(_layout, index, &caret, nullptr);
    return {points(caret.x), points(caret.y), 0, points(caret.height)};
}

int TextLayout::getIndex(Vec2 point) const {
    int index = 0;
    int trailing = 0;
    pango_layout_xy_to_index(_layout, units(point.x), units(point.y), &index, &trailing);
    const char* text = pango_layout_get_text(_layout);
    return static_cast<int>(g_utf8_offset_to_pointer(text + index, trailing) - text);
}

static void setColor(cairo_t* target, const Color4B& color) {
    cairo_set_source_rgba(target, color.r / 255.0, color.g / 255.0, color.b / 255.0, color.a / 255.0);
}

void TextLayout::fill(cairo_t* target, Vec2 position, const Color4B& color) const {
    setColor(target, color);
    cairo_move_to(target, position.x, position.y);
    pango_cairo_show_layout(target, _layout);
}

void TextLayout::stroke(cairo_t* target, Vec2 position, const Color4B& color, float width) const {
    setColor(target, color);
    cairo_set_line_width(target, width);
    cairo_set_line_join(target, CAIRO_LINE_JOIN_ROUND);
    cairo_move_to(target, position.x, position.y);
    pango_cairo_layout_path(target, _layout);
    cairo_stroke(target);
}

}  // namespace engine
