#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "math/Size.h"
#include "math/Vec2.h"

namespace engine::spine {

struct AtlasPage {
    std::string picture;  // Relative to the atlas.
    bool nearest = false;
};

/// Where one picture lies on its page. All in pixels.
struct AtlasRegion {
    size_t page = 0;
    Vec2 corner;           // The upper left one, y counting downwards.
    Size size;             // Upright and trimmed.
    Size originalSize;     // Untrimmed.
    Vec2 offset;           // What was trimmed off on the left and below.
    bool rotated = false;  // It lies turned a quarter counter-clockwise.

    /// Where a point of the upright, untrimmed picture lies on the page; y counts downwards in both.
    Vec2 toPage(const Vec2& point) const;
};

/// The list of a skeleton's pictures: pages, and the named regions on them.
class Atlas {
public:
    /// False for a region without a place or a size.
    bool read(std::string_view text);

    const std::vector<AtlasPage>& getPages() const { return _pages; }
    /// The first of that name, or null.
    const AtlasRegion* findRegion(std::string_view name) const;

private:
    std::vector<AtlasPage> _pages;
    std::map<std::string, AtlasRegion, std::less<>> _regions;
};

}  // namespace engine::spine
