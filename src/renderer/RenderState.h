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

        void setBlend(bool enabled, bool force) { set(BLEND, enabled, force); }
        void setBlendFunc(const BlendFunc& blendFunc, bool force);
        void setCullFace(bool enabled, bool force) { set(CULL_FACE, enabled, force); }
        void setCullFaceSide(unsigned side, bool force) { set(CULL_FACE_SIDE, side, force); }
        void setDepthTest(bool enabled, bool force) { set(DEPTH_TEST, enabled, force); }
        void setDepthWrite(bool enabled, bool force) { set(DEPTH_WRITE, enabled, force); }
        void setDepthFunction(unsigned function, bool force) { set(DEPTH_FUNCTION, function, force); }
        /// From the words of a material file, such as "blendSrc" and "SRC_ALPHA". An unknown key changes nothing.
        void setState(const std::string& key, const std::string& value);
        /// A material does this, so that every state is found in it at the latest.
        void forceAll() { _forced = ~0u; }

        bool isBlend() const { return _values[BLEND]; }
        bool isCullFace() const { return _values[CULL_FACE]; }
        bool isDepthTest() const { return _values[DEPTH_TEST]; }
        bool isDepthWrite() const { return _values[DEPTH_WRITE]; }
        unsigned getBlendSource() const { return _values[BLEND_SOURCE]; }
        unsigned getBlendDestination() const { return _values[BLEND_DESTINATION]; }
        unsigned getCullFaceSide() const { return _values[CULL_FACE_SIDE]; }
        unsigned getFrontFace() const { return _values[FRONT_FACE]; }
        unsigned getDepthFunction() const { return _values[DEPTH_FUNCTION]; }

        /// Brings GL to this block's own values.
        void bind() const;
        /// Brings GL back to the default state, all but the blend factors.
        static void restore();
        /// What a draw finds when it sets nothing, and what `restore` goes back to.
        static StateBlock& defaultState();

    private:
        friend class RenderState;

        enum State {
            // In the order of DrawSetting.
            BLEND,
            CULL_FACE,
            DEPTH_TEST,
            DEPTH_WRITE,
            CULL_FACE_SIDE,
            DEPTH_FUNCTION,
            // The factors are forced together.
            BLEND_SOURCE,
            BLEND_DESTINATION,
            FRONT_FACE,  // It isn't inherited, and never reaches GL.
            STATE_COUNT,
        };

        StateBlock();
        void set(State state, unsigned value, bool force);
        /// The states whose bits are set.
        void copy(const StateBlock& from, uint32_t states);
        void bindDrawSettings() const;

        unsigned _values[STATE_COUNT];
        uint32_t _forced = 0;  // a bit for each state
        uint64_t _changedAt;   // on the clock that all render states share

        static RefPtr<StateBlock> _defaultState;
    };

    /// Makes and drops the default state.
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
