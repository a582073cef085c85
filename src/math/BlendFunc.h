#pragma once

namespace engine {

/// How a drawn pixel mixes with the one below: the two OpenGL blend factors.
struct BlendFunc {
    unsigned src;
    unsigned dst;

    static const BlendFunc DISABLE, ALPHA_PREMULTIPLIED, ALPHA_NON_PREMULTIPLIED, ADDITIVE;
    /// Lays a picture over what is there. Are its colours multiplied by the alpha already?
    static constexpr BlendFunc ofPicture(bool premultiplied);

    constexpr bool operator==(const BlendFunc&) const = default;
};

// The numbers are those of GL_ZERO, GL_ONE, GL_SRC_ALPHA and GL_ONE_MINUS_SRC_ALPHA.
inline constexpr BlendFunc BlendFunc::DISABLE{1, 0};
inline constexpr BlendFunc BlendFunc::ALPHA_PREMULTIPLIED{1, 0x303};
inline constexpr BlendFunc BlendFunc::ALPHA_NON_PREMULTIPLIED{0x302, 0x303};
inline constexpr BlendFunc BlendFunc::ADDITIVE{0x302, 1};

constexpr BlendFunc BlendFunc::ofPicture(bool premultiplied) {
    return premultiplied ? ALPHA_PREMULTIPLIED : ALPHA_NON_PREMULTIPLIED;
}

}  // namespace engine
