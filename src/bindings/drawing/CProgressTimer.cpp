#include "drawing/ProgressTimer.h"
#include "script/ScriptType.h"
#include "sprites/Sprite.h"

namespace engine {

extern ScriptType cNode;

static bool initTimerWithFile(ProgressTimer& timer, const std::string& file) {
    Sprite* sprite = Sprite::create(file);
    return sprite && timer.initWithSprite(sprite);
}

static constexpr ScriptMethod timerMethods[] = {
    method<"ProgressTimer", "InitWithFile", initTimerWithFile>("InitWithFile(file)"),
    method<"ProgressTimer", "InitWithSprite",
           [](ProgressTimer& timer, Sprite& sprite) { return timer.initWithSprite(&sprite); }>(
        "InitWithSprite(sprite)"),
    method<"ProgressTimer", "getType", [](ProgressTimer& timer) { return timer.getType(); }>("GetType"),
    method<"ProgressTimer", "SetType", [](ProgressTimer& timer, ProgressTimer::Type type) { timer.setType(type); }>(
        "SetType(kind)"),
    method<"ProgressTimer", "getPercentage", [](ProgressTimer& timer) { return timer.getPercentage(); }>(
        "GetPercentage"),
    method<"ProgressTimer", "SetPercentage",
           [](ProgressTimer& timer, float percentage) { timer.setPercentage(percentage); }>(
        "SetPercentage(percentage)"),
    method<"ProgressTimer", "getSprite", [](ProgressTimer& timer) { return timer.getSprite(); }>("GetSprite"),
    method<"ProgressTimer", "SetSprite", [](ProgressTimer& timer, Sprite& sprite) { timer.setSprite(&sprite); }>(
        "SetSprite(sprite)"),
    method<"ProgressTimer", "isReverseDirection", [](ProgressTimer& timer) { return timer.isReverseDirection(); }>(
        "IsReverseDirection"),
    method<"ProgressTimer", "SetReverseProgress",
           [](ProgressTimer& timer, bool reverse) { timer.setReverseProgress(reverse); }>(
        "SetReverseProgress(reversed)"),
    method<"ProgressTimer", "getMidpoint", [](ProgressTimer& timer) { return timer.getMidpoint(); }>("GetMidpoint"),
    method<"ProgressTimer", "SetMidpoint", [](ProgressTimer& timer, Vec2 midpoint) { timer.setMidpoint(midpoint); }>(
        "SetMidpoint(x, y)")
        .about("The centre of a circle, or where a bar begins, in fractions of the sprite's size."),
    method<"ProgressTimer", "getBarChangeRate", [](ProgressTimer& timer) { return timer.getBarChangeRate(); }>(
        "GetBarChangeRate"),
    method<"ProgressTimer", "SetBarChangeRate", [](ProgressTimer& timer, Vec2 rate) { timer.setBarChangeRate(rate); }>(
        "SetBarChangeRate(x, y)")
        .about("How much of the width and of the height a bar gains on its way to 100."),
    method<"ProgressTimer", "SetAnchorPoint", [](ProgressTimer& timer, Vec2 point) { timer.setAnchorPoint(point); }>(
        "SetAnchorPoint(x, y)"),
};

extern ScriptType cProgressTimer;
ScriptType cProgressTimer{
    .name = "CProgressTimer",
    .wraps = &scriptTypeOf<ProgressTimer>,
    .methods = timerMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return ProgressTimer::create(nullptr); }>(),
};

}  // namespace engine
