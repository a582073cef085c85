#pragma once

#include <cstdint>
#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class Texture2D;
struct BlendFunc;

/// The fixed GL state of a draw, and the base of Material, Technique and Pass. Each sets some states and takes the rest
/// from its parent.
class RenderState : public Ref {
public:
    /// One value for each state. A state counts for render states further down when it was set with `force`.
    /// Factors, sides and functions are GL enums.
    class StateBlock : public Ref {
    public:
        static StateBlock* create();

        void setBlend(bool enabled, bool force);
        void setBlendFunc(const BlendFunc& blendFunc, bool force);
        void setCullFace(bool enabled, bool force);
        void setCullFaceSide(unsigned side, bool force);
        void setDepthTest(bool enabled, bool force);
        void setDepthWrite(bool enabled, bool force);
        void setDepthFunction(unsigned function, bool force);
        /// From the words of a material file, such as "blendSrc" and "SRC_ALPHA". An unknown key changes nothing.
        void setState(const std::string& key, const std::string& value);
        /// A material does this, so that every state is found in it at the latest.
        void forceAll() { _explicit = ~0u; }

        bool isBlend() const { return _enabled & BLEND; }
        bool isCullFace() const { return _enabled & CULL_FACE; }
        bool isDepthTest() const { return _enabled & DEPTH_TEST; }
        bool isDepthWrite() const { return _enabled & DEPTH_WRITE; }
        unsigned getBlendSource() const { return _blendSource; }
        unsigned getBlendDestination() const { return _blendDestination; }
        unsigned getCullFaceSide() const { return _cullFaceSide; }
        unsigned getFrontFace() const { return _frontFace; }
        unsigned getDepthFunction() const { return _depthFunction; }

        /// Brings GL to this block's own values.
        void bind() const;
        /// Brings GL back to the default state, all but the blend factors.
        static void restore();

        /// What a draw finds when it sets nothing, and what `restore` goes back to.
        static StateBlock& defaultState();
        /// What GL has now.
        static const StateBlock& currentState() { return mirror(); }
        /// After foreign GL code: every state reaches GL again at the next request.
        static void forgetCurrentState();

        // The only ways to change these in GL: they compare with the current state first and record the change in it.
        static void applyBlend(bool enabled) { applySwitch(BLEND, enabled); }
        static void applyCullFace(bool enabled) { applySwitch(CULL_FACE, enabled); }
        static void applyCullFaceSide(unsigned side);
        static void applyDepthTest(bool enabled) { applySwitch(DEPTH_TEST, enabled); }
        static void applyDepthWrite(bool enabled) { applySwitch(DEPTH_WRITE, enabled); }
        static void applyDepthFunction(unsigned function);

        /// Compares the current state with GL itself and logs each difference; true when there is none. Slow: for
        /// tests and debug builds.
        static bool matchesGL();

    private:
        friend class RenderState;

        // The bits of `_explicit`; the four switches have the same bit in `_enabled`.
        enum Bit : uint32_t {
            BLEND = 0x1,
            BLEND_FUNC = 0x2,
            CULL_FACE = 0x4,
            DEPTH_TEST = 0x8,
            DEPTH_WRITE = 0x10,
            DEPTH_FUNC = 0x20,
            CULL_FACE_SIDE = 0x40,
            FRONT_FACE = 0x800,
            // All that a render state takes from its parents.
            INHERITED = BLEND | BLEND_FUNC | CULL_FACE | DEPTH_TEST | DEPTH_WRITE | DEPTH_FUNC | CULL_FACE_SIDE,
        };

        StateBlock();
        void set(Bit bit, bool enabled, bool force);
        void set(Bit bit, unsigned& state, unsigned value, bool force);
        void copy(const StateBlock& from, uint32_t bits);

        static StateBlock& mirror();
        static void applySwitch(Bit bit, bool enabled);
        static void apply(uint32_t enabled, const BlendFunc& blendFunc, unsigned cullFaceSide, unsigned depthFunction);

        uint32_t _enabled = BLEND | DEPTH_TEST;
        uint32_t _explicit = 0;  // in the mirror: what GL is known to have
        unsigned _blendSource;
        unsigned _blendDestination;
        unsigned _cullFaceSide;
        unsigned _frontFace;
        unsigned _depthFunction;
        uint64_t _changedAt;  // on the clock that all render states share

        static RefPtr<StateBlock> _defaultState;
        static RefPtr<StateBlock> _currentState;
    };

    /// Makes and drops the default and the current state.
    static void initialize();
    static void finalize();

    ~RenderState() override;

    /// Binds the texture on unit 0 and brings GL to the states found along the parents.
    void bind();

    StateBlock* getStateBlock() const { return _stateBlock; }
    void setStateBlock(StateBlock* stateBlock);
    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture);
    /// One level up; null at the top. Not retained: the parent owns this one and clears the link when it goes.
    RenderState* getParent() const { return _parent; }
    void setParent(RenderState* parent);
    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }

protected:
    RenderState();
    /// States, texture, name and parent.
    void cloneInto(RenderState* target) const;
    /// Clears the link of one that this no longer holds, unless it has gone on to another parent.
    void disown(RenderState& child) const;

private:
    void resolve();

    RefPtr<StateBlock> _stateBlock;
    RefPtr<Texture2D> _texture;
    std::string _name;
    RenderState* _parent = nullptr;
    uint64_t _changedAt = 0;   // when the block or the parent was exchanged
    uint64_t _resolvedAt = 0;  // when the own block last took its parents' states
};

}  // namespace engine
