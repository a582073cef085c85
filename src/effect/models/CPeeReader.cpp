#include "effect/models/CPeeReader.h"

#include "effect/files/CRenderStyleMgr.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/files/KeywordTable.h"
#include "effect/files/keywords.h"
#include "files/FileUtils.h"
#include "model/Sprite3D.h"
#include "renderer/gl.h"

namespace engine {

// --- Reading ---

namespace {

struct PeeReading {
    CPeeReader& pee;
    std::string folder;
    const std::string& extension;

    std::string pathOf(const std::string& name) const { return folder + "/" + NormalizePath(name) + extension; }
};

}  // namespace

/// Tools write the path of the file that the mesh came from.
static std::string bareName(const std::string& word) {
    const size_t slash = word.rfind('\\'), point = word.rfind('.');
    if (slash == word.npos) return word;
    if (point == word.npos) return word.substr(slash + 1);
    return point > slash + 1 ? word.substr(slash + 1, point - slash - 1) : word;
}

static void readTexture(PeeReading& reading, CGetInfo& input) {
    const std::string name = input.word();
    if (name.empty()) return;
    reading.pee.diffuse.setPath(reading.pathOf(name));
    reading.pee.normalMap.setPath(reading.pathOf(name + "_n"));
}

static void readFlowSpeed(PeeReading& reading, CGetInfo& input) {
    reading.pee.flowSpeed = {input.whole(), input.whole()};
}

static void readFlow(PeeReading& reading, CGetInfo& input) {
    readFlowSpeed(reading, input);
    reading.pee.flowTexture.setPath(reading.pathOf(input.word()));
}

static void readFlowPair(PeeReading& reading, CGetInfo& input) {
    reading.pee.flowMask.setPath(reading.pathOf(input.word()));
    reading.pee.flowTexture.setPath(reading.pathOf(input.word()));
    readFlowSpeed(reading, input);
}

static void readFlowDivisor(PeeReading& reading, CGetInfo& input) {
    if (const float divisor = input.whole(); divisor != 0) reading.pee.flowDivisor = divisor;
}

static constexpr KeywordRow<PeeReading> peeRecords[] = {
    {keyword::texture, readTexture},
    {keyword::style, [](auto& r, auto& in) { r.pee.styleName = in.word(); }},
    {keyword::wrap, [](auto& r, auto& in) { r.pee.clamps = in.integer() == 1; }},
    {keyword::flow, readFlow},
    {keyword::flowPair, readFlowPair},
    {keyword::flowSpeed, readFlowSpeed},
    {keyword::flowDivisor, readFlowDivisor},
    {keyword::flowMode, [](auto& r, auto& in) { r.pee.flowMode = in.integer(); }},
    {keyword::flowParameter, [](auto& r, auto& in) { r.pee.flowParameter = in.integer(); }},
    {keyword::noDepthWrite, [](auto& r, auto&) { r.pee.writesDepth = false; }},
    {keyword::noOutline, [](auto& r, auto&) { r.pee.allowsOutline = false; }},
    {keyword::receiveShadow, [](auto& r, auto&) { r.pee.receivesShadow = true; }},
    {keyword::noShadow, [](auto& r, auto&) { r.pee.castsShadow = false; }},
    {keyword::unusedMeshFlag, ignoreNumbers<0>},
    {keyword::unusedSwitch, ignoreNumbers<1>},
    {keyword::unusedColor1, ignoreNumbers<4>},
    {keyword::unusedColor2, ignoreNumbers<4>},
};

bool CPeeReader::Load(CGetInfo& input, const EffectFileSettings& settings) {
    const int version = input.integer();
    PeeReading reading{*this, settings.root + input.word(), settings.textureExtension};
    meshName = bareName(input.word());
    if (meshName.empty()) return false;
    if (version >= 7) {
        input.counted([&] { readRecord(peeRecords, reading, input); });
        return !input.failed();
    }
    // These files may end anywhere from here on.
    readTexture(reading, input);
    for (int unused = version >= 5 ? 1 : version >= 3 ? 2 : 0; unused > 0; --unused) input.word();
    styleName = input.word();
    return true;
}

// --- Main thread ---

bool CPeeReader::isLoaded() {
    bool settled = true;
    for (EffectTexture* picture : {&diffuse, &flowMask, &flowTexture}) {
        picture->load(true);
        settled &= picture->isSettled();
    }
    return settled;
}

void CPeeReader::applyPictures(Sprite3D& model) {
    diffuse.load(false);
    if (FileUtils::getInstance()->isFileExist(normalMap.getPath())) normalMap.load(false);
    for (Mesh* mesh : model.getMeshesByName(meshName)) {
        if (diffuse.get()) mesh->look.texture = diffuse.get();
        if (normalMap.get()) mesh->replaceNormalMap(normalMap.get());
    }
    model.setDepthWriteEnabled(writesDepth, meshName);
    applyFlow(model);
}

void CPeeReader::applyFlow(Sprite3D& model) {
    const bool isPair = !flowMask.getPath().empty();
    if (!isPair && flowSpeed == Vec2::ZERO) return;
    for (EffectTexture* picture : {&flowMask, &flowTexture}) {
        picture->load(false);
        if (picture->get()) picture->get()->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
    }
    model.setTextureWrap(GL_REPEAT, GL_REPEAT, meshName);
    if (isPair) {
        model.setFlow2(true, meshName, getFlowSpeed(), flowMask.get(), flowTexture.get(), flowParameter != 0,
                       flowMode == 0);
    } else {
        model.setFlow(true, meshName, getFlowSpeed(), flowTexture.get());
    }
}

void CPeeReader::applyStyle(Sprite3D& model) const {
    if (!allowsOutline) model.setOutlineEffect(false, {}, meshName);
    if (receivesShadow) model.setReceiveShadow(true, meshName, ~0u);
    const unsigned wrap = clamps ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    if (diffuse.get()) model.setTextureWrap(wrap, wrap, meshName);
    if (styleName.empty()) return;

    const CRenderStyle& style = *CRenderStyleMgr::getInstance()->GetRenderStyle(styleName);
    if (style.m_BlendEnable) model.setBlendFunc(style.GetBlendFunc(), meshName);
    if (style.m_MeshFlag) model.enableAlphaTest(true, meshName);
    model.setCullFaceEnabled(style.GetCullFace() != 0, meshName);
    if (style.GetCullFace()) model.setCullFaceMode(style.GetCullFace(), meshName);
}

}  // namespace engine
