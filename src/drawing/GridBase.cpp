#include "drawing/GridBase.h"

#include "renderer/GLStateCache.h"
#include "renderer/commands/QueueStateGuard.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"

namespace engine {

static constexpr size_t mostVertices = 65536;

static RefPtr<Texture2D> makeWindowTexture() {
    const Size size = Director::getInstance()->getWinSizeInPixels();
    if (size.width < 1 || size.height < 1) return nullptr;
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(nullptr, 0, PixelFormat::RGBA8888, static_cast<int>(size.width),
                          static_cast<int>(size.height), size);
    return texture;
}

bool GridBase::initWithSize(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect) {
    const auto fits = [](float cells) { return cells >= 1 && cells <= mostVertices; };
    if (!fits(gridSize.width) || !fits(gridSize.height)) return false;
    _columns = static_cast<int>(gridSize.width);
    _rows = static_cast<int>(gridSize.height);
    if (countVertices() > mostVertices) return false;

    _texture = texture ? RefPtr<Texture2D>(texture) : makeWindowTexture();
    if (!_grabber.grab(_texture)) return false;
    _textureFlipped = flipped;
    _gridRect = rect.equals(Rect::ZERO) ? Rect(Vec2::ZERO, _texture->getContentSize()) : rect;
    _step = {_gridRect.size.width / static_cast<float>(_columns), _gridRect.size.height / static_cast<float>(_rows)};
    calculateVertexPoints();
    return true;
}

// --- The mesh ---

void GridBase::setTextureFlipped(bool flipped) {
    if (_textureFlipped == flipped) return;
    _textureFlipped = flipped;
    calculateVertexPoints();
}

void GridBase::calculateVertexPoints() {
    _vertices.clear();
    _textureCoordinates.clear();
    _indices.clear();
    buildMesh();
    _originalVertices = _vertices;
}

void GridBase::addVertex(int column, int row) {
    const Vec2 point = _gridRect.origin + Vec2(static_cast<float>(column) * _step.x, static_cast<float>(row) * _step.y);
    _vertices.emplace_back(point.x, point.y, 0);
    const Vec2 pixel = point * Director::getInstance()->getContentScaleFactor();
    const float up = _textureFlipped ? _texture->getContentSizeInPixels().height - pixel.y : pixel.y;
    _textureCoordinates.emplace_back(pixel.x / static_cast<float>(_texture->getPixelsWide()),
                                     up / static_cast<float>(_texture->getPixelsHigh()));
}

void GridBase::reuse() {
    if (_reuseCount <= 0) return;
    _originalVertices = _vertices;
    --_reuseCount;
}

// --- Drawing ---

void GridBase::set2DProjection() {
    Director* director = Director::getInstance();
    Mat4 flat;
    Mat4::createOrthographicOffCenter(0, director->getWinSize().width, 0, director->getWinSize().height, -1, 1, &flat);
    director->loadMatrix(Director::MATRIX_STACK_PROJECTION, flat);
    director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, Mat4::IDENTITY);
}

void GridBase::beforeDraw() {
    Director::getInstance()->pushMatrix(Director::MATRIX_STACK_PROJECTION);
    Director::getInstance()->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    set2DProjection();
    _grabber.beforeRender();
}

void GridBase::afterDraw(Node*) {
    _grabber.afterRender();
    Director::getInstance()->popMatrix(Director::MATRIX_STACK_MODELVIEW);
    Director::getInstance()->popMatrix(Director::MATRIX_STACK_PROJECTION);
    if (!_indices.empty()) blit();
}

void GridBase::blit() {
    const QueueStateGuard guard;
    if (_needsDepthTestForBlit) setQueueState(true, true, true);
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_TEXTURE);
    program->use();
    program->setUniformsForBuiltins(Mat4::IDENTITY);  // What was caught is in world space.
    GLStateCache::blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    GLStateCache::bindTexture2D(_texture->getName());
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION | GLProgram::MASK_TEX_COORD);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 3, GL_FLOAT, GL_FALSE, 0, _vertices.data());
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, 0, _textureCoordinates.data());
    glDrawElements(GL_TRIANGLES, static_cast<int>(_indices.size()), GL_UNSIGNED_SHORT, _indices.data());
    Renderer::getCurrent()->countDraw(_indices.size());
}

}  // namespace engine
