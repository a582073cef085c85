#include "particle3d/renderers/PSBeamRender.h"
#include "particle3d/renderers/PSParticle3DBoxRender.h"
#include "particle3d/renderers/PSParticle3DModelRender.h"
#include "particle3d/renderers/PSParticle3DQuadRender.h"
#include "particle3d/renderers/PSRibbonTrailRender.h"
#include "particle3d/renderers/PSSphereRender.h"
#include "particle3d/script/PSManager.h"

namespace engine {

using RenderKeyword = PSKeyword<PSRender>;

static constexpr RenderKeyword billboardKeywords[] = {
    keyword<&PSParticle3DQuadRender::billboardType>("billboard_type"),
    keyword<&PSParticle3DQuadRender::billboardOrigin>("billboard_origin"),
    keyword<&PSParticle3DQuadRender::rotationType>("billboard_rotation_type"),
    keyword<&PSParticle3DQuadRender::commonDirection>("common_direction"),
    keyword<&PSParticle3DQuadRender::commonUpVector>("common_up_vector"),
    keyword<&PSParticle3DQuadRender::setTextureCoordsRows>("texture_coords_rows"),
    keyword<&PSParticle3DQuadRender::setTextureCoordsColumns>("texture_coords_columns"),
};

static constexpr RenderKeyword entityKeywords[] = {
    keyword<[](PSParticle3DModelRender& r, const std::string& name) { r.models.modelFile = name; }>("mesh_name"),
};

static constexpr RenderKeyword beamKeywords[] = {
    keyword<&PSBeamRender::maxChainElements>("max_elements", "beam_max_elements"),
    keyword<&PSBeamRender::useVertexColours>("use_vertex_colours", "beam_vertex_colours"),
    keyword<&PSBeamRender::updateInterval>("update_interval", "beam_update_interval"),
    keyword<&PSBeamRender::deviation>("beam_deviation"),
    keyword<&PSBeamRender::setNumberOfSegments>("number_of_segments", "beam_number_segments"),
    keyword<&PSBeamRender::jump>("beam_jump_segments"),
    keyword<&PSBeamRender::texCoordDirection>("beam_texcoord_direction"),
};

static constexpr RenderKeyword trailKeywords[] = {
    keyword<&PSRibbonTrailRender::maxChainElements>("max_elements", "ribbontrail_max_elements"),
    keyword<&PSRibbonTrailRender::useVertexColours>("use_vertex_colours", "ribbontrail_vertex_colours"),
    keyword<&PSRibbonTrailRender::trailLength>("ribbontrail_length"),
    keyword<&PSRibbonTrailRender::trailWidth>("ribbontrail_width"),
    keyword<&PSRibbonTrailRender::randomInitialColour>("random_initial_colour", "ribbontrail_random_initial_colour"),
    keyword<&PSRibbonTrailRender::initialColour>("initial_colour", "ribbontrail_initial_colour"),
    keyword<&PSRibbonTrailRender::colourChange>("colour_change", "ribbontrail_colour_change"),
};

static constexpr PSRenderManager::Kind renderKinds[] = {
    PSRenderManager::kind<PSBeamRender>("Beam", beamKeywords),
    PSRenderManager::kind<PSParticle3DQuadRender>("Billboard", billboardKeywords),
    PSRenderManager::kind<PSParticle3DBoxRender>("Box"),
    PSRenderManager::kind<PSParticle3DModelRender>("Entity", entityKeywords),
    PSRenderManager::kind<PSRibbonTrailRender>("RibbonTrail", trailKeywords),
    PSRenderManager::kind<PSSphereRender>("Sphere"),
};

template <>
const PSRenderManager& PSRenderManager::getInstance() {
    static constexpr PSRenderManager manager(renderKinds);
    return manager;
}

}  // namespace engine
