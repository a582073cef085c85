#include "effect/resources/readEmitterBlock.h"

#include <climits>

#include "base/log.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/files/KeywordTable.h"
#include "effect/files/keywords.h"
#include "effect/resources/CEffectRes.h"
#include "effect/resources/CModelEmitterRes.h"
#include "effect/resources/COverlayEmitterRes.h"
#include "effect/resources/CQuadEmitterRes.h"
#include "effect/resources/CRibbonEmitterJoinRes.h"
#include "effect/resources/UnitTimeline.h"
#include "effect/resources/operands.h"

namespace engine {

using Block = const EmitterBlock;

/// Sets a field that one kind of emitter has. Other kinds ignore it.
template <typename Kind, typename Field>
static void set(Block& block, Field Kind::*field, const std::type_identity_t<Field>& value) {
    if (auto* kind = dynamic_cast<Kind*>(&block.emitter)) kind->*field = value;
}

/// For a keyword without values.
template <auto Field>
static void switchOn(Block& block, CGetInfo&) {
    set(block, Field, true);
}

template <auto Field>
static void readIntegerRange(Block& block, CGetInfo& input) {
    set(block, Field, readIntegers(input));
}

template <auto Field>
static void readSquared(Block& block, CGetInfo& input) {
    const float length = input.whole();
    set(block, Field, length * length);
}

static void add(Block& block, CEmitterAction action) {
    block.emitter.m_EmitterActions.push_back(std::move(action));
}

/// A name, then its folder.
static std::string readPath(Block& block, CGetInfo& input) {
    const std::string name = NormalizePath(input.word());
    return block.settings.root + input.word() + "/" + name;
}

// --- When units are born ---

static void readStartTime(Block& block, CGetInfo& input) {
    block.emitter.m_StartTime = std::max(input.integer(), 0);
    input.skipNumbers(1);
}

static void readInterval(Block& block, CGetInfo& input) {
    block.emitter.m_Interval = {std::max(input.integer(), 1), std::max(input.integer(), 1)};
}

static void readCapacity(Block& block, CGetInfo& input) {
    constexpr int most = CEffectUnitPool::maxCapacity;
    const ValueRange<int> asked = readIntegers(input);
    if (input.failed()) return;
    const char* file = block.emitter.m_pEffectRes->getName().c_str();
    if (asked.low == 0 || asked.high == 0) logError("ERROR:you should not use 0 for m_EuMax :%s", file);
    block.emitter.m_Capacity = {std::clamp(asked.low, 0, most), std::clamp(asked.high, 0, most)};
    if (block.emitter.m_Capacity != asked) logError("ERROR:a capacity is limited to 0 to %d :%s", most, file);
}

static void readRestart(Block& block, CGetInfo& input) {
    if (input.integer()) block.emitter.m_LifeMode = CEmitterRes::LifeMode::RESTART;
}

// --- Where ---

template <typename Area>
static void readPoints(Block& block, CGetInfo& input) {
    Area area;
    input.counted([&] { area.points.push_back(input.wholeVector()); });
    if (!area.points.empty()) add(block, std::move(area));
}

static ValueRange<float> readRadius(CGetInfo& input) {
    const float inner = input.whole();
    return {inner, inner + std::max(input.whole(), 0.0f)};
}

static void readArea(Block& block, CGetInfo& input) {
    enum { BOX = 1, POINTS_IN_TURN, ANY_POINT, SHELL, RING, CONE };
    switch (input.integer()) {
        case BOX:
            return add(block, CEmitterArea1Action{{}, input.wholeVector()});
        case POINTS_IN_TURN:
            return readPoints<CEmitterArea2Action>(block, input);
        case ANY_POINT:
            return readPoints<CEmitterArea3Action>(block, input);
        case SHELL:
            return add(block, CEmitterArea4Action{{}, readRadius(input)});
        case RING:
            return add(block, CEmitterArea5Action{{}, readRadius(input)});
        case CONE:
            return add(block,
                       CEmitterArea6Action{{}, readRange(input), readRange(input, degrees), readRange(input, degrees)});
        default:
            input.fail("an area from 1 to 6");
    }
}

/// The three axes share one action, which stands where the first of them did.
template <auto Axis>
static void readMove(Block& block, CGetInfo& input) {
    auto& actions = block.emitter.m_EmitterActions;
    auto move = std::ranges::find_if(
        actions, [](auto& action) { return std::holds_alternative<CEmitterVelocityAction>(action); });
    if (move == actions.end()) move = actions.insert(move, CEmitterVelocityAction{});
    std::get<CEmitterVelocityAction>(*move).velocity.*Axis = input.whole() * perSecond;
    input.skipNumbers(1);
}

static void readRevolve(Block& block, CGetInfo& input) {
    const Vec3 axis = input.wholeVector().getNormalized(), center = input.wholeVector();
    input.skipNumbers(1);
    add(block, CEmitterRotateAction{axis, center, input.whole() * degreesPerSecond});
}

// --- How they look ---

static void readSize(Block& block, CGetInfo& input) {
    block.emitter.m_SizeW = input.integer();
    block.emitter.m_SizeH = input.integer();
}

static void readCorners(Block& block, CGetInfo& input) {
    std::array<Vec3, 4> corners;
    for (Vec3& corner : corners) corner = input.wholeVector();
    if (auto* quad = dynamic_cast<CQuadEmitterRes*>(&block.emitter)) quad->SetArea(corners);
}

static void readColor(Block& block, CGetInfo& input) {
    const auto color = [&] {
        const float alpha = input.whole();
        return Vec4{input.whole(), input.whole(), input.whole(), alpha};
    };
    block.timeline.colors.push_back({0, {color(), color()}});
    block.timeline.alphas.push_back(block.timeline.colors.back());
}

static void readAngle(Block& block, CGetInfo& input) {
    const int mode = block.version >= 2 ? input.integer() : 0;
    block.emitter.SetSelfRotate(mode, readRange(input, degrees));
}

/// Gives the number of cells.
static int readCells(Block& block, CGetInfo& input) {
    CEmitterRes& emitter = block.emitter;
    emitter.m_UseTexGrid = true;
    for (int* count : {&emitter.m_GridColumns, &emitter.m_GridRows}) {
        *count = input.integer();
        if (*count <= 0) input.fail("a number above 0");
    }
    return static_cast<int>(std::min<int64_t>(int64_t{emitter.m_GridColumns} * emitter.m_GridRows, INT_MAX));
}

static void readGrid(Block& block, CGetInfo& input) {
    const int frameTime = input.integer();
    block.emitter.m_UnitActions.push_back(CEffectUnitTexGridAction{readCells(block, input), frameTime});
}

static void readGridDelay(Block& block, CGetInfo& input) {
    block.emitter.m_UseTexGrid = true;
    add(block, CEmitterTexGridDelayAction{readIntegers(input)});
}

static void readMask(Block& block, CGetInfo& input) {
    block.emitter.LoadMaskTexture(readPath(block, input) + block.settings.textureExtension);
}

static void readCull(Block& block, CGetInfo& input) {
    block.emitter.LoadAlphaCullTexture(readPath(block, input) + block.settings.textureExtension);
    block.timeline.alphaCulls.push_back({0, readRange(input, ofByte)});
}

// --- Ribbons ---

static void readRibbonMode(Block& block, CGetInfo& input) {
    const int mode = input.integer();
    auto* ribbon = dynamic_cast<CRibbonEmitterRes*>(&block.emitter);
    if (!ribbon) return;
    if (mode < CRibbonEmitterRes::ALONG_Y || mode > CRibbonEmitterRes::FLAT) input.fail("a mode from 0 to 3");
    ribbon->m_RibbonMode = mode;
}

static void readFollow(Block& block, CGetInfo& input) {
    set(block, &CRibbonEmitterRes::m_Intensity, std::clamp(input.whole() * ofByte, 0.0f, 1.0f));
}

static void readTileStep(Block& block, CGetInfo& input) {
    set(block, &CRibbonEmitterRes::m_Fade, true);
    set(block, &CRibbonEmitterRes::m_FadeStep, input.whole() * hundredths);
}

// --- Models ---

/// Files count in frames of the game.
template <auto Field>
static void readFrames(Block& block, CGetInfo& input) {
    set(block, Field, input.number() * block.settings.frameInterval);
}

static void readUnitEffect(Block& block, CGetInfo& input) {
    const std::string path = readPath(block, input);
    if (auto* models = dynamic_cast<CModelEmitterRes*>(&block.emitter)) models->m_EffectPath = path;
}

static constexpr KeywordRow<Block> emitterRecords[] = {
    {keyword::life, readIntegerRange<&CEmitterRes::m_Life>},
    {keyword::startTime, readStartTime},
    {keyword::interval, readInterval},
    {keyword::total, readIntegerRange<&CEmitterRes::m_Total>},
    {keyword::capacity, readCapacity},
    {keyword::endless, [](auto& b, auto& in) { b.emitter.m_Endless |= in.integer() != 0; }},
    {keyword::restart, readRestart},
    {keyword::worldSpace, switchOn<&CEmitterRes::m_WorldSpace>},

    {keyword::offset,
     [](auto& b, auto& in) {
         add(b, CEmitterOffAction{{}, in.wholeVector()});
     }},
    {keyword::area, readArea},
    {keyword::moveX, readMove<&Vec3::x>},
    {keyword::moveY, readMove<&Vec3::y>},
    {keyword::moveZ, readMove<&Vec3::z>},
    {keyword::revolve, readRevolve},
    {keyword::revolve2, readRevolve},

    {keyword::alongMotion, [](auto& b, auto&) { b.emitter.m_QuadKind = CEmitterRes::QuadKind::ALONG_MOTION; }},
    {keyword::size, readSize},
    {keyword::corners, readCorners},
    {keyword::color, readColor},
    {keyword::brightness, [](auto& b, auto& in) { b.emitter.m_Scale = in.whole() * hundredths; }},
    {keyword::scale,
     [](auto& b, auto& in) {
         b.timeline.scales.push_back({0, readRanges(in, hundredths)});
     }},
    {keyword::angle, readAngle},
    {keyword::angleXYZ, [](auto& b, auto& in) { b.emitter.SetSelfRotateXYZ(readRanges(in, degrees)); }},
    {keyword::spinLock, [](auto& b, auto& in) { b.emitter.m_LockMode = in.integer(); }},
    {keyword::grid, readGrid},
    {keyword::gridRandom, [](auto& b, auto& in) { add(b, CEmitterTexGridRandomAction{readCells(b, in)}); }},
    {keyword::gridDelay, readGridDelay},
    {keyword::mask, readMask},
    {keyword::cull, readCull},

    {keyword::ribbonMode, readRibbonMode},
    {keyword::swapUV, [](auto& b, auto& in) { set(b, &CRibbonEmitterRes::m_TextureMode, in.integer()); }},
    {keyword::follow, readFollow},
    {keyword::evenWidth, switchOn<&CRibbonEmitterRes::m_EndFlag>},
    {keyword::tileStep, readTileStep},
    {keyword::breakDistance, readSquared<&CRibbonEmitterRes::m_BreakDistSq>},
    {keyword::joinDistance, readSquared<&CRibbonEmitterJoinRes::m_JoinDistSq>},

    {keyword::copyParent, switchOn<&CModelEmitterRes::m_CopyParent>},
    {keyword::followParent, switchOn<&CModelEmitterRes::m_FollowParent>},
    {keyword::ownAnimation, switchOn<&CModelEmitterRes::m_OwnAnimation>},
    {keyword::startFrame, readFrames<&CModelEmitterRes::m_AnimationStart>},
    {keyword::hold, readFrames<&CModelEmitterRes::m_Hold>},
    {keyword::castShadow, switchOn<&CModelEmitterRes::m_CastShadow>},
    {keyword::unitEffect, readUnitEffect},
    {keyword::overlayNormals, switchOn<&COverlayEmitterRes::m_UseNormals>},

    {keyword::overlayOption, ignoreNumbers<0>},
    {keyword::unusedModelFlag, ignoreNumbers<0>},
    {keyword::unusedThreshold, ignoreNumbers<1>},
    {keyword::unusedFlag1, ignoreNumbers<0>},
    {keyword::unusedFlag2, ignoreNumbers<0>},
    {keyword::unusedFlag3, ignoreNumbers<0>},
    {keyword::unusedNumber, ignoreNumbers<1>},
    {keyword::unusedPair1, ignoreNumbers<2>},
    {keyword::unusedPair2, ignoreNumbers<2>},
    {keyword::unusedTriple1, ignoreNumbers<3>},
    {keyword::unusedTriple2, ignoreNumbers<3>},
    {keyword::unusedTen, ignoreNumbers<10>},
};

void readEmitterBlock(const EmitterBlock& block) {
    block.input.counted([&] { readRecord(emitterRecords, block, block.input); });
}

}  // namespace engine
