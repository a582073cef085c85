#pragma once

namespace engine {

class CEmitterRes;
class CGetInfo;
struct EffectFileSettings;
struct UnitTimeline;

/// What the first block of an emitter's keywords is read from, and into.
struct EmitterBlock {
    CGetInfo& input;
    int version;
    const EffectFileSettings& settings;
    CEmitterRes& emitter;
    UnitTimeline& timeline;
};

void readEmitterBlock(const EmitterBlock& block);

}  // namespace engine
