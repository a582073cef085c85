#include "particle3d/PSParticleSystem3D.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "particle3d/PSListener.h"
#include "particle3d/PSTemplateMarker.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSLineEmitter.h"
#include "particle3d/observers/PSObserver.h"
#include "particle3d/renderers/PSRender.h"
#include "particle3d/script/PSManager.h"
#include "particle3d/script/PSMaterialCache.h"
#include "particle3d/script/PSParticleSystem3DTranslator.h"
#include "particle3d/script/PSScriptCompiler.h"

namespace engine {

PSParticleSystem3D::PSParticleSystem3D() {
    setParticleQuota(500);
}

PSParticleSystem3D::~PSParticleSystem3D() {
    removeAllListener();
}

template <typename Function>
void PSParticleSystem3D::forEachFollower(Function function) const {
    for (const auto& carried : _carriedSystems) function(*carried);
    forEachSubsystem(function);
}

// --- Loading ---

PSParticleSystem3D* PSParticleSystem3D::create() {
    return autoreleased(new PSParticleSystem3D);
}

PSParticleSystem3D* PSParticleSystem3D::create(const std::string& filePath) {
    PSParticleSystem3D* system = create();
    return system->initWithFilePath(filePath) ? system : nullptr;
}

PSParticleSystem3D* PSParticleSystem3D::create(const std::string& filePath, const std::string& materialPath) {
    PSParticleSystem3D* system = create();
    return system->initWithFilePathAndMaterialPath(filePath, materialPath) ? system : nullptr;
}

bool PSParticleSystem3D::initWithFilePath(const std::string& filePath) {
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(filePath);
    const std::string folder = folderOf(fullPath);
    const std::string above = folderOf(folder.substr(0, folder.size() - 1));
    PSMaterialCache::getInstance()->loadMaterialsFromSearchPaths(above + "materials");
    return initSystem(fullPath);
}

bool PSParticleSystem3D::initWithFilePathAndMaterialPath(const std::string& filePath, const std::string& materialPath) {
    FileUtils* files = FileUtils::getInstance();
    const bool hasMaterials = PSMaterialCache::getInstance()->loadMaterials(files->fullPathForFilename(materialPath));
    if (!hasMaterials && !materialPath.empty()) {
        logError("ERROR: ParticleSystem3D can't load the materials %s", materialPath.c_str());
    }
    return initSystem(files->fullPathForFilename(filePath));
}

bool PSParticleSystem3D::initSystem(const std::string& fullPath) {
    bool isFirstCompile;
    const PSAbstractNode::List* statements = PSScriptCompiler::getInstance()->compile(fullPath, isFirstCompile);
    if (!statements) return false;
    PSParticleSystem3DTranslator translator(*this, _textureFolder.empty() ? folderOf(fullPath) : _textureFolder);
    for (const auto& block : *statements) translator.translate(*block);
    // A brace too few, or some other file altogether.
    return !_name.empty();
}

void PSParticleSystem3D::setTextureFolder(const std::string& folder) {
    _textureFolder = folder.empty() || folder.ends_with('/') ? folder : folder + '/';
}

PSParticleSystem3D* PSParticleSystem3D::clone() const {
    PSParticleSystem3D* copy = create();
    copyAttributesTo(*copy);
    forEachSubsystem([&](const auto& child) { copy->addChild(child.clone()); });
    return copy;
}

void PSParticleSystem3D::copyAttributesTo(PSParticleSystem3D& copy) const {
    copy.setName(_name);
    copy.setCameraMask(_cameraMask);
    copy.setParticleQuota(getParticleQuota());
    copy.setBlendFunc(getBlendFunc());
    copy.setKeepLocal(isKeepLocal());
    copy.setEnabled(isEnabled());
    copy.setUseOldTexture(isUseOldTexture());
    copy.setOpacityModifyRGB(isOpacityModifyRGB());
    copy._settings = _settings;
    copy._markedForEmission = _markedForEmission;

    if (_render) copy.setRender(PSRenderManager::getInstance().clone(*getRender()));
    for (const auto& emitter : _emitters) copy.addEmitter(PSEmitterManager::getInstance().clone(*emitter));
    for (const auto& observer : _observers) copy.addObserver(PSObserverManager::getInstance().clone(*observer));
    for (const auto& behaviour : _behaviourTemplates) {
        copy.addBehaviourTemplate(PSBehaviourManager::getInstance().clone(*behaviour));
    }
    forEachAffector([&](const PSAffector& affector) {
        auto twin = PSAffectorManager::getInstance().clone(affector);
        twin->mass = 1;  // Scripts are tuned to copies that have no mass of their own.
        copy.addAffector(std::move(twin));
    });
}

// --- Running ---

void PSParticleSystem3D::startParticleSystem() {
    forceStopParticleSystem();
    notifyStart();
    scheduleUpdate();
    PSTemplateMarker::markTechniquesOf(*this);
    forEachSubsystem([](auto& child) { child.startParticleSystem(); });
}

void PSParticleSystem3D::notifyStart() {
    _state = State::RUNNING;
    _hasEmitted = false;
    _timeElapsedSinceStart = 0;
    if (_render) _render->notifyStart();
    for (const auto& observer : _observers) observer->notifyStart();
    for (const auto& emitter : _emitters) emitter->notifyStart();
    forEachAffector([](PSAffector& affector) { affector.onSystemStart(); });
}

void PSParticleSystem3D::stopParticleSystem() {
    _state = State::STOP;
    forEachSubsystem([](auto& child) { child.stopParticleSystem(); });
}

void PSParticleSystem3D::forceStopParticleSystem() {
    if (_render) _render->notifyStop();
    for (const auto& observer : _observers) observer->notifyStop();
    for (const auto& emitter : _emitters) emitter->notifyStop();
    forEachAffector([](PSAffector& affector) { affector.onSystemStop(); });
    unscheduleUpdate();
    _pendingDelta.reset();
    unPrepared();
}

void PSParticleSystem3D::pauseParticleSystem() {
    if (_state == State::RUNNING) {
        for (const auto& emitter : _emitters) emitter->notifyPause();
        forEachAffector([](PSAffector& affector) { affector.onSystemPause(); });
        _state = State::PAUSE;
    }
    forEachSubsystem([](auto& child) { child.pauseParticleSystem(); });
}

void PSParticleSystem3D::resumeParticleSystem() {
    if (_state == State::PAUSE) {
        for (const auto& emitter : _emitters) emitter->notifyResume();
        forEachAffector([](PSAffector& affector) { affector.onSystemResume(); });
        _state = State::RUNNING;
    }
    forEachSubsystem([](auto& child) { child.resumeParticleSystem(); });
}

void PSParticleSystem3D::setPlaySpeed(float speed) {
    _playSpeed = speed;
    forEachSubsystem([&](auto& child) { child.setPlaySpeed(speed); });
}

/// Whoever leaves a scene loses its updates. One that had none to come gives them up again in the first.
void PSParticleSystem3D::onEnter() {
    ParticleSystem3D::onEnter();
    scheduleUpdate();
}

void PSParticleSystem3D::update(float dt) {
    if (!isEnabled() || _markedForEmission || _state == State::PAUSE) return;
    // The children's particles count: those that are kept local need to be told how this one moves.
    if (_state == State::STOP && !hasParticles()) return forceStopParticleSystem();
    const bool endIsAwaited = _parent && (hasFinishTarget() || isAutoRemoveOnFinish());
    if (_state == State::RUNNING && endIsAwaited && hasFinished()) return finish();
    _pendingDelta = dt * _playSpeed;
}

bool PSParticleSystem3D::hasParticles() const {
    int count = getAliveParticleCount();
    forEachSubsystem([&](const auto& child) { count += child.getAliveParticleCount(); });
    return count > 0;
}

bool PSParticleSystem3D::hasFinished() const {
    bool emitted = _hasEmitted;
    forEachSubsystem([&](const auto& child) { emitted |= child._hasEmitted; });
    return emitted && !willEmit() && !hasParticles() && !isRepeat("");
}

bool PSParticleSystem3D::willEmit() const {
    // A template rests, and so do the emitters that only its particles carry.
    if (!isEnabled() || _markedForEmission || _state == State::STOP) return false;
    bool will = std::ranges::any_of(_emitters, [](const auto& emitter) {
        return emitter->isEnabled() && !emitter->markedForEmission && !emitter->hasRunOut();
    });
    forEachSubsystem([&](const auto& child) { will |= child.willEmit(); });
    return will;
}

void PSParticleSystem3D::finish() {
    // Before the target is told, so that it can start the system again.
    stopParticleSystem();
    reportFinish(*this, [this] { return _state == State::STOP; });
}

// --- Parts ---

void PSParticleSystem3D::addEmitter(std::unique_ptr<PSEmitter> emitter) {
    if (emitter) _emitters.emplace_back(std::move(emitter))->particleSystem = this;
}

void PSParticleSystem3D::addAffector(std::unique_ptr<PSAffector> affector) {
    ParticleSystem3D::addAffector(std::move(affector));
}

void PSParticleSystem3D::addObserver(std::unique_ptr<PSObserver> observer) {
    if (observer) _observers.emplace_back(std::move(observer))->particleSystem = this;
}

void PSParticleSystem3D::addBehaviourTemplate(std::unique_ptr<PSBehaviour> behaviour) {
    if (behaviour) _behaviourTemplates.push_back(std::move(behaviour));
}

void PSParticleSystem3D::setRender(std::unique_ptr<PSRender> render) {
    unPrepared();
    ParticleSystem3D::setRender(std::move(render));
}

PSRender* PSParticleSystem3D::getRender() const {
    return static_cast<PSRender*>(_render.get());
}

template <typename Part, typename Base>
static Part* firstNamed(const std::vector<std::unique_ptr<Base>>& parts, const std::string& name) {
    for (const auto& candidate : parts) {
        if (auto* part = static_cast<Part*>(candidate.get()); part->name == name) return part;
    }
    return nullptr;
}

PSEmitter* PSParticleSystem3D::getEmitter(const std::string& name) const {
    return firstNamed<PSEmitter>(_emitters, name);
}

PSAffector* PSParticleSystem3D::getAffector(const std::string& name) const {
    return firstNamed<PSAffector>(_affectors, name);
}

PSObserver* PSParticleSystem3D::getObserver(const std::string& name) const {
    return firstNamed<PSObserver>(_observers, name);
}

void PSParticleSystem3D::removeAllEmitter() {
    clearAllParticles();
    _emitters.clear();
}

void PSParticleSystem3D::removeAllObserver() {
    _observers.clear();
}

void PSParticleSystem3D::removeAllListener() {
    while (!_listeners.empty()) _listeners.back()->listenTo(nullptr);
}

void PSParticleSystem3D::setParent(Node* parent) {
    ParticleSystem3D::setParent(parent);
    _parentIsSystem = dynamic_cast<PSParticleSystem3D*>(parent);
}

PSParticleSystem3D* PSParticleSystem3D::getParentParticleSystem() const {
    if (_carrier) return _carrier->getParentParticleSystem();
    return _parentIsSystem ? static_cast<PSParticleSystem3D*>(_parent) : nullptr;
}

PSParticleSystem3D* PSParticleSystem3D::findTechnique(const std::string& name) const {
    const PSParticleSystem3D* parent = getParentParticleSystem();
    PSParticleSystem3D* found = nullptr;
    if (!parent) return nullptr;
    parent->forEachSubsystem([&](auto& technique) {
        if (!found && technique.getName() == name) found = &technique;
    });
    return found;
}

// --- Steering ---

static bool answersTo(const PSEmitter& emitter, const std::string& name) {
    return name.empty() || emitter.name == name;
}

void PSParticleSystem3D::setEmitterParam(const std::string& emitterName, const std::string& paramName,
                                         const Vec4& value) {
    const Vec3 point(value.x, value.y, value.z);
    for (const auto& emitter : _emitters) {
        if (!answersTo(*emitter, emitterName)) continue;
        if (paramName == "colour") emitter->particleColour = value;
        if (paramName == "position") emitter->position = point;
        if (auto* line = dynamic_cast<PSLineEmitter*>(emitter.get()); line && paramName == "end") line->end = point;
    }
    forEachSubsystem([&](auto& child) { child.setEmitterParam(emitterName, paramName, value); });
}

bool PSParticleSystem3D::isRepeat(const std::string& emitterName) const {
    bool repeats = false;
    for (const auto& emitter : _emitters) repeats |= answersTo(*emitter, emitterName) && emitter->repeatDelay;
    forEachSubsystem([&](const auto& child) { repeats |= child.isRepeat(emitterName); });
    return repeats;
}

// --- Drawing ---

void PSParticleSystem3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!isEnabled()) return;
    ParticleSystem3D::draw(renderer, transform, flags);
    forEachCarrier(_emittedSystemParticlePool,
                   [&](const PSParticle3D& carrier) { carrier.carriedSystem->draw(renderer, transform, flags); });
}

