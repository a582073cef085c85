#pragma once

namespace engine {

/// Where a picture lies on its page of a font atlas, and where it belongs beside the pen.
struct LetterBox {
    // On the page, in points, from the top left corner.
    float U = 0;
    float V = 0;
    float width = 0;
    float height = 0;
    // From the pen and the top of the line, right and down to the box's top left corner, in pixels.
    float offsetX = 0;
    float offsetY = 0;
};

/// One letter on a page of a font atlas. A space has no picture: its box is empty.
struct LetterDefinition : LetterBox {
    /// How far the pen moves on, in pixels.
    int xAdvance = 0;
    /// Drawn below the letter, with a place of its own; empty without an outline.
    LetterBox outline;
};

}  // namespace engine
