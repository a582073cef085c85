#pragma once

#include <memory>
#include <string>
#include <tuple>

#include "actions/ActionInstant.h"
#include "animation/nodes/PartPicture.h"

// The instant actions of a part's lines. One that needs a node of a certain class does nothing on another.

namespace engine::extension {

/// Calls a function with its target and the values it was made with.
template <auto Apply>
class KeyFrameAction;

template <typename... Parameters, void (*Apply)(Node&, Parameters...)>
class KeyFrameAction<Apply> : public ActionInstant {
public:
    using Values = std::tuple<std::remove_cvref_t<Parameters>...>;

    static KeyFrameAction* create(Parameters... values) { return makeAction<KeyFrameAction>(Values(values...)); }
    explicit KeyFrameAction(Values values) : _values(std::move(values)) {}

    KeyFrameAction* clone() const override { return makeAction<KeyFrameAction>(_values); }
    KeyFrameAction* reverse() const override { return clone(); }
    void update(float) override {
        if (_target) std::apply([this](const auto&... values) { Apply(*_target, values...); }, _values);
    }

protected:
    Values _values;
};

namespace keyFrames {

void reset(Node& node, bool visible, const Vec2& position, const Vec2& scale, float rotation);
void setScale(Node& node, float x, float y);
void setRotation(Node& node, float angle);
void setOpacity(Node& node, uint8_t opacity);
void setColor(Node& node, const Color3B& color);
void setLocalZOrder(Node& node, int z);
/// Copies of an action share the picture.
void showPicture(Node& node, const std::shared_ptr<const PartPicture>& picture);

void resumeOrPause(Node& node, bool play);
/// 0 stops emitting, 3 takes the live particles away too, 1 goes on; any other mode begins anew.
void switchParticles(Node& node, int mode);
/// On track 0.
void playSkeleton(Node& node, const std::string& animation, bool loop);
void playAdvance(Node& node, const std::string& animation, int loops, uint8_t blendMode);
/// 1 plays a nested set, 0 pauses it.
void playSet(Node& node, int mode);

void reportKeyFrame(Node& node, const std::string& name);
void reportActionEnd(Node& node);
void reportAnimEnd(Node& node);

}  // namespace keyFrames

using ActionReset = KeyFrameAction<keyFrames::reset>;
using Scale = KeyFrameAction<keyFrames::setScale>;
using Rotate = KeyFrameAction<keyFrames::setRotation>;
using Opacity = KeyFrameAction<keyFrames::setOpacity>;
using AnimColor = KeyFrameAction<keyFrames::setColor>;
using PlaceZ = KeyFrameAction<keyFrames::setLocalZOrder>;
using Picture = KeyFrameAction<keyFrames::showPicture>;
using ParticleSwitch = KeyFrameAction<keyFrames::switchParticles>;
using PlaySpine = KeyFrameAction<keyFrames::playSkeleton>;
using PlayAdvance = KeyFrameAction<keyFrames::playAdvance>;
using PlayAnimSet = KeyFrameAction<keyFrames::playSet>;
using KeyFrame = KeyFrameAction<keyFrames::reportKeyFrame>;
using ActionEnd = KeyFrameAction<keyFrames::reportActionEnd>;
using AnimEnd = KeyFrameAction<keyFrames::reportAnimEnd>;

/// The only one whose reverse is not itself.
class PlaySwitch : public KeyFrameAction<keyFrames::resumeOrPause> {
public:
    static PlaySwitch* create(bool play) { return makeAction<PlaySwitch>(Values(play)); }
    using KeyFrameAction::KeyFrameAction;

    PlaySwitch* clone() const override { return create(std::get<0>(_values)); }
    PlaySwitch* reverse() const override { return create(!std::get<0>(_values)); }
};

}  // namespace engine::extension
