#pragma once

namespace engine {

/// An object that can make a copy of itself. The copy of a Ref is autoreleased.
class Clonable {
public:
    virtual ~Clonable() = default;
    virtual Clonable* clone() const = 0;
};

}  // namespace engine
