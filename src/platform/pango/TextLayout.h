#pragma once

#include <cairo/cairo.h>
#include <pango/pango.h>

#include <string>

#include "math/Rect.h"
#include "math/Size.h"

namespace engine {

struct Color4B;

/// A text set in lines with the machine's fonts, to be measured and drawn. Positions are bytes in the text and points
/// from the layout's top-left corner. Stays on the thread that made it.
class TextLayout {
public:
    TextLayout(const std::string& text, const std::string& font, float size);
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;
    TextLayout& operator=(const TextLayout&) = delete;

    void setText(const std::string& text);
    void setFontSize(float size);
    /// Lines are wrapped and aligned in this width; 0 lets them run on.
    void setWidth(float width);
    void setAlignment(PangoAlignment alignment) { pango_layout_set_alignment(_layout, alignment); }
    /// Drops the lines at the end that don't fit, but never the first.
    void limitHeight(float height);
    /// One line no wider than this: what doesn't fit is left out at its beginning.
    void truncateHead(float width);
    void underline();
    /// Puts a colour behind the bytes from `begin` up to `end`.
    void mark(int begin, int end, const Color4B& color);

    /// Rounded up to whole points.
    Size getSize() const;
    /// Where a caret before that byte stands: without width.
    Rect getCaret(int index) const;
    /// The byte before which a click at that point puts the caret.
    int getIndex(Vec2 point) const;

    void fill(cairo_t* target, Vec2 position, const Color4B& color) const;
    void stroke(cairo_t* target, Vec2 position, const Color4B& color, float width) const;

private:
    PangoLayout* _layout;
};

}  // namespace engine
