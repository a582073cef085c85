#include "animation/reading/parseActionLine.h"

#include <algorithm>

#include "actions/CurveAction.h"
#include "actions/DelayTime.h"
#include "actions/FadeTo.h"
#include "actions/MoveBy.h"
#include "actions/RotateBy.h"
#include "actions/ScaleTo.h"
#include "actions/Spawn.h"
#include "actions/TintTo.h"
#include "animation/actions/RepeatForeverEx.h"
#include "animation/actions/hslActions.h"
#include "animation/actions/keyFrameActions.h"

namespace engine::extension {

namespace {

/// What follows a keyword, and the part that it is meant for.
struct Line : Words {
    const PartDescription& part;

    /// Timed actions have it first. So bounded that no sum of them loses its meaning.
    float duration() const { return std::clamp(real(0), 0.0f, 1e6f); }
    bool isOn() const { return !text().starts_with('0'); }
    std::string name() const { return std::string(word(0)); }
    Color3B color(size_t index) const { return {byte(index), byte(index + 1), byte(index + 2)}; }
    BezierConfig bezier() const { return {pair(1), pair(3), pair(5)}; }

    template <typename Action>
    Action* onceThereIsATexture(Action* action) const {
        action->setNeedTexture(part.has(LOAD_ASYNC));
        return action;
    }
};

using Made = FiniteTimeAction*;

Made makeSetHSL(const Line& line) {
    const PartKind kind = line.part.kind;
    const bool isAllowed =
        kind == PartKind::ADVANCE_SPRITE || kind == PartKind::SHADER_SPRITE || line.part.has(LOAD_SHADER_SPRITES);
    if (!isAllowed) return nullptr;
    return line.onceThereIsATexture(
        ActionHSL::create(line.integer(0) != 0, line.integer(1), line.integer(2), line.integer(3)));
}

template <typename Action>
Made makeTimedHSL(const Line& line) {
    return line.onceThereIsATexture(Action::create(line.integer(1), line.integer(2), line.integer(3), line.duration()));
}

template <typename Action>
Made makeMove(const Line& line) {
    return Action::create(line.duration(), line.pair(1));
}
template <typename Action>
Made makeScaling(const Line& line) {
    return Action::create(line.duration(), line.real(1), line.real(2));
}
template <typename Action>
Made makeTurn(const Line& line) {
    return Action::create(line.duration(), line.real(1));
}
template <typename Action>
Made makeBezier(const Line& line) {
    return Action::create(line.duration(), line.bezier());
}

struct Keyword {
    std::string_view text;  // A line must begin with it.
    Made (*make)(const Line& line);
};

// clang-format off
constexpr Keyword keywords[] = {
    {"ActionReset ", [](const Line& line) -> Made {
        return ActionReset::create(line.integer(0) != 0, line.pair(1), line.pair(3), line.real(5));
    }},
    {"Visible ", [](const Line& line) { return line.isOn() ? Made(Show::create()) : Hide::create(); }},
    {"Place ", [](const Line& line) -> Made { return Place::create(line.pair()); }},
    {"Scale ", [](const Line& line) -> Made { return Scale::create(line.real(0), line.real(1)); }},
    {"Rotate ", [](const Line& line) -> Made { return Rotate::create(line.real()); }},
    {"Opacity ", [](const Line& line) -> Made { return Opacity::create(line.byte()); }},
    {"SetColor ", [](const Line& line) -> Made { return AnimColor::create(line.color(0)); }},
    {"PlaceZ ", [](const Line& line) -> Made { return PlaceZ::create(line.integer()); }},
    {"Picture ", [](const Line& line) -> Made {
        return Picture::create(std::make_shared<PartPicture>(std::string(line.text()), line.part));
    }},
    {"SetHSL ", makeSetHSL},

    {"PlaySwitch ", [](const Line& line) -> Made { return PlaySwitch::create(line.isOn()); }},
    {"ParticleSwitch ", [](const Line& line) -> Made {
        return animationLimits.noParticle ? nullptr : ParticleSwitch::create(line.integer());
    }},
    {"SpineAnim ", [](const Line& line) -> Made { return PlaySpine::create(line.name(), line.integer(1) != 0); }},
    {"AdvanceAnim ", [](const Line& line) -> Made {
        return PlayAdvance::create(line.name(), line.integer(1), line.part.allowedBlendMode());
    }},
    {"AnimSet ", [](const Line& line) -> Made { return PlayAnimSet::create(line.integer()); }},

    {"ActionEnd", [](const Line&) -> Made { return ActionEnd::create(); }},
    {"AnimEnd", [](const Line&) -> Made { return AnimEnd::create(); }},
    {"KeyFrame ", [](const Line& line) -> Made { return KeyFrame::create(std::string(line.text())); }},

    {"DelayTime ", [](const Line& line) -> Made { return DelayTime::create(line.duration()); }},
    {"MoveTo ", makeMove<MoveTo>},
    {"MoveBy ", makeMove<MoveBy>},
    {"BezierTo ", makeBezier<BezierTo>},
    {"BezierBy ", makeBezier<BezierBy>},
    {"ScaleTo ", makeScaling<ScaleTo>},
    {"ScaleBy ", makeScaling<ScaleBy>},
    {"RotateTo ", makeTurn<RotateTo>},
    {"RotateBy ", makeTurn<RotateBy>},
    {"FadeTo ", [](const Line& line) -> Made { return FadeTo::create(line.duration(), line.byte(1)); }},
    {"TintTo ", [](const Line& line) -> Made { return TintTo::create(line.duration(), line.color(1)); }},
    {"TintBy ", [](const Line& line) -> Made {
        return TintBy::create(line.duration(), line.byte(1), line.byte(2), line.byte(3));
    }},
    {"HSLTo ", makeTimedHSL<HSLTo>},
    {"HSLBy ", makeTimedHSL<HSLBy>},
};
// clang-format on

class ActionReader {
public:
    ActionReader(AnimText& text, const PartDescription& part) : _text(text), _part(part) {}

