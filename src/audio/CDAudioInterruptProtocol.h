#pragma once

namespace engine {

/// What can be muted, and then runs on unheard, or disabled, and then doesn't play at all.
class CDAudioInterruptProtocol {
public:
    CDAudioInterruptProtocol() = default;
    CDAudioInterruptProtocol(const CDAudioInterruptProtocol&) = delete;
    CDAudioInterruptProtocol& operator=(const CDAudioInterruptProtocol&) = delete;
    virtual ~CDAudioInterruptProtocol() = default;

    bool mute() const { return _mute; }
    void setMute(bool mute) {
        if (mute == _mute) return;
        _mute = mute;
        onMuteChanged();
    }

    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled) {
        if (enabled == _enabled) return;
        _enabled = enabled;
        onEnabledChanged();
    }

private:
    virtual void onMuteChanged() = 0;
    virtual void onEnabledChanged() = 0;

    bool _mute = false;
    bool _enabled = true;
};

}  // namespace engine
