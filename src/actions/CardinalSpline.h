#pragma once

#include "actions/ActionInterval.h"
#include "math/PointArray.h"
#include "math/curves.h"

namespace engine {

/// Leads a node along a curve through points, on top of whatever else moves it meanwhile. Every piece between two
/// points takes the same time. Without points `create` gives null.
class CardinalSplineTo : public ActionInterval {
public:
    static CardinalSplineTo* create(float duration, PointArray* points, float tension) {
        return make<CardinalSplineTo>(duration, points, tension);
    }
    CardinalSplineTo(float duration, PointArray* points, float tension)
        : ActionInterval(duration), _points(points), _tension(tension) {}

    PointArray* getPoints() const { return _points; }
    CardinalSplineTo* clone() const override { return create(_duration, _points->clone(), _tension); }
    CardinalSplineTo* reverse() const override { return create(_duration, wayBack(), _tension); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    template <typename Kind>
    static Kind* make(float duration, PointArray* points, float tension) {
        return points && points->count() > 0 ? makeAction<Kind>(duration, points, tension) : nullptr;
    }
    /// The points of the reverse.
    virtual PointArray* wayBack() const { return _points->reverse(); }

    RefPtr<PointArray> _points;
    float _tension;
    Vec2 _offset;            // Of the whole curve.
    Vec2 _previousPosition;  // Where this action last put the node.
};

/// The points count from where the node stands at the start.
class CardinalSplineBy : public CardinalSplineTo {
public:
    static CardinalSplineBy* create(float duration, PointArray* points, float tension) {
        return make<CardinalSplineBy>(duration, points, tension);
    }
    using CardinalSplineTo::CardinalSplineTo;

    CardinalSplineBy* clone() const override { return create(_duration, _points->clone(), _tension); }
    CardinalSplineBy* reverse() const override { return create(_duration, wayBack(), _tension); }
    void startWithTarget(Node* target) override;

protected:
    PointArray* wayBack() const override;
};

/// The same with a fixed tension.
template <typename Spline>
class CatmullRom : public Spline {
public:
    static CatmullRom* create(float duration, PointArray* points) {
        return Spline::template make<CatmullRom>(duration, points, catmullRomTension);
    }
    using Spline::Spline;

    CatmullRom* clone() const override { return create(this->_duration, this->_points->clone()); }
    CatmullRom* reverse() const override { return create(this->_duration, this->wayBack()); }
};
using CatmullRomTo = CatmullRom<CardinalSplineTo>;
using CatmullRomBy = CatmullRom<CardinalSplineBy>;

}  // namespace engine
