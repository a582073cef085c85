#pragma once

#include "script/ScriptType.h"

namespace engine {

void makeIosModule();

/// For a type whose call ignores its arguments.
template <typename T>
inline constexpr ScriptCreator plainCreator = creator<[] { return RefPtr<T>::adopt(new T); }>();

/// A new wrapper even for an object that has one; None for null.
template <typename T>
PyObject* wrapAnew(T* object, bool entrusted) {
    if (!object) Py_RETURN_NONE;
    PyObject* wrapper = NewWrapperObject(scriptTypeOf<T>->python, entrusted);
    if (wrapper) PyWrapper::from(wrapper)->link(object);
    return wrapper;
}

template <typename... Parameters>
void ignoreCall(Ref&, Parameters...) {}

/// A method that has an effect on hand devices only: here it checks its arguments and answers None.
template <FixedText Class, FixedText Operation, typename... Parameters, typename... Keywords>
constexpr ScriptMethod idleMethod(const char* name = Operation.text, Keywords... keywords) {
    return method<Class, Operation, ignoreCall<Parameters...>>(name, keywords...);
}

}  // namespace engine
