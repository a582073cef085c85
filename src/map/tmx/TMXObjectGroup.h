#pragma once

#include "base/Ref.h"
#include "base/Value.h"
#include "math/Vec2.h"

namespace engine {

/// The objects that an author has put on one layer of a TMX map. Each is a ValueMap: "name", "type", "gid", "x", "y",
/// "width" and "height" in points with y upwards, its properties, and "points" or "polylinePoints".
class TMXObjectGroup : public Ref {
public:
    const std::string& getGroupName() const { return _name; }
    void setGroupName(const std::string& name) { _name = name; }
    /// In pixels.
    const Vec2& getPositionOffset() const { return _positionOffset; }
    void setPositionOffset(const Vec2& offset) { _positionOffset = offset; }

    ValueMap& getProperties() { return _properties; }
    /// Empty for an unknown name.
    Value getProperty(const std::string& name) const;

    ValueVector& getObjects() { return _objects; }
    /// The first of that name; empty when there is none.
    ValueMap getObject(const std::string& name) const;

private:
    std::string _name;
    Vec2 _positionOffset;
    ValueMap _properties;
    ValueVector _objects;
};

}  // namespace engine
