#pragma once

#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/buffers/TexturedVertex.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

/// One texture and many quads of it, drawn in one go. The quads reach the card at the next draw after a change.
class TextureAtlas : public Ref {
public:
    static TextureAtlas* create(Texture2D* texture, ssize_t capacity);
    static TextureAtlas* createWithFile(const std::string& file, ssize_t capacity);
    bool initWithTexture(Texture2D* texture, ssize_t capacity);
    bool initWithFile(const std::string& file, ssize_t capacity);
    ~TextureAtlas() override;
    std::string getDescription() const;

    ssize_t getTotalQuads() const { return _totalQuads; }
    ssize_t getCapacity() const { return static_cast<ssize_t>(_quads.size()); }
    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture) { _texture = texture; }
    /// To write into: they are sent anew.
    TexturedQuad* getQuads();

    // Quads at or beyond the capacity are left out: grow the atlas first.
    void updateQuad(const TexturedQuad& quad, ssize_t index);
    void insertQuad(const TexturedQuad& quad, ssize_t index);
    void removeQuadAtIndex(ssize_t index) { removeQuadsAtIndex(index, 1); }
    void removeQuadsAtIndex(ssize_t index, ssize_t amount);
    void removeAllQuads() { _totalQuads = 0; }
    /// The caller writes the new quads through getQuads.
    void increaseTotalQuadsWith(ssize_t amount);
    void moveQuadsFromIndex(ssize_t oldIndex, ssize_t amount, ssize_t newIndex);
    /// Moves the quads from the old index to the end, so that they start at the new one.
    void shiftQuadsFromIndex(ssize_t oldIndex, ssize_t newIndex);
    void fillWithEmptyQuadsFromIndex(ssize_t index, ssize_t amount);
    /// False for more quads than 16-bit indices reach.
    bool resizeCapacity(ssize_t capacity);

    void drawQuads() { drawNumberOfQuads(_totalQuads, 0); }
    void drawNumberOfQuads(ssize_t count, ssize_t start);

private:
    void setupBuffers();
    void uploadIndices();

    std::vector<TexturedQuad> _quads;
    ssize_t _totalQuads = 0;
    RefPtr<Texture2D> _texture;
    unsigned _vertexArray = 0;
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    bool _dirty = true;
};

}  // namespace engine