void PSParticleSystem3D::enableCheckAABBVisible(bool check) {
    if (_render) _render->enableCheckAABBVisible(check);
    forEachFollower([&](auto& follower) { follower.enableCheckAABBVisible(check); });
}

void PSParticleSystem3D::addPostEffectFlag(uint16_t flags) {
    if (_render) _render->enableRenderFlags(flags);
    forEachFollower([&](auto& follower) { follower.addPostEffectFlag(flags); });
}

void PSParticleSystem3D::removePostEffectFlag(uint16_t flags) {
    if (_render) _render->disableRenderFlags(flags);
    forEachFollower([&](auto& follower) { follower.removePostEffectFlag(flags); });
}

void PSParticleSystem3D::setGlobalZOrder(float z) {
    ParticleSystem3D::setGlobalZOrder(z);
    for (const auto& carried : _carriedSystems) carried->setGlobalZOrder(z);
}

void PSParticleSystem3D::setCameraMask(unsigned short mask, bool applyChildren) {
    ParticleSystem3D::setCameraMask(mask, applyChildren);
    for (const auto& carried : _carriedSystems) carried->setCameraMask(mask);
}

void PSParticleSystem3D::setCameraDepthKey(uint32_t key, bool recursive) {
    ParticleSystem3D::setCameraDepthKey(key, recursive);
    for (const auto& carried : _carriedSystems) carried->setCameraDepthKey(key, false);
}

void PSParticleSystem3D::updateColor() {
    const Color3B color = _displayedColor;
    if (_render) _render->setDisplayColor(Vec4(color.r, color.g, color.b, _displayedOpacity) / 255);
    forEachFollower([&](auto& follower) {
        follower.setColor(color);
        follower.setOpacity(_displayedOpacity);
    });
}

}  // namespace engine
