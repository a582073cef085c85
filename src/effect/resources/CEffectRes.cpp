#include "effect/resources/CEffectRes.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "effect/files/KeywordTable.h"
#include "effect/files/keywords.h"
#include "effect/files/readBox.h"
#include "effect/resources/CreateEmitterRes.h"

namespace engine {

using Content = CEffectRes::Content;

// Here the emitters' type is known.
Content::Content() = default;
Content::Content(Content&&) = default;
Content& Content::operator=(Content&&) = default;
Content::~Content() = default;

// --- Reading ---

static constexpr int maxEmitters = 255;
static constexpr char emitterType[] = "an emitter's type, from 1 to 16";

static constexpr KeywordRow<Content> headerRecords[] = {
    {keyword::sortLayer, [](auto& content, auto& input) { content.sortLayer = std::min(input.integer() & 0xFF, 3); }},
    {keyword::box, [](auto& content, auto& input) { content.box = readBox(input); }},
    {keyword::unusedHead, ignoreNumbers<0>},
};

static void readHeader(CGetInfo& input, int version, Content& content) {
    if (version == 6) {
        input.counted([&] {
            if (!readRecord(headerRecords, content, input)) logError("ERROR: Effect data error!");
        });
    } else if (version < 6) {
        input.skipNumbers(version == 5 ? 1 : 0);
        content.box = readBox(input);
        input.skipNumbers(version == 5 ? 2 : version >= 3 ? 1 : 0);
    }
}

void CEffectRes::readEmitters(CGetInfo& input, int version, const EffectFileSettings& settings,
                              Content& content) const {
    const int count = input.integer("a count");
    if (count > maxEmitters) {
        logError("ERROR: Effect data error, count:%d", count);
        return input.fail("at most 255 emitters");
    }
    for (int i = 0; i < count; ++i) {
        const int type = input.integer(emitterType);
        if (input.failed()) return;
        const RefPtr<CEmitterRes> emitter = CreateEmitterRes(*this, type);
        if (!emitter) return input.complain(emitterType);
        emitter->Load(input, version, settings);
        content.emitters.push_back(emitter);
    }
}

std::optional<Content> CEffectRes::Load(const std::string& text, const EffectFileSettings& settings) const {
    CGetInfo input(text);
    Content content;
    const int version = input.integer();
    readHeader(input, version, content);
    readEmitters(input, version, settings, content);
    input.logComplaint(m_Name);
    if (input.failed()) return std::nullopt;
    return content;
}

// --- Main thread ---

void CEffectRes::setContent(Content content, bool async) {
    _content = std::move(content);
    m_FrameRead = true;
    for (CEmitterRes* emitter : _content.emitters) {
        m_Loop |= emitter->isLoop();
        m_HasOverlay |= emitter->m_Type == OVERLAY_EMITTER;
        m_HasLine |= emitter->m_Type == LINE_EMITTER;
        emitter->loadFiles(async);
    }
}

bool CEffectRes::isReady() {
    if (m_State == LOADING && m_FrameRead && !_isPolling) {
        _isPolling = true;
        if (std::ranges::all_of(_content.emitters, [](CEmitterRes* emitter) { return emitter->IsReady(); }))
            m_State = READY;
        _isPolling = false;
    }
    return m_State == READY;
}

void CEffectRes::reportSelfNesting() {
    if (!std::exchange(_hasReportedNesting, true)) logError("ERROR:gfx nests itself:%s", m_Name.c_str());
}

}  // namespace engine
