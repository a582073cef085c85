#include "particles/ParticleSettings.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/log.h"
#include "base/utils.h"

namespace engine {

/// More than any effect has; a damaged file may say anything.
static constexpr int mostParticles = 100'000;
static constexpr int mostCells = 1 << 15;

namespace {

/// A dictionary's numbers; a missing key reads as the other value.
class Reader {
public:
    explicit Reader(const ValueMap& dictionary) : _dictionary(dictionary) {}

    bool has(const std::string& key) const { return _dictionary.contains(key); }
    const Value& operator[](const std::string& key) const {
        const auto found = _dictionary.find(key);
        return found == _dictionary.end() ? Value::Null : found->second;
    }
    float real(const std::string& key, float otherwise = 0) const {
        const float value = has(key) ? (*this)[key].asFloat() : otherwise;
        return std::isfinite(value) ? value : otherwise;
    }
    int integer(const std::string& key, int otherwise = 0) const { return has(key) ? (*this)[key].asInt() : otherwise; }
    Color4F color(const std::string& start) const {
        return {real(start + "Red"), real(start + "Green"), real(start + "Blue"), real(start + "Alpha")};
    }

private:
    const ValueMap& _dictionary;
};

}  // namespace

/// A text such as "{1,1,0}", for red, green and blue.
static int syncFlagsOf(const std::string& text) {
    const size_t start = text.find('{'), end = text.find('}');
    if (start == std::string::npos || end == std::string::npos || end < start) return 0;
    int flags = 0;
    size_t position = start + 1;
    for (int bit = 4; bit != 0; bit >>= 1) {
        const size_t next = std::min(text.find(',', position), end);
        const bool isLast = bit == 1;
        if (next == position || (next == end) != isLast) return 0;
        const std::string piece = text.substr(position, next - position);
        if (piece.find('{') != std::string::npos) return 0;
        if (static_cast<int>(utils::atof(piece.c_str())) != 0) flags |= bit;
        position = next + 1;
    }
    return flags;
}

bool ParticleSettings::read(const ValueMap& dictionary) {
    const Reader reader(dictionary);
    *this = {};
    totalParticles = reader.integer("maxParticles");
    emitterMode = reader.integer("emitterType");
    if (emitterMode != GRAVITY && emitterMode != RADIUS) return false;
    if (totalParticles < 0 || totalParticles > mostParticles) return false;

    duration = reader.real("duration");
    life = reader.real("particleLifespan");
    lifeVar = reader.real("particleLifespanVariance");
    emissionRate = reader.real("emissionRate");
    if (emissionRate < std::numeric_limits<float>::min()) setTotalParticles(totalParticles);
    angle = reader.real("angle");
    angleVar = reader.real("angleVariance");
    posVar = {reader.real("sourcePositionVariancex"), reader.real("sourcePositionVariancey")};

    startSize = reader.real("startParticleSize");
    startSizeVar = reader.real("startParticleSizeVariance");
    endSize = reader.real("finishParticleSize");
    endSizeVar = reader.real("finishParticleSizeVariance");
    startSizeFactor = reader.real("startSizeFactor", 1);
    finishSizeFactor = reader.real("finishSizeFactor", 1);
    particleScaleX = reader.real("scaleX", 1);
    particleScaleY = reader.real("scaleY", 1);

    startSpin = reader.real("rotationStart");
    startSpinVar = reader.real("rotationStartVariance");
    hasRotationEnd = reader.has("rotationEnd");
    endSpin = hasRotationEnd ? reader.real("rotationEnd") : 0;
    endSpinVar = hasRotationEnd ? reader.real("rotationEndVariance") : 0;
    rotationSpeed = reader.real("rotationSpeed");
    rotationIsDir = reader["rotationIsDir"].asBool();

    uvLoopNum = std::clamp(reader.integer("UVLoopNum", 1), 0, mostCells);
    textureUNum = reader.integer("textureUNum", 1);
    textureVNum = reader.integer("textureVNum", 1);
    if (textureUNum < 1 || textureVNum < 1 || textureUNum > mostCells / textureVNum) textureUNum = textureVNum = 1;

    readColors(dictionary);
    readMovement(dictionary);
    useFrameLifeInPercent = reader["useFrameLifeInPercent"].asBool();
    readFrames(reader["frames"].asValueMap());
    return true;
}

void ParticleSettings::readColors(const ValueMap& dictionary) {
    const Reader reader(dictionary);
    // Files of one editor write this number as a real.
    const bool isReal = !reader["configName"].asString().empty();
    blendFunc.src = isReal ? static_cast<unsigned>(std::clamp(reader.real("blendFuncSource"), 0.0f, 65535.0f))
                           : static_cast<unsigned>(reader.integer("blendFuncSource"));
    blendFunc.dst = static_cast<unsigned>(reader.integer("blendFuncDestination"));
    startColor = reader.color("startColor");
    startColorVar = reader.color("startColorVariance");
    startSyncColorFlags = syncFlagsOf(reader["startSynchronousColorsFlag"].asString());
    endColor = reader.color("finishColor");
    endColorVar = reader.color("finishColorVariance");
    finishSyncColorFlags = syncFlagsOf(reader["finishSynchronousColorsFlag"].asString());
}

void ParticleSettings::readMovement(const ValueMap& dictionary) {
    const Reader reader(dictionary);
    if (emitterMode == GRAVITY) {
        gravity = {reader.real("gravityx"), reader.real("gravityy")};
        speed = reader.real("speed");
        speedVar = reader.real("speedVariance");
        radialAccel = reader.real("radialAcceleration");
        radialAccelVar = reader.real("radialAccelVariance");
        tangentialAccel = reader.real("tangentialAcceleration");
        tangentialAccelVar = reader.real("tangentialAccelVariance");
        return;
    }
    const bool wholeNumbers = !reader["configName"].asString().empty();
    const auto number = [&](const char* key) {
        return wholeNumbers ? static_cast<float>(reader.integer(key)) : reader.real(key);
    };
    startRadius = number("maxRadius");
    startRadiusVar = reader.real("maxRadiusVariance");
    endRadius = number("minRadius");
    endRadiusVar = reader.real("minRadiusVariance");
    rotatePerSecond = number("rotatePerSecond");
    rotatePerSecondVar = reader.real("rotatePerSecondVariance");
}

void ParticleSettings::readFrames(const ValueMap& dictionary) {
    for (const auto& [key, value] : dictionary) {
        const Reader reader(value.asValueMap());
        ParticleFrame frame;
        frame.lifeTimeIndex = reader.real("lifeTimeIndex");
        frame.lifeTimeVarianceIndex = reader.real("lifeTimeVarianceIndex");
        frame.hasColor = reader.has("color");
        if (frame.hasColor) {
            const Reader color(reader["color"].asValueMap());
            frame.color = color.color("color");
            frame.colorVar = color.color("colorVariance");
            frame.syncFlags = syncFlagsOf(color["synchronousColorsFlag"].asString());
        }
        frame.hasSize = reader.has("size");
        if (frame.hasSize) {
            const Reader size(reader["size"].asValueMap());
            frame.size = size.real("particleSize");
            frame.sizeVar = size.real("particleSizeVariance");
            frame.sizeFactor = size.real("sizeFactor", 1);
        }
        frames.push_back(frame);
    }
    std::ranges::stable_sort(frames, {}, &ParticleFrame::lifeTimeIndex);
    fillMissingFrameValues();
}

static Color4F mixed(const Color4F& from, const Color4F& to, float part) {
    return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part,
            from.a + (to.a - from.a) * part};
}
static float mixed(float from, float to, float part) {
    // Next to a size that is to be kept there is nothing to mix.
    return from == -1 || to == -1 ? -1 : from + (to - from) * part;
}

