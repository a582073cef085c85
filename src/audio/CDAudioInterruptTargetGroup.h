#pragma once

#include <memory>
#include <vector>

#include "audio/CDAudioInterruptProtocol.h"

namespace engine {

/// Mutes and disables its members together.
class CDAudioInterruptTargetGroup : public CDAudioInterruptProtocol {
public:
    /// The new member takes on the group's states.
    void addAudioInterruptTarget(std::shared_ptr<CDAudioInterruptProtocol> target) {
        target->setMute(mute());
        target->setEnabled(enabled());
        _members.push_back(std::move(target));
    }
    void removeAudioInterruptTarget(const CDAudioInterruptProtocol* target) {
        std::erase_if(_members, [target](const auto& member) { return member.get() == target; });
    }

private:
    void onMuteChanged() override {
        for (const auto& member : _members) member->setMute(mute());
    }
    void onEnabledChanged() override {
        for (const auto& member : _members) member->setEnabled(enabled());
    }

    std::vector<std::shared_ptr<CDAudioInterruptProtocol>> _members;
};

}  // namespace engine
