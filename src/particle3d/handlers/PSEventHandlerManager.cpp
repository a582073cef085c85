#include "particle3d/handlers/PSDoAffectorEventHandler.h"
#include "particle3d/handlers/PSDoEnableComponentEventHandler.h"
#include "particle3d/handlers/PSDoExpireEventHandler.h"
#include "particle3d/handlers/PSDoFreezeEventHandler.h"
#include "particle3d/handlers/PSDoPlacementParticleEventHandler.h"
#include "particle3d/handlers/PSDoScaleEventHandler.h"
#include "particle3d/handlers/PSDoStopSystemEventHandler.h"
#include "particle3d/script/PSManager.h"

namespace engine {

using HandlerKeyword = PSKeyword<PSEventHandler>;
using Placement = PSDoPlacementParticleEventHandler;

static constexpr HandlerKeyword affectorKeywords[] = {
    keyword<&PSDoAffectorEventHandler::affectorName>("force_affector"),
    keyword<&PSDoAffectorEventHandler::prePost>("pre_post"),
};

static const char* setComponent(PSDoEnableComponentEventHandler& handler, const PSValues& words) {
    constexpr auto expected =
        "emitter_component, affector_component, observer_component or technique_component, a name, and true or false";
    if (words.size() != 3) return expected;
    readWord(words[1], handler.componentName);
    readWord(words[2], handler.enabled);
    return readWord(words[0], handler.componentType) ? nullptr : expected;
}

static constexpr HandlerKeyword enableComponentKeywords[] = {keyword<setComponent>("enable_component")};

static constexpr HandlerKeyword placementKeywords[] = {
    keyword<&Placement::forceEmitterName>("force_emitter"),
    keyword<&Placement::numberOfParticles>("number_of_particles"),
    keyword<&Placement::inheritPosition>("inherit_position"),
    keyword<&Placement::inheritDirection>("inherit_direction"),
    keyword<&Placement::inheritOrientation>("inherit_orientation"),
    keyword<&Placement::inheritTimeToLive>("inherit_time_to_live"),
    keyword<&Placement::inheritMass>("inherit_mass"),
    keyword<&Placement::inheritTextureCoordinate>("inherit_texture_coord"),
    keyword<&Placement::inheritColour>("inherit_colour"),
    keyword<&Placement::inheritParticleWidth>("inherit_width"),
    keyword<&Placement::inheritParticleHeight>("inherit_height"),
    keyword<&Placement::inheritParticleDepth>("inherit_depth"),
};

static const char* setScaleType(PSDoScaleEventHandler& handler, const std::string& word) {
    const bool isVelocity = word == "velocity" || word == "st_velocity";
    if (!isVelocity && word != "time_to_live" && word != "st_time_to_live") return "time_to_live or velocity";
    handler.scaleType = isVelocity ? PSDoScaleEventHandler::VELOCITY : PSDoScaleEventHandler::TIME_TO_LIVE;
    return nullptr;
}

static constexpr HandlerKeyword scaleHandlerKeywords[] = {
    keyword<&PSDoScaleEventHandler::scaleFraction>("scale_fraction"),
    keyword<setScaleType>("scale_type"),
};

static constexpr PSEventHandlerManager::Kind handlerKinds[] = {
    PSEventHandlerManager::kind<PSDoAffectorEventHandler>("DoAffector", affectorKeywords),
    PSEventHandlerManager::kind<PSDoEnableComponentEventHandler>("DoEnableComponent", enableComponentKeywords),
    PSEventHandlerManager::kind<PSDoExpireEventHandler>("DoExpire"),
    PSEventHandlerManager::kind<PSDoFreezeEventHandler>("DoFreeze"),
    PSEventHandlerManager::kind<Placement>("DoPlacementParticle", placementKeywords),
    PSEventHandlerManager::kind<PSDoScaleEventHandler>("DoScale", scaleHandlerKeywords),
    PSEventHandlerManager::kind<PSDoStopSystemEventHandler>("DoStopSystem"),
};

template <>
const PSEventHandlerManager& PSEventHandlerManager::getInstance() {
    static constexpr PSEventHandlerManager manager(handlerKinds);
    return manager;
}

}  // namespace engine