    Made read(int depth) {
        const size_t indent = _text.indent();
        const std::string_view line = _text.readLine();
        if (depth > maxDepth) return nullptr;
        if (line.starts_with("Sequence")) return Sequence::create(readAllBelow(indent, depth));
        if (line.starts_with("Spawn")) return Spawn::create(readAllBelow(indent, depth));
        if (line.starts_with("Repeat ")) return readRepeat(Words(line).integer(1), indent, depth);
        if (line.starts_with("RepeatForever")) return RepeatForeverEx::create(readOneBelow(indent, depth));
        ++_runs;
        return makeSingle(line);
    }

private:
    static constexpr int maxDepth = 64;
    /// A repeat that would run more lines than this in a second would stop the game.
    static constexpr double maxRunsASecond = 100000;

    Made makeSingle(std::string_view line) const {
        for (const Keyword& keyword : keywords) {
            if (line.starts_with(keyword.text)) return keyword.make({Words(line.substr(keyword.text.size())), _part});
        }
        if (!line.empty()) _text.report("there is no such action: " + std::string(line));
        return nullptr;
    }

    Made readOneBelow(size_t indent, int depth) { return _text.indent() > indent ? read(depth + 1) : nullptr; }

    std::vector<Made> readAllBelow(size_t indent, int depth) {
        std::vector<Made> actions;
        while (_text.indent() > indent) {
            if (const Made action = read(depth + 1)) actions.push_back(action);
        }
        return actions;
    }

    Made readRepeat(unsigned times, size_t indent, int depth) {
        const double runsBefore = std::exchange(_runs, 0);
        const Made repeat = Repeat::create(readOneBelow(indent, depth), times);
        const double runs = std::exchange(_runs, runsBefore) * times;
        if (!repeat) return nullptr;
        if (runs > maxRunsASecond * std::max(repeat->getDuration(), 1.0f) || repeat->getDuration() > 1e20f) {
            _text.report("a repeat that ends here has too many runs");
            return nullptr;
        }
        _runs += runs;
        return repeat;
    }

    AnimText& _text;
    const PartDescription& _part;
    double _runs = 0;  // How many single lines a run of what has been read comes to.
};

}  // namespace

FiniteTimeAction* parseActionLine(AnimText& text, const PartDescription& part) {
    return ActionReader(text, part).read(0);
}

}  // namespace engine::extension
