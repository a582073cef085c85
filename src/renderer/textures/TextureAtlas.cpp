#include "renderer/textures/TextureAtlas.h"

#include <algorithm>

#include "base/Configuration.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/vertexLayout.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

static constexpr ssize_t mostQuads = 16384;

TextureAtlas* TextureAtlas::create(Texture2D* texture, ssize_t capacity) {
    return autoreleased(new TextureAtlas, &TextureAtlas::initWithTexture, texture, capacity);
}

TextureAtlas* TextureAtlas::createWithFile(const std::string& file, ssize_t capacity) {
    return autoreleased(new TextureAtlas, &TextureAtlas::initWithFile, file, capacity);
}

bool TextureAtlas::initWithFile(const std::string& file, ssize_t capacity) {
    Texture2D* texture = TextureCache::getInstance()->addImage(file);
    if (texture) return initWithTexture(texture, capacity);
    logDebug("Engine: Could not open file: %s", file.c_str());
    return false;
}

bool TextureAtlas::initWithTexture(Texture2D* texture, ssize_t capacity) {
    _texture = texture;
    if (!resizeCapacity(std::max<ssize_t>(capacity, 0))) return false;
    setupBuffers();
    return true;
}

TextureAtlas::~TextureAtlas() {
    if (!_vertexBuffer) return;
    glDeleteBuffers(1, &_vertexBuffer);
    glDeleteBuffers(1, &_indexBuffer);
    if (_vertexArray) GLStateCache::deleteVAO(_vertexArray);
}

std::string TextureAtlas::getDescription() const {
    return "<TextureAtlas | totalQuads = " + std::to_string(_totalQuads) + ">";
}

// --- Quads ---

TexturedQuad* TextureAtlas::getQuads() {
    _dirty = true;
    return _quads.data();
}

void TextureAtlas::updateQuad(const TexturedQuad& quad, ssize_t index) {
    if (index < 0 || index >= getCapacity()) return;
    _quads[index] = quad;
    _totalQuads = std::max(_totalQuads, index + 1);
    _dirty = true;
}

void TextureAtlas::insertQuad(const TexturedQuad& quad, ssize_t index) {
    if (index < 0 || index >= getCapacity() || _totalQuads >= getCapacity()) return;
    const auto quads = _quads.begin();
    if (index < _totalQuads) std::move_backward(quads + index, quads + _totalQuads, quads + _totalQuads + 1);
    ++_totalQuads;
    _quads[index] = quad;
    _dirty = true;
}

void TextureAtlas::removeQuadsAtIndex(ssize_t index, ssize_t amount) {
    if (index < 0 || index >= _totalQuads) return;
    amount = std::clamp<ssize_t>(amount, 0, _totalQuads - index);
    const auto quads = _quads.begin();
    std::move(quads + index + amount, quads + _totalQuads, quads + index);
    _totalQuads -= amount;
    _dirty = true;
}

void TextureAtlas::increaseTotalQuadsWith(ssize_t amount) {
    _totalQuads = std::min(_totalQuads + amount, getCapacity());
}

void TextureAtlas::moveQuadsFromIndex(ssize_t oldIndex, ssize_t amount, ssize_t newIndex) {
    const ssize_t end = std::max(oldIndex, newIndex) + amount;
    if (oldIndex == newIndex || std::min(oldIndex, newIndex) < 0 || amount < 0 || end > getCapacity()) return;
    const auto quads = _quads.begin();
    if (oldIndex < newIndex) {
        std::rotate(quads + oldIndex, quads + oldIndex + amount, quads + newIndex + amount);
    } else {
        std::rotate(quads + newIndex, quads + oldIndex, quads + oldIndex + amount);
    }
    _dirty = true;
}

void TextureAtlas::shiftQuadsFromIndex(ssize_t oldIndex, ssize_t newIndex) {
    const ssize_t count = std::min(_totalQuads - oldIndex, getCapacity() - newIndex);
    if (oldIndex < 0 || newIndex < 0 || count <= 0) return;
    const auto quads = _quads.begin();
    if (newIndex > oldIndex) {
        std::move_backward(quads + oldIndex, quads + oldIndex + count, quads + newIndex + count);
    } else {
        std::move(quads + oldIndex, quads + oldIndex + count, quads + newIndex);
    }
}

void TextureAtlas::fillWithEmptyQuadsFromIndex(ssize_t index, ssize_t amount) {
    if (index < 0 || index >= getCapacity()) return;
    std::fill_n(_quads.begin() + index, std::min(amount, getCapacity() - index), TexturedQuad());
}

bool TextureAtlas::resizeCapacity(ssize_t capacity) {
    if (capacity == getCapacity()) return true;
    if (capacity < 0 || capacity > mostQuads) {
        logDebug("engine: WARNING: Not enough memory to resize the atlas");
        return false;
    }
    _quads.resize(capacity);
    _totalQuads = std::min(_totalQuads, capacity);
    if (_indexBuffer) uploadIndices();
    _dirty = true;
    return true;
}

// --- Drawing ---

void TextureAtlas::uploadIndices() {
    std::vector<uint16_t> indices;
    indices.reserve(_quads.size() * 6);
    for (size_t quad = 0; quad < _quads.size(); ++quad) {
        for (const int corner : {0, 1, 2, 3, 2, 1}) indices.push_back(static_cast<uint16_t>(quad * 4 + corner));
    }
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint16_t)), indices.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

void TextureAtlas::setupBuffers() {
    requireMainThread();
    glGenBuffers(1, &_vertexBuffer);
    glGenBuffers(1, &_indexBuffer);
    uploadIndices();
    if (!Configuration::getInstance()->supportsShareableVAO()) return;
    glGenVertexArrays(1, &_vertexArray);
    GLStateCache::bindVAO(_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    for (unsigned slot = 0; slot < 3; ++slot) glEnableVertexAttribArray(slot);
    setTexturedVertexPointers();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    checkGLError();
}

void TextureAtlas::drawNumberOfQuads(ssize_t count, ssize_t start) {
    count = std::min(count, _totalQuads - start);
    if (count <= 0 || start < 0) return;
    if (_texture) GLStateCache::bindTexture2D(_texture->getName());

    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    if (_dirty) {
        glBufferData(GL_ARRAY_BUFFER, _totalQuads * static_cast<GLsizeiptr>(sizeof(TexturedQuad)), _quads.data(),
                     GL_DYNAMIC_DRAW);
        _dirty = false;
    }
    if (_vertexArray) {
        GLStateCache::bindVAO(_vertexArray);
    } else {
        GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
        setTexturedVertexPointers();
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    }
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(start * 6 * sizeof(uint16_t)));
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    Renderer::getCurrent()->countDraw(count * 6);
    checkGLError();
}

}  // namespace engine
