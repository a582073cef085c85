#include "model/looks/ModelPainter.h"

#include <algorithm>
#include <utility>

#include "model/animation/Skeleton3D.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/looks/MaskedDraws.h"
#include "model/looks/Sprite3DMaterial.h"
#include "model/looks/meshTextures.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/gl.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"

namespace engine {

static Vec4 asVector(const Color4B& bytes) {
    const Color4F color(bytes);
    return {color.r, color.g, color.b, color.a};
}

static unsigned otherSide(unsigned side) {
    return side == GL_BACK ? GL_FRONT : side == GL_FRONT ? GL_BACK : side;
}

ModelPainter::ModelPainter() = default;
ModelPainter::~ModelPainter() = default;

// --- The model ---

void ModelPainter::paint(Renderer& renderer, const Subject& subject) {
    _renderer = &renderer;
    _subject = &subject;
    _usedDraws = 0;
    const Color3B& color = subject.node.getDisplayedColor();
    _color = subject.copies ? Vec4::ONE : asVector({color.r, color.g, color.b, subject.node.getDisplayedOpacity()});
    takeSurroundings();
    if (subject.copies) uploadCopies();
    orderMeshes();

    for (Mesh* mesh : _order) {
        if (renderer.renderingGlobalEffects) {
            if (subject.inView) paintShadow(*mesh, PASS_SHADOW_MAP);
            continue;
        }
        if (subject.inView) paintMesh(*mesh);
        if (_surroundings->planar) paintShadow(*mesh, PASS_PLANAR_SHADOW);
    }
    if (_silhouettes.empty()) return;
    const uint32_t depth = std::exchange(_silhouettesShowThrough, false) ? 0 : subject.node.getCameraDepthKey();
    MaskedDraws& outlines = MaskedDraws::queue(renderer, subject.node.getGlobalZOrder(), subject.flags, depth, true);
    outlines.shapes = std::exchange(_outlinedShapes, {});
    outlines.draws = std::exchange(_silhouettes, {});
}

void ModelPainter::takeSurroundings() {
    if (!_surroundings || _renderer->isTransientMode()) _surroundings = std::make_shared<ModelSurroundings>();
    if (_renderer->renderingGlobalEffects) return;
    // The models of particles stand in no scene.
    const Scene* scene = _subject->node.getScene();
    _surroundings->lights.collect(scene ? scene : Director::getInstance()->getRunningScene(), _subject->lightMask);
    if (const Camera* camera = Camera::getVisitingCamera()) {
        _surroundings->view = camera->getCachedViewMatrix();
        _surroundings->eye = Vec3(camera->getCachedWorldMatrix().m + 12);
    }
    _surroundings->planar = _subject->shadowCasting ? PlanarProjection::of(*_subject->shadowCasting) : std::nullopt;
}

void ModelPainter::uploadCopies() {
    const std::vector<MeshInstance>& instances = _subject->copies->instances;
    const int count = static_cast<int>(instances.size());
    if (!_instances || _instances->getVertexNumber() < count || _renderer->isTransientMode()) {
        _instances = VertexBuffer::create(sizeof(MeshInstance), count, GL_STREAM_DRAW);
    }
    _instances->updateVertices(instances.data(), count, 0);
}

/// All have the model's depth key, and the queues leave equal ones as they came.
void ModelPainter::orderMeshes() {
    _order.clear();
    _outlinedShapes.clear();
    for (Mesh* mesh : _subject->meshes) {
        if (mesh->isVisible()) _order.push_back(mesh);
    }
    const auto rank = [](const Mesh* mesh) { return std::pair(!mesh->look.priorDraw, mesh->look.secondDrawOrder); };
    if (!std::ranges::is_sorted(_order, {}, rank)) std::ranges::stable_sort(_order, {}, rank);
}

// --- The passes of a mesh ---

MeshDraw::States ModelPainter::statesOf(const Mesh& mesh) const {
    const MeshLook& look = mesh.look;
    const bool isFading = _subject->copies ? _subject->copies->areFading : _color.w < 1;
    // A script's program gives the colours as the picture has them; ours gives straight ones.
    const bool isPremultiplied = look.customEffect && look.texture && look.texture->hasPremultipliedAlpha();
    const BlendFunc usual = BlendFunc::ofPicture(isPremultiplied);

    MeshDraw::States states;
    states.blend = look.blend.value_or(look.transparent || isFading ? usual : BlendFunc::DISABLE);
    states.depthTest = look.depthTest && !(_subject->flags & RenderCommand::FLAG_NO_DEPTH_TEST);
    states.depthWrite = look.depthWrite.value_or(states.blend == BlendFunc::DISABLE);
    if (look.cullFace) states.culledSide = mesh.isMirrored() ? otherSide(look.cullFaceSide) : look.cullFaceSide;
    return states;
}

void ModelPainter::paintMesh(Mesh& mesh) {
    const MeshDraw::States states = statesOf(mesh);
    const Draws made = makeDraws(mesh, mesh.look.customEffect ? PASS_CUSTOM : PASS_COLOR, states);
    _colorDraws.assign(made.begin(), made.end());
    queue(_colorDraws);
    if (mesh.isReceiveShadow() && GlobalEffectManager::getInstance()->getPlanarLight()) {
        std::vector<RenderCommand*>& receivers = MaskedDraws::ofPlanarShadows(*_renderer).shapes;
        receivers.insert(receivers.end(), _colorDraws.begin(), _colorDraws.end());
    }
    if (mesh.look.overlay) paintOverlay(mesh, states);
    if (mesh.look.bloom || mesh.look.bloomMask) paintGlow(mesh, states);
    if (mesh.look.outline) paintOutline(mesh, states, _colorDraws);
}

void ModelPainter::paintOverlay(Mesh& mesh, const MeshDraw::States& states) {
    const MeshOverlay& overlay = *mesh.look.overlay;
    if (overlay.texture && !overlay.texture->getName()) return;
    const MeshDraw::States over{overlay.blend, states.depthTest, false, states.culledSide};
    const Draws draws = makeDraws(mesh, PASS_OVERLAY, over, mesh.look.overlayParams.color);
    for (MeshDraw* draw : draws) {
        draw->transparent = true;
        draw->depth = _subject->node.getCameraDepthKey();
    }
    queue(draws);
}

void ModelPainter::paintGlow(Mesh& mesh, const MeshDraw::States& states) {
    Bloom* bloom = PostProcessManager::getInstance()->getBloom(*_renderer);
    if (!bloom) return;
    if (mesh.look.bloomMask) {
        const MeshDraw::States hiding{.culledSide = states.culledSide};
        for (MeshDraw* draw : makeDraws(mesh, PASS_BLACK, hiding, Vec4::UNIT_W)) bloom->addMaskCommand(draw);
    }
    if (!mesh.look.bloom) return;
    for (MeshDraw* draw : makeDraws(mesh, _colorDraws.front()->pass, states)) {
        if (mesh.look.bloomMap) draw->texture = orWhite(mesh.look.bloomMap);
        bloom->addCommand(draw);
    }
}

void ModelPainter::paintOutline(Mesh& mesh, const MeshDraw::States& states, Draws shapes) {
    const MeshLook::Outline& outline = *mesh.look.outline;
    Vec4 color = asVector(outline.color);
    color.w *= _color.w;
    const BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    // The far side of the shell shows wherever the mesh's own depths don't hide it.
    const bool hasContours = outline.innerContours && states.depthTest && states.depthWrite;
    if (hasContours) {
        const unsigned nearSide = mesh.isMirrored() ? GL_BACK : GL_FRONT;
        const bool isSolid = color.w == 1 && states.blend == BlendFunc::DISABLE;
        queue(makeDraws(mesh, PASS_OUTLINE, {isSolid ? BlendFunc::DISABLE : blend, true, isSolid, nearSide}, color));
    }
    _outlinedShapes.insert(_outlinedShapes.end(), shapes.begin(), shapes.end());
    if (hasContours && outline.depthTest) return;
    const Draws draws = makeDraws(mesh, PASS_OUTLINE, {blend, outline.depthTest && states.depthTest, false, 0}, color);
    _silhouettes.insert(_silhouettes.end(), draws.begin(), draws.end());
    _silhouettesShowThrough |= !outline.depthTest;
}

void ModelPainter::paintShadow(Mesh& mesh, MeshPass pass) {
    if (pass == PASS_SHADOW_MAP) return queue(makeDraws(mesh, pass, {}));
    const MeshDraw::States blended{.blend = BlendFunc::ALPHA_NON_PREMULTIPLIED, .depthWrite = false};
    const Draws draws = makeDraws(mesh, pass, blended, GlobalEffectManager::getInstance()->getShadowColor());
    std::vector<RenderCommand*>& shadows = MaskedDraws::ofPlanarShadows(*_renderer).draws;
    shadows.insert(shadows.end(), draws.begin(), draws.end());
}

// --- Commands ---

ModelPainter::Draws ModelPainter::makeDraws(Mesh& mesh, MeshPass pass, const MeshDraw::States& states,
                                            const Vec4& flatColor) {
    const GlobalEffectManager& effects = *GlobalEffectManager::getInstance();
    const auto* shadow = mesh.isReceiveShadow() ? effects.getShadowTexture(mesh.getShadowLightMask()) : nullptr;
    const MeshShader shader = MeshShader::of(mesh, pass, _subject->copies, &_surroundings->lights, shadow);
    _made.clear();
    for (size_t piece = 0; piece < mesh.getGeometry().getPieces().size(); ++piece) {
        MeshDraw& draw = takeDraw(mesh);
        draw.material = &mesh.getMaterial(pass);
        draw.texture = orWhite(mesh.look.texture);
        draw.shadow = shadow;
        draw.pass = pass;
        draw.piece = piece;
        draw.shader = shader;
        draw.states = states;
        draw.flatColor = flatColor;
        draw.surroundings = _surroundings;
        draw.setDisplayColor(_color);
        placeDraw(draw, mesh);

        draw.transparent = states.blend != BlendFunc::DISABLE;
        const uint32_t first = draw.transparent || draw.noDepthTest ? UINT32_MAX : 0;
        draw.depth = mesh.look.priorDraw ? first : _subject->node.getCameraDepthKey();
        _made.push_back(&draw);
    }
    return _made;
}

MeshDraw& ModelPainter::takeDraw(Mesh& mesh) {
    if (_renderer->isTransientMode()) {
        auto* draw = new MeshDraw;
        _renderer->addTransientCommand(std::unique_ptr<RenderCommand>(draw), &mesh);
        draw->ownLook = std::make_unique<MeshLook>(mesh.look);
        draw->look = draw->ownLook.get();
        return *draw;
    }
    if (_usedDraws == _draws.size()) _draws.push_back(std::make_unique<MeshDraw>());
    MeshDraw& draw = *_draws[_usedDraws++];
    draw.look = &mesh.look;
    return draw;
}

static Mat4 matrixOfRows(const Vec4* rows) {
    return {rows[0].x, rows[0].y, rows[0].z, rows[0].w, rows[1].x, rows[1].y, rows[1].z, rows[1].w,
            rows[2].x, rows[2].y, rows[2].z, rows[2].w, 0,         0,         0,         1};
}

/// Gives it its triangles, and the matrices that move them.
void ModelPainter::placeDraw(MeshDraw& draw, const Mesh& mesh) {
    const MeshGeometry::Piece& piece = mesh.getGeometry().getPieces()[draw.piece];
    const Copies* copies = _subject->copies;
    const auto poses = copies ? std::span(copies->poses) : std::span(&_subject->pose, 1);
    draw.palette.resize(poses.size() * piece.joints.size() * 3);
    Vec4* rows = draw.palette.data();
    for (const Skeleton3D* pose : poses) rows = pose->writePalette(mesh.getSkin(), piece.joints, rows);
    if (copies) draw.bones.upload(draw.palette, piece.joints.size());
    draw.instances = _instances;
    draw.setInstanceData(copies ? _instances->getVBO() : 0, static_cast<int>(poses.size()));
    draw.setMatrixPalette(draw.palette.data());
    draw.setMatrixPaletteSize(copies ? 0 : static_cast<int>(draw.palette.size()));

    const bool isPlacedHere = !MeshShader::movesByJoints(mesh, draw.pass, copies);
    const Mat4 transform = isPlacedHere ? _subject->transform * matrixOfRows(draw.palette.data()) : _subject->transform;
    const bool isShadowMap = draw.pass == PASS_SHADOW_MAP;
    const IndexBuffer& indices = *piece.buffers->getIndexBuffer();
    draw.init(isShadowMap ? 0 : _subject->node.getGlobalZOrder(), draw.material,
              piece.buffers->getMeshVertexData()->getVertexBuffer()->getVBO(), indices.getVBO(), GL_TRIANGLES,
              GL_UNSIGNED_INT, indices.getIndexNumber(), transform, isShadowMap ? 0 : _subject->flags);
}

void ModelPainter::queue(Draws draws) {
    for (MeshDraw* draw : draws) _renderer->addCommand(draw);
}

}  // namespace engine
