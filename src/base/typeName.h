#pragma once

#include <string>
#include <typeinfo>

namespace engine {

/// The readable name of a type, for log lines.
std::string typeName(const std::type_info& type);

template <typename T>
std::string typeName(const T& object) {
    return typeName(typeid(object));
}

}  // namespace engine
