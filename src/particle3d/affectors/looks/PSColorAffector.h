#pragma once

#include "math/keysAround.h"
#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Colours particles along their lives, from key to key.
class PSColorAffector : public PSAffector {
public:
    /// It is the colour at emission that is multiplied.
    enum ColorOperation { MULTIPLY, SET };
    friend PSWords wordsOf(ColorOperation) { return {"multiply", "set"}; }

    ColorOperation colorOperation = SET;

    /// At a share of the life, in place of a key that is there.
    void addColor(float time, const Vec4& color) {
        std::erase_if(_keys, [&](const Key& key) { return key.time == time; });
        _keys.insert(std::ranges::upper_bound(_keys, time, {}, &Key::time), {color, time});
    }
    void clearColorMap() { _keys.clear(); }

    void affectParticle(PSParticle3D& particle, float) override {
        if (_keys.empty() || particle.totalTimeToLive == 0) return;
        const Vec4 color = colorAt(particle.getAge() / particle.totalTimeToLive);
        particle.color = colorOperation == SET ? color : scaled(color, particle.emissionColor);
    }

private:
    struct Key {
        Vec4 color;
        float time;
    };

    /// Before the first key, the way from the first to the second goes on.
    Vec4 colorAt(float time) const {
        const auto [from, to, share] = keysAround(_keys, time, &Key::time);
        return from.color + (to.color - from.color) * share;
    }

    std::vector<Key> _keys;
};

}  // namespace engine
