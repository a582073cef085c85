#pragma once

#include "base/Configuration.h"

namespace engine {

/// Pictures loaded meanwhile keep their colours as they are, not multiplied by their alpha.
class StraightAlphaSection {
public:
    /// Where it isn't wanted, the game's own setting holds.
    explicit StraightAlphaSection(bool wanted = true) {
        if (wanted) Configuration::getInstance()->setImageNeedPremultipliedAlpha(false);
    }
    ~StraightAlphaSection() { Configuration::getInstance()->setImageNeedPremultipliedAlpha(_before); }
    StraightAlphaSection(const StraightAlphaSection&) = delete;
    StraightAlphaSection& operator=(const StraightAlphaSection&) = delete;

private:
    const bool _before = Configuration::getInstance()->isImageNeedPremultipliedAlpha();
};

}  // namespace engine
