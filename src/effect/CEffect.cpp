#include "effect/CEffect.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "effect/Effect3D.h"
#include "effect/emitters/CEmitter.h"
#include "effect/resources/CResMgr.h"
#include "effect/units/unitTransforms.h"
#include "model/Sprite3D.h"
#include "script/scriptErrors.h"

namespace engine {

CEffect::CEffect(Effect3D& node) : _node(node) {}

CEffect::~CEffect() {
    destroyEmitters();
}

// --- Loading ---

bool CEffect::Load(const std::string& path, bool async, bool reversed, bool disableIndependent) {
    if (m_Res) log("python stack is:%s", GetPyStackInfo().c_str());
    clear();
    m_DisableIndependent = disableIndependent;
    m_Res = CResMgr::getInstance()->LoadEffectRes(path, async, reversed);
    poll();
    return m_Res;
}

bool CEffect::poll() {
    if (m_State != CEffectRes::LOADING || !m_Res || !m_Res->isSettled()) return false;
    m_State = m_Res->getState();
    if (isReady() && !m_Disabled) Create();
    return true;
}

void CEffect::Create() {
    for (const CEmitterRes* resource : m_Res->getEmitters()) {
        if (m_DisableIndependent && resource->m_WorldSpace) continue;
        if (auto emitter = resource->CreateEmitter(*this)) m_Emitter.push_back(std::move(emitter));
    }
    if (isNested()) _family->nestedCapacity += getUnitCapacity();
    _renderer.addEmitters(m_Emitter);
}

void CEffect::destroyEmitters() {
    handOverOverlay();
    _renderer.clear();
    if (isNested()) _family->nestedCapacity -= getUnitCapacity();
    for (const auto& emitter : std::exchange(m_Emitter, {})) emitter->Stop();
}

void CEffect::clear() {
    destroyEmitters();
    m_Res = nullptr;
    m_State = CEffectRes::LOADING;
    m_TransformSet = false;
}

// --- Nesting ---

void CEffect::setOuter(const CEffect& outer) {
    _outerFiles = outer._outerFiles;
    _outerFiles.push_back(outer.m_Res);
    _family = outer._family;
}

void CEffect::leaveOuter() {
    if (!isNested()) return;
    clear();
    _outerFiles.clear();
    _family = std::make_shared<Family>();
}

CEffectRes* CEffect::findPlayingAbove(const std::string& path) const {
    for (CEffectRes* outer : _outerFiles) {
        if (outer->getName() == path) return outer;
    }
    return m_Res->getName() == path ? m_Res.get() : nullptr;
}

bool CEffect::mayNest(const std::string& path) const {
    if (CEffectRes* file = findPlayingAbove(path)) {
        file->reportSelfNesting();
        return false;
    }
    constexpr long mostEffects = 1000;
    constexpr size_t largestCapacity = 2 * 65536;
    if (_family.use_count() <= mostEffects && _family->nestedCapacity < largestCapacity) return true;
    if (!std::exchange(_family->hasReported, true)) {
        logError("ERROR:too much plays inside one gfx, %s is left out", path.c_str());
    }
    return false;
}

// --- Playing ---

void CEffect::update(bool generate, float dt) {
    if (!m_TransformSet) return;
    for (const auto& emitter : m_Emitter) emitter->Update(generate, dt);
}

bool CEffect::isFinished() const {
    return isReady() && std::ranges::all_of(m_Emitter, &CEmitter::IsFinished);
}

void CEffect::disable() {
    m_Disabled = true;
    destroyEmitters();
}

void CEffect::enable() {
    if (std::exchange(m_Disabled, false) && isReady()) Create();
}

void CEffect::stopEmitters() {
    for (const auto& emitter : m_Emitter) {
        const CEmitterRes& resource = emitter->getResource();
        if (!resource.m_WorldSpace || resource.m_LifeMode != CEmitterRes::LifeMode::DIE) emitter->Stop();
    }
}

size_t CEffect::getLiveUnitCount() const {
    size_t count = 0;
    for (const auto& emitter : m_Emitter) count += emitter->GetUnitCount();
    return count;
}

size_t CEffect::getUnitCapacity() const {
    size_t capacity = 0;
    for (const auto& emitter : m_Emitter) capacity += emitter->GetCapacity();
    return capacity;
}

// --- In the world ---

void CEffect::setTransform(const Mat4& world, const Camera* camera) {
    m_WorldMat = world;
    m_ReversedMat = mirroredInZ(world);
    m_TransformSet = true;
    if (camera) {
        for (const auto& emitter : m_Emitter) emitter->PrepareDraw(*camera);
    }
    updateAABB();
}

void CEffect::updateAABB() {
    if (!m_Res) return;
    if (m_Res->hasLine()) {
        m_AABB = _lineBox;
    } else {
        m_AABB = m_Res->getBox();
        m_AABB.transform(m_WorldMat);
    }
    for (const auto& emitter : m_Emitter) emitter->growBounds(m_AABB);
}

void CEffect::setLine(const Line& line) {
    if (!m_Res) return;
    m_Line = line;
    const Vec3 low = Vec3::map([](float a, float b) { return std::min(a, b); }, line.start, line.end);
    const Vec3 size = Vec3::map([](float length) { return std::max(std::abs(length), 1.0f); }, line.end - line.start);
    _lineBox = {low, low + size};
    updateAABB();
}

// --- The model that the node hangs under ---

Sprite3D* CEffect::getParentSprite() const {
    return dynamic_cast<Sprite3D*>(_node.getParent());
}

std::vector<CEffect*> CEffect::getOverlaySiblings() const {
    std::vector<CEffect*> siblings;
    for (Node* child : _node.getParent()->getChildren()) {
        auto* sibling = dynamic_cast<Effect3D*>(child);
        if (sibling && sibling != &_node && sibling->isOverlay()) siblings.push_back(&sibling->getEffect());
    }
    return siblings;
}

static int layerOf(const CEffect* effect) {
    return effect->getResource()->getSortLayer();
}

bool CEffect::claimOverlay() {
    for (CEffect* rival : getOverlaySiblings()) {
        if (rival->_holdsOverlay && layerOf(rival) < layerOf(this)) return false;
        rival->_holdsOverlay = false;
    }
    return _holdsOverlay = true;
}

void CEffect::handOverOverlay() {
    Sprite3D* model = getOverlayTarget();
    _holdsOverlay = false;
    if (!model) return;
    model->setOverlay(nullptr);
    std::vector<CEffect*> heirs = getOverlaySiblings();
    // One that is over would never take its overlay off again.
    std::erase_if(heirs, [](const CEffect* heir) { return heir->isFinished(); });
    if (heirs.empty()) return;
    for (const auto& emitter : std::ranges::min(heirs, {}, layerOf)->m_Emitter) emitter->attachToParent();
}

// --- Drawing ---

void CEffect::setRenderFlags(uint16_t flags) {
    if (std::exchange(_renderFlags, flags) == flags) return;
    for (const auto& emitter : m_Emitter) emitter->onRenderFlagsChanged();
}

}  // namespace engine
