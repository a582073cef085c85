#pragma once

#include "base/Ref.h"

namespace engine {

struct ScriptType;

/// The script type that stands for this engine class; null until it is registered.
template <typename T>
inline const ScriptType* scriptTypeOf = nullptr;

/// A new reference to the object's wrapper: the one it has, else a new one of this type. None for null. The wrapper
/// keeps the object alive. When it is entrusted, dropping it leaves a node in its scene: right for whatever the engine
/// holds itself. The interpreter must be held.
PyObject* wrapRef(Ref* object, const ScriptType* type, bool entrusted = true);

template <typename T>
PyObject* wrapRef(T* object) {
    return wrapRef(object, scriptTypeOf<T>);
}

}  // namespace engine
