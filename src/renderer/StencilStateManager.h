#pragma once

#include <cstdint>

namespace engine {

/// Clips drawings to a shape, by a bit of the stencil buffer. Nested clippings take the next bit each; a bit can also
/// be held over many frames, and nested clippings leave it out. With all eight bits in use a clipping has no effect.
///
/// To clip: onBeforeVisit, draw the shape, onAfterDrawStencil, draw the content, onAfterVisit.
class StencilStateManager {
public:
    StencilStateManager();
    ~StencilStateManager();
    StencilStateManager(const StencilStateManager&) = delete;
    StencilStateManager& operator=(const StencilStateManager&) = delete;

    /// Below 1, only those pixels of the shape count whose alpha is above it. The shape must then be drawn with
    /// ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV.
    void setAlphaThreshold(float threshold) { _alphaThreshold = threshold; }
    float getAlphaThreshold() const { return _alphaThreshold; }
    /// Shows what is outside of the shape.
    void setInverted(bool inverted) { _inverted = inverted; }
    bool isInverted() const { return _inverted; }

    void onBeforeVisit();
    void onAfterDrawStencil();
    void onAfterVisit();
    /// The first step of onBeforeVisit: takes the next bit that nobody holds, until onAfterVisit. Returns its index.
    int nextFreeLayer();

    // --- A held bit. It is 1 where nothing has been drawn yet ---
    void acquireStencilLayer();
    /// Ends the test too.
    void releaseStencilLayer();
    /// Sets the bit everywhere.
    void clearStencilValue();
    // Each of these begins drawing that shows its colour as ever and clears the bit. onEndStencilTest ends it.
    void clearStencilValueAndDrawStencilKeepContent();
    void beginDrawStencilKeepContent();
    /// Draws only where the bit is still set, so no pixel twice.
    void onBeginOccupiedStencilTest();
    /// The same after one of the others, without ending that first.
    void onBeginDrawStencilNotRepeat();
    /// Puts GL's stencil state back.
    void onEndStencilTest();

private:
    struct SavedState {
        bool enabled;
        unsigned writeMask;
        unsigned function, reference, valueMask;
        unsigned fail, depthFail, depthPass;
    };

    void fillLayer(bool set);
    void beginTest();
    void clearWhereDrawn(unsigned comparison);

    float _alphaThreshold = 1;
    bool _testsAlpha = false;
    bool _inverted = false;
    bool _depthWrite = true;  // before the shape
    uint32_t _layer = 0;      // its bit; 0 when there is none
    uint32_t _testedLayers = 0;
    SavedState _saved;
};

}  // namespace engine
