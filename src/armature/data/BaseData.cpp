#include "armature/data/BaseData.h"

#include <numbers>

namespace engine::armature {

static constexpr double pi = std::numbers::pi;

static float shortWayRound(float angle) {
    constexpr auto fullTurn = static_cast<float>(2 * pi);
    if (angle > pi) angle -= fullTurn;
    if (angle < -pi) angle += fullTurn;
    return angle;
}

// A file may hold any number for a channel.
static int channelChange(int from, int to) {
    return static_cast<int>(static_cast<unsigned>(to) - static_cast<unsigned>(from));
}

void BaseData::copyFrom(const BaseData& other) {
    x = other.x;
    y = other.y;
    zOrder = other.zOrder;
    skewX = other.skewX;
    skewY = other.skewY;
    scaleX = other.scaleX;
    scaleY = other.scaleY;
    rotationTurns = other.rotationTurns;
    hasColor = other.hasColor;
    alpha = other.alpha;
    red = other.red;
    green = other.green;
    blue = other.blue;
}

void BaseData::setDifference(const BaseData& from, const BaseData& to, bool limitSkew) {
    x = to.x - from.x;
    y = to.y - from.y;
    skewX = to.skewX - from.skewX;
    skewY = to.skewY - from.skewY;
    scaleX = to.scaleX - from.scaleX;
    scaleY = to.scaleY - from.scaleY;

    hasColor = hasColor || from.hasColor || to.hasColor;
    alpha = hasColor ? channelChange(from.alpha, to.alpha) : 0;
    red = hasColor ? channelChange(from.red, to.red) : 0;
    green = hasColor ? channelChange(from.green, to.green) : 0;
    blue = hasColor ? channelChange(from.blue, to.blue) : 0;

    if (limitSkew) {
        skewX = shortWayRound(skewX);
        skewY = shortWayRound(skewY);
    }
    if (to.rotationTurns != 0) {
        const double turns = to.rotationTurns * pi * 2;
        skewX = static_cast<float>(skewX + turns);
        skewY = static_cast<float>(skewY - turns);
    }
}

void BaseData::setColor(const Color4B& color) {
    alpha = color.a;
    red = color.r;
    green = color.g;
    blue = color.b;
}

Color4B BaseData::getColor() const {
    return Color4B(static_cast<uint8_t>(red), static_cast<uint8_t>(green), static_cast<uint8_t>(blue),
                   static_cast<uint8_t>(alpha));
}

}  // namespace engine::armature
