#include "effect/resources/UnitTimeline.h"

#include "base/log.h"
#include "effect/files/KeywordTable.h"
#include "effect/files/keywords.h"
#include "effect/resources/CEmitterRes.h"
#include "effect/resources/operands.h"

namespace engine {

// --- Reading ---

static constexpr float hundredThousandths = 1e-5f;

template <int Axis>
static void readSpeed(UnitTimeline& t, CGetInfo& input) {
    t.axes[Axis].speeds.push_back(InitRangeCurve(t.from, t.to, readRange(input, perSecond)));
}

template <int Axis>
static void readAcceleration(UnitTimeline& t, CGetInfo& input) {
    t.axes[Axis].changes.push_back({t.from, t.to, input.whole() * hundredThousandths});
}

static void readSpin(UnitTimeline& t, CGetInfo& input) {
    t.emitter.SetRotateAxis(input.wholeVector());
    t.spin.push_back({t.from, t.to, readRange(input, degreesPerSecond)});
}

template <bool Grows>
static void readOrbit(UnitTimeline& t, CGetInfo& input) {
    t.orbitAxis = input.wholeVector().getNormalized();
    t.orbitCenter = input.wholeVector();
    t.orbitGrowth.push_back({t.from, t.to, Grows ? input.whole() * hundredThousandths : 0});
    t.orbit.push_back({t.from, t.to, readRange(input, degreesPerSecond)});
}

static void readColorKey(UnitTimeline& t, CGetInfo& input) {
    const auto color = [&] { return Vec4{input.whole(), input.whole(), input.whole(), 0}; };
    t.colors.push_back({t.to, {color(), color()}});
}

static void readAlphaKey(UnitTimeline& t, CGetInfo& input) {
    t.alphas.push_back({t.to, {{0, 0, 0, input.whole()}, {0, 0, 0, input.whole()}}});
}

static void readScroll(UnitTimeline& t, CGetInfo& input) {
    t.scroll.push_back({t.from, t.to, Vec2{input.whole(), input.whole()} * hundredThousandths});
}

static constexpr KeywordRow<UnitTimeline> timelineRecords[] = {
    {keyword::lifeRange,
     [](auto& t, auto&) {
         t.emitter.m_Life = {t.from, t.to};
     }},
    {keyword::speedX, readSpeed<0>},
    {keyword::speedY, readSpeed<1>},
    {keyword::speedZ, readSpeed<2>},
    {keyword::accelX, readAcceleration<0>},
    {keyword::accelY, readAcceleration<1>},
    {keyword::accelZ, readAcceleration<2>},
    {keyword::scatter,
     [](auto& t, auto& in) {
         t.scatter.push_back({t.from, t.to, readRange(in, perSecond)});
     }},
    {keyword::spin, readSpin},
    {keyword::spinXYZ,
     [](auto& t, auto& in) {
         t.rotation.push_back({t.from, t.to, readRanges(in, degreesPerSecond)});
     }},
    {keyword::orbit, readOrbit<false>},
    {keyword::spiral, readOrbit<true>},
    {keyword::colorKey, readColorKey},
    {keyword::alphaKey, readAlphaKey},
    {keyword::scaleKey,
     [](auto& t, auto& in) {
         t.scales.push_back({t.to, readRanges(in, hundredths)});
     }},
    {keyword::cullKey,
     [](auto& t, auto& in) {
         t.alphaCulls.push_back({t.to, readRange(in, ofByte)});
     }},
    {keyword::scroll, readScroll},
    {keyword::unusedSpan1, ignoreNumbers<0>},
    {keyword::unusedSpan2, ignoreNumbers<0>},
    {keyword::unusedFour, ignoreNumbers<2>},
    {keyword::unusedSix, ignoreNumbers<4>},
};

void UnitTimeline::read(CGetInfo& input) {
    input.counted([&] {
        const auto* row = readKeyword(timelineRecords, input);
        if (!row) {
            logError("Can not identify gfx type!\n");
            return input.fail("a keyword");
        }
        from = input.integer();
        to = input.integer();
        row->read(*this, input);
    });
}

// --- Building ---

template <typename Value>
CDistribution<Value> UnitTimeline::curveOf(const Segments<Value>& segments) const {
    return CDistribution<Value>(keysOfSegments(segments, emitter.m_Life.low));
}

void UnitTimeline::buildVelocity() {
    const auto curve = [](const Axis& axis) { return RangeCurve<float>(BuildRateCurve(axis.speeds, axis.changes)); };
    const auto rests = [](const RangeCurve<float>& speed) {
        return speed.isConstant() && speed.Sample(0) == ValueRange<float>();
    };
    CEffectUnitVelocityAction action{curve(axes[0]), curve(axes[1]), curve(axes[2])};
    emitter.m_UseVelocity = !(rests(action.x) && rests(action.y) && rests(action.z));
    if (emitter.m_UseVelocity) emitter.m_UnitActions.push_back(std::move(action));
}

void UnitTimeline::buildScatter() {
    // Each speed but the first is a factor of the one before it.
    for (size_t i = 1; i < scatter.size(); ++i) {
        const ValueRange<float>& before = scatter[i - 1].value;
        if (before.low != 0) scatter[i].value.low *= before.low;
        if (before.high != 0) scatter[i].value.high *= before.high;
    }
    emitter.m_UnitActions.push_back(CEffectUnitScatterAction{curveOf(scatter)});
}

void UnitTimeline::buildActions() {
    emitter.m_UseSpin = !spin.empty() || !rotation.empty();
    emitter.m_UseColor = !colors.empty() || !alphas.empty();
    emitter.m_UseHeading = !scatter.empty();
    emitter.m_UseUVOffset = !scroll.empty();

    auto& actions = emitter.m_UnitActions;
    buildVelocity();
    if (!spin.empty()) actions.push_back(CEffectUnitRotation1Action{curveOf(spin)});
    if (!rotation.empty()) actions.push_back(CEffectUnitRotation3Action{curveOf(rotation)});
    if (emitter.m_UseColor)
        actions.push_back(CEffectUnitColorAction{RangeCurve<Vec4>(MergeColorCurves(colors, alphas))});
    if (!scales.empty()) actions.push_back(CEffectUnitScaleAction{RangeCurve<Vec3>(scales)});
    if (!scatter.empty()) buildScatter();
    if (!orbit.empty())
        actions.push_back(CEffectUnitRotateAction{orbitAxis, orbitCenter, curveOf(orbit), curveOf(orbitGrowth)});
    if (!scroll.empty()) actions.push_back(CEffectUnitUVIncAction{curveOf(scroll)});
    if (!alphaCulls.empty()) actions.push_back(CEffectUnitAlphaCullAction{RangeCurve<float>(alphaCulls)});
}

}  // namespace engine
