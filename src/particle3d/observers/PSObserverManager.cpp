#include "particle3d/observers/PSOnClearObserver.h"
#include "particle3d/observers/PSOnCountObserver.h"
#include "particle3d/observers/PSOnEventFlagObserver.h"
#include "particle3d/observers/PSOnPositionObserver.h"
#include "particle3d/observers/PSOnQuotaObserver.h"
#include "particle3d/observers/PSOnRandomObserver.h"
#include "particle3d/observers/PSOnTimeObserver.h"
#include "particle3d/observers/PSOnVelocityObserver.h"
#include "particle3d/script/PSManager.h"

namespace engine {

using ObserverKeyword = PSKeyword<PSObserver>;

static constexpr ObserverKeyword commonObserverKeywords[] = {
    keyword<&PSObserver::setEnabled>("enabled"),
    keyword<&PSObserver::particleTypeToObserve>("observe_particle_type"),
    keyword<&PSObserver::observeInterval>("observe_interval"),
    keyword<&PSObserver::observeUntilEvent>("observe_until_event"),
};
static constexpr ObserverKeyword countKeywords[] = {keyword<&PSOnCountObserver::countThreshold>("count_threshold")};
static constexpr ObserverKeyword eventFlagKeywords[] = {keyword<&PSOnEventFlagObserver::eventFlag>("event_flag")};
static constexpr ObserverKeyword positionObserverKeywords[] = {
    keyword<&PSOnPositionObserver::x>("position_x"),
    keyword<&PSOnPositionObserver::y>("position_y"),
    keyword<&PSOnPositionObserver::z>("position_z"),
};
static constexpr ObserverKeyword randomObserverKeywords[] = {
    keyword<&PSOnRandomObserver::randomThreshold>("random_threshold")};
static constexpr ObserverKeyword timeKeywords[] = {
    keyword<&PSOnTimeObserver::threshold>("on_time"),
    keyword<&PSOnTimeObserver::sinceStartSystem>("since_start_system"),
};
static constexpr ObserverKeyword velocityKeywords[] = {
    keyword<&PSOnVelocityObserver::velocityThreshold>("velocity_threshold")};

static constexpr PSObserverManager::Kind observerKinds[] = {
    PSObserverManager::kind<PSOnClearObserver>("OnClear"),
    PSObserverManager::kind<PSOnCollisionObserver>("OnCollision"),
    PSObserverManager::kind<PSOnCountObserver>("OnCount", countKeywords),
    PSObserverManager::kind<PSOnEmissionObserver>("OnEmission"),
    PSObserverManager::kind<PSOnEventFlagObserver>("OnEventFlag", eventFlagKeywords),
    PSObserverManager::kind<PSOnExpireObserver>("OnExpire"),
    PSObserverManager::kind<PSOnPositionObserver>("OnPosition", positionObserverKeywords),
    PSObserverManager::kind<PSOnQuotaObserver>("OnQuota"),
    PSObserverManager::kind<PSOnRandomObserver>("OnRandom", randomObserverKeywords),
    PSObserverManager::kind<PSOnTimeObserver>("OnTime", timeKeywords),
    PSObserverManager::kind<PSOnVelocityObserver>("OnVelocity", velocityKeywords),
};

template <>
const PSObserverManager& PSObserverManager::getInstance() {
    static constexpr PSObserverManager manager(observerKinds, commonObserverKeywords);
    return manager;
}

}  // namespace engine
