#pragma once

#include <cstdint>

namespace engine {

struct Color4B;
struct Color4F;

// A float colour becomes bytes by value * 255, cut to an integer; values outside 0 to 1 wrap. Byte and float colours
// are compared in the type on the left, so the two orders can differ: (0.5, 0.5, 0.5, 1) == (127, 127, 127), not the
// reverse.

/// A colour of three bytes.
struct Color3B {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;

    static const Color3B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

    constexpr Color3B() = default;
    constexpr Color3B(uint8_t r, uint8_t g, uint8_t b) : r(r), g(g), b(b) {}
    explicit constexpr Color3B(const Color4B& color);
    explicit constexpr Color3B(const Color4F& color);

    constexpr bool operator==(const Color3B& right) const { return r == right.r && g == right.g && b == right.b; }
    constexpr bool operator==(const Color4B& right) const;
    constexpr bool operator==(const Color4F& right) const;
};

/// A colour of four bytes. By default it is transparent.
struct Color4B {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 0;

    static const Color4B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

    constexpr Color4B() = default;
    constexpr Color4B(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4B(const Color3B& color) : Color4B(color.r, color.g, color.b, 255) {}
    explicit constexpr Color4B(const Color4F& color);

    constexpr bool operator==(const Color4B& right) const {
        return r == right.r && g == right.g && b == right.b && a == right.a;
    }
    constexpr bool operator==(const Color3B& right) const { return *this == Color4B(right); }
    constexpr bool operator==(const Color4F& right) const;
};

/// A colour of four floats, from 0 to 1. By default it is transparent.
struct Color4F {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    static const Color4F WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;

    constexpr Color4F() = default;
    constexpr Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4F(const Color3B& color) : Color4F(Color4B(color)) {}
    explicit constexpr Color4F(const Color4B& color)
        : Color4F(color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f) {}

    constexpr bool operator==(const Color4F& right) const {
        return r == right.r && g == right.g && b == right.b && a == right.a;
    }
    constexpr bool operator==(const Color3B& right) const { return a == 1 && Color3B(*this) == right; }
    constexpr bool operator==(const Color4B& right) const { return *this == Color4F(right); }

    static constexpr uint8_t toByte(float channel) { return static_cast<uint8_t>(static_cast<int32_t>(channel * 255)); }
};

constexpr Color3B::Color3B(const Color4B& color) : Color3B(color.r, color.g, color.b) {}
constexpr Color3B::Color3B(const Color4F& color) : Color3B(Color4B(color)) {}
constexpr bool Color3B::operator==(const Color4B& right) const {
    return Color4B(*this) == right;
}
constexpr bool Color3B::operator==(const Color4F& right) const {
    return Color4F(*this) == right;
}
constexpr Color4B::Color4B(const Color4F& color)
    : Color4B(Color4F::toByte(color.r), Color4F::toByte(color.g), Color4F::toByte(color.b), Color4F::toByte(color.a)) {}
constexpr bool Color4B::operator==(const Color4F& right) const {
    return *this == Color4B(right);
}

inline constexpr Color3B Color3B::WHITE{255, 255, 255};
inline constexpr Color3B Color3B::YELLOW{255, 255, 0};
inline constexpr Color3B Color3B::GREEN{0, 255, 0};
inline constexpr Color3B Color3B::BLUE{0, 0, 255};
inline constexpr Color3B Color3B::RED{255, 0, 0};
inline constexpr Color3B Color3B::MAGENTA{255, 0, 255};
inline constexpr Color3B Color3B::BLACK{0, 0, 0};
inline constexpr Color3B Color3B::ORANGE{255, 127, 0};
inline constexpr Color3B Color3B::GRAY{166, 166, 166};

inline constexpr Color4B Color4B::WHITE{Color3B::WHITE};
inline constexpr Color4B Color4B::YELLOW{Color3B::YELLOW};
inline constexpr Color4B Color4B::GREEN{Color3B::GREEN};
inline constexpr Color4B Color4B::BLUE{Color3B::BLUE};
inline constexpr Color4B Color4B::RED{Color3B::RED};
inline constexpr Color4B Color4B::MAGENTA{Color3B::MAGENTA};
inline constexpr Color4B Color4B::BLACK{Color3B::BLACK};
inline constexpr Color4B Color4B::ORANGE{Color3B::ORANGE};
inline constexpr Color4B Color4B::GRAY{Color3B::GRAY};

inline constexpr Color4F Color4F::WHITE{1, 1, 1, 1};
inline constexpr Color4F Color4F::YELLOW{1, 1, 0, 1};
inline constexpr Color4F Color4F::GREEN{0, 1, 0, 1};
inline constexpr Color4F Color4F::BLUE{0, 0, 1, 1};
inline constexpr Color4F Color4F::RED{1, 0, 0, 1};
inline constexpr Color4F Color4F::MAGENTA{1, 0, 1, 1};
inline constexpr Color4F Color4F::BLACK{0, 0, 0, 1};
// Not the bytes divided by 255: the float colours have their own round values.
inline constexpr Color4F Color4F::ORANGE{1, 0.5f, 0, 1};
inline constexpr Color4F Color4F::GRAY{0.65f, 0.65f, 0.65f, 1};

}  // namespace engine