/// Frames without a value get one between those of their neighbours.
template <typename T>
static void fillGaps(std::vector<ParticleFrame>& frames, bool ParticleFrame::*isGiven, T ParticleFrame::*value, T start,
                     T finish, float finishMoment) {
    T left = start;
    float leftMoment = 0;
    for (size_t i = 0; i < frames.size(); i++) {
        if (frames[i].*isGiven) {
            left = frames[i].*value;
            leftMoment = frames[i].lifeTimeIndex;
            continue;
        }
        size_t next = i;
        while (next < frames.size() && !(frames[next].*isGiven)) next++;
        const T right = next < frames.size() ? frames[next].*value : finish;
        const float span = (next < frames.size() ? frames[next].lifeTimeIndex : finishMoment) - leftMoment;
        for (; i < next; i++) {
            const bool tooClose = std::abs(span) < 0.0001f;
            if (tooClose) logError("Error:two frames delta lifeIndex less than 0.0001 seconds!");
            frames[i].*value = mixed(left, right, tooClose ? 0.5f : (frames[i].lifeTimeIndex - leftMoment) / span);
        }
        i--;
    }
}

void ParticleSettings::fillMissingFrameValues() {
    const float end = useFrameLifeInPercent ? 1 : life;
    fillGaps(frames, &ParticleFrame::hasSize, &ParticleFrame::size, startSize, endSize, end);
    fillGaps(frames, &ParticleFrame::hasColor, &ParticleFrame::color, startColor, endColor, end);
}

void ParticleSettings::setTotalParticles(int total) {
    totalParticles = std::clamp(total, 0, mostParticles);
    emissionRate = static_cast<float>(totalParticles) / std::max(life, 0.0001f);
}

}  // namespace engine
