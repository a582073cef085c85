#pragma once

#include <functional>

#include "actions/ActionUpdateProtocol.h"
#include "scene/Node.h"
#include "script/ScriptCallback.h"

namespace engine {

// What scripts connect to a signal.

/// Leads a property from one value, where the signal is 0, to another, where it is 1, and beyond both.
template <typename Value, auto Set>
class RangeUpdater : public ActionUpdateProtocol {
public:
    RangeUpdater(const Value& from, const Value& to) : _from(from), _way(to - from) {}
    void applyValue(Node& target, float value) override { std::invoke(Set, target, _from + _way * value); }

private:
    Value _from, _way;
};

// Setters that take the numbers as they come: fractions are cut off, and of a byte's number only what fits counts.
void setColorParts(Node& node, const Vec3& color);
void setOpacityNumber(Node& node, float opacity);
void setZOrderNumber(Node& node, float z);
/// Any angle becomes one from 0 to 360.
void setAngle(Node& node, float angle);

using CColor = RangeUpdater<Vec3, setColorParts>;
using COpacity = RangeUpdater<float, setOpacityNumber>;
using CRotate = RangeUpdater<float, setAngle>;
using CScaleX = RangeUpdater<float, &Node::setScaleX>;
using CScaleY = RangeUpdater<float, &Node::setScaleY>;
using CSetX = RangeUpdater<float, &Node::setPositionX>;
using CSetY = RangeUpdater<float, &Node::setPositionY>;
using CSetXY = RangeUpdater<Vec2, static_cast<void (Node::*)(const Vec2&)>(&Node::setPosition)>;
using CSkewX = RangeUpdater<float, &Node::setSkewX>;
using CSkewY = RangeUpdater<float, &Node::setSkewY>;
using CSetZOrder = RangeUpdater<float, setZOrderNumber>;

/// Shows or hides the node, whatever the value.
class CVisible : public ActionUpdateProtocol {
public:
    explicit CVisible(bool visible) : _visible(visible) {}
    void applyValue(Node& target, float) override { target.setVisible(_visible); }

private:
    bool _visible;
};

/// Calls a script with the node's wrapper, if it has one, and the value.
class CUpdateCallFunc : public ActionUpdateProtocol {
public:
    explicit CUpdateCallFunc(ScriptCallback callback) : _callback(std::move(callback)) {}
    void applyValue(Node& target, float value) override {
        if (PyObject* wrapper = target.getPythonObject()) _callback.call("(Of)", wrapper, value);
    }

private:
    ScriptCallback _callback;
};

}  // namespace engine
