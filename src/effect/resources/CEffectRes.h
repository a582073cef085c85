#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/RefProxy.h"
#include "base/RefPtr.h"
#include "math/AABB.h"

namespace engine {

class CEmitterRes;
class CGetInfo;
struct EffectFileSettings;

/// An effect file that has been read, shared by all that play it. Until its content is there it has no emitters and a
/// box of zeros.
class CEffectRes : public RefProxy {
public:
    /// As scripts see them.
    enum State { LOADING = 0, READY = 2, FAILED = 3 };
    struct Content {
        Content();
        Content(Content&&);
        Content& operator=(Content&&);
        ~Content();

        std::vector<RefPtr<CEmitterRes>> emitters;
        AABB box{Vec3::ZERO, Vec3::ZERO};
        /// From 0 to 3.
        uint8_t sortLayer = 1;
    };

    /// A reversed one is for the frame in which z runs the other way.
    CEffectRes(std::string name, bool reversed) : m_Name(std::move(name)), m_Reversed(reversed) {}

    /// Any thread: it changes nothing here. Nothing for an empty or damaged text.
    std::optional<Content> Load(const std::string& text, const EffectFileSettings& settings) const;

    // --- Main thread ---
    /// Takes what was read, and loads the files that the emitters name.
    void setContent(Content content, bool async);
    void markFailed() { m_State = FAILED; }
    /// Looks whether what the emitters wait for has come.
    bool isReady();
    /// True when there is nothing to wait for. An effect that nests itself doesn't wait for itself.
    bool isSettled() { return _isPolling || isReady() || m_State == FAILED; }
    State getState() const { return m_State; }

    const std::string& getName() const { return m_Name; }
    bool isReversed() const { return m_Reversed; }
    const std::vector<RefPtr<CEmitterRes>>& getEmitters() const { return _content.emitters; }
    const AABB& getBox() const { return _content.box; }
    uint8_t getSortLayer() const { return _content.sortLayer; }
    /// Does an emitter never finish?
    bool isLoop() const { return m_Loop; }
    bool hasOverlay() const { return m_HasOverlay; }
    bool hasLine() const { return m_HasLine; }
    /// Logs, once, that the effect would play inside itself.
    void reportSelfNesting();

private:
    void readEmitters(CGetInfo& input, int version, const EffectFileSettings& settings, Content& content) const;

    const std::string m_Name;
    const bool m_Reversed;
    Content _content;
    State m_State = LOADING;
    bool m_FrameRead = false;
    bool m_Loop = false;
    bool m_HasOverlay = false;
    bool m_HasLine = false;
    bool _isPolling = false;
    bool _hasReportedNesting = false;
};

}  // namespace engine
