#pragma once

#include <cstdlib>
#include <numbers>

#include "actions/ActionInstant.h"
#include "actions/ReverseTime.h"
#include "drawing/NodeGrid.h"
#include "transitions/grids/Grid3D.h"
#include "transitions/grids/TiledGrid3D.h"

namespace engine {

/// Deforms the picture of a NodeGrid, which keeps that look until StopGrid or the next such action. On another node,
/// and with a size that no grid can have, only its time passes.
template <typename Grid>
class GridAction : public ActionInterval {
public:
    GridAction(float duration, const Size& gridSize) : ActionInterval(duration), _gridSize(gridSize) {}

    ActionInterval* reverse() const override { return ReverseTime::create(this); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        auto* node = dynamic_cast<NodeGrid*>(target);
        _grid = node ? takeGrid(*node) : nullptr;
        if (_grid) prepare(*_grid);
    }
    void stop() override {
        _grid = nullptr;
        ActionInterval::stop();
    }
    void update(float time) final {
        if (_grid) deform(*_grid, time);
    }

protected:
    virtual void prepare(const Grid&) {}
    virtual void deform(Grid& grid, float time) = 0;

    Size _gridSize;

private:
    Grid* takeGrid(NodeGrid& node) const {
        auto* present = dynamic_cast<Grid*>(node.getGrid());
        if (present && present->isActive() && present->getReuseCount() > 0 &&
            present->getGridSize().equals(_gridSize)) {
            present->reuse();
            return present;
        }
        Grid* fresh = Grid::create(_gridSize, node.getGridRect());
        if (!fresh) return nullptr;
        if (node.getGrid()) node.getGrid()->setActive(false);
        node.setGrid(fresh);
        fresh->setActive(true);
        return fresh;
    }

    RefPtr<Grid> _grid;
};
using Grid3DAction = GridAction<Grid3D>;
using TiledGrid3DAction = GridAction<TiledGrid3D>;

/// An effect that swings so many times, by an amplitude that others may turn up and down.
template <typename Grid>
class SwingingGridAction : public GridAction<Grid> {
public:
    SwingingGridAction(float duration, const Size& gridSize, unsigned swings, float amplitude)
        : GridAction<Grid>(duration, gridSize), _swings(swings), _amplitude(amplitude) {}

    float getAmplitude() const { return _amplitude; }
    void setAmplitude(float amplitude) { _amplitude = amplitude; }
    float getAmplitudeRate() const override { return _amplitudeRate; }
    void setAmplitudeRate(float rate) override { _amplitudeRate = rate; }

protected:
    /// The swing at a time, ahead by an angle.
    float swing(float time, float phase) const {
        const float angle = time * std::numbers::pi_v<float> * static_cast<float>(_swings) * 2 + phase;
        return std::sin(angle) * _amplitude * _amplitudeRate;
    }

    unsigned _swings;
    float _amplitude;
    float _amplitudeRate = 1;
};

/// A kind that is made of nothing but its swings and their amplitude.
template <typename Kind, typename Grid>
class PlainSwing : public SwingingGridAction<Grid> {
public:
    static Kind* create(float duration, const Size& gridSize, unsigned swings, float amplitude) {
        return makeAction<Kind>(duration, gridSize, swings, amplitude);
    }
    using SwingingGridAction<Grid>::SwingingGridAction;
    PlainSwing* clone() const override {
        return create(this->_duration, this->_gridSize, this->_swings, this->_amplitude);
    }
};

/// A whole number from -range to range - 1; 0 without a range.
inline float randomShake(int range) {
    return range > 0 ? static_cast<float>(std::rand() % (2 * int64_t{range}) - range) : 0;
}

inline GridBase* activeGridOf(Node* target) {
    const auto* node = dynamic_cast<NodeGrid*>(target);
    return node && node->getGrid() && node->getGrid()->isActive() ? node->getGrid() : nullptr;
}

/// The node is drawn as ever again.
class StopGrid : public ActionInstant {
public:
    static StopGrid* create() { return makeAction<StopGrid>(); }

    StopGrid* clone() const override { return create(); }
    StopGrid* reverse() const override { return create(); }
    void startWithTarget(Node* target) override {
        ActionInstant::startWithTarget(target);
        if (GridBase* grid = activeGridOf(target)) grid->setActive(false);
    }
};

/// So many of the following effects, if of the same kind of grid and size, go on from the picture before them.
class ReuseGrid : public ActionInstant {
public:
    static ReuseGrid* create(int times) { return makeAction<ReuseGrid>(times); }
    explicit ReuseGrid(int times) : _times(times) {}

    ReuseGrid* clone() const override { return create(_times); }
    ReuseGrid* reverse() const override { return clone(); }
    void startWithTarget(Node* target) override {
        ActionInstant::startWithTarget(target);
        if (GridBase* grid = activeGridOf(target)) grid->setReuseCount(grid->getReuseCount() + _times);
    }

private:
    int _times;
};

}  // namespace engine
