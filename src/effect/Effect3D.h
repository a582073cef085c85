#pragma once

#include <string>

#include "effect/CEffect.h"
#include "renderer/commands/GroupCommand.h"
#include "scene/DepthSortedNode.h"
#include "scene/FinishTarget.h"

namespace engine {

/// A node that plays an effect file. It begins when it has first been drawn, and tells its finish target when all of
/// its emitters have finished.
class Effect3D : public DepthSortedNode, public FinishTarget {
public:
    static Effect3D* create();
    /// Null when the file is missing or damaged.
    static Effect3D* create(const std::string& path, bool reversed, bool disableIndependent);
    /// For a unit of another effect. Null also when that may not nest the file.
    static Effect3D* createNested(const std::string& path, const CEffect& outer, bool disableIndependent);

    /// What played before is taken down. In the background when scripts asked for that. A reversed effect is one made
    /// for a world in which z runs away from the viewer.
    bool initWithFile(const std::string& path, bool reversed, bool disableIndependent);
    int getResState() const override { return _effect.getState(); }
    CEffect& getEffect() { return _effect; }

    bool isLoop() const;
    bool isOverlay() const;
    /// The file's box, in the world; zeros without a file.
    AABB getAABB() const;
    void setLine(const Vec3& start, const Vec3& end) { _effect.setLine({start, end}); }

    /// A disabled effect plays on unseen.
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    /// It follows its parent's place, but doesn't turn or grow with it.
    void setOnlyKeepWorldTranslate(bool only);
    /// It plays in real time, whatever the scheduler's time scale.
    void enableIndependenceUpdate(bool independent) { _independenceUpdate = independent; }
    bool isIndependenceUpdate() const { return _independenceUpdate; }
    /// EffectRenderFlags.
    void enableRenderFlags(uint16_t mask) { _effect.setRenderFlags(_effect.getRenderFlags() | mask); }
    void disableRenderFlags(uint16_t mask) { _effect.setRenderFlags(_effect.getRenderFlags() & ~mask); }

    void setParent(Node* parent) override;
    void onEnter() override;
    void onExitAndCleanup() override;
    void destroy() override;
    void update(float dt) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Effect3D() = default;
    ~Effect3D() override;
    void onLeave() override { unscheduleUpdate(); }
    bool prepareDraw(Renderer& renderer, uint32_t& flags, bool onCamera) override;
    uint32_t sortKeyFor(uint32_t depth, uint32_t flags) const override;

private:
    void startUpdates();
    void checkLoaded();

    CEffect _effect{*this};
    GroupCommand _groupCommand;
    /// Counts the loads, so that one made by the finish target is noticed.
    unsigned _loadCount = 0;
    bool _enabled = true;
    bool _onlyKeepWorldTranslate = false;
    bool _independenceUpdate = false;
};

}  // namespace engine
