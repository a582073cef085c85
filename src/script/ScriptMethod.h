#pragma once

#include <span>
#include <tuple>
#include <utility>

#include "script/scriptArguments.h"
#include "script/scriptResults.h"

namespace engine {

/// A text as a template argument.
template <size_t N>
struct FixedText {
    char text[N];
    consteval FixedText(const char (&source)[N]) {
        for (size_t i = 0; i < N; ++i) text[i] = source[i];
    }
};

/// One function that scripts can call: constant data, made by method(), function() or plainMethod().
struct ScriptMethod {
    ScriptSignature signature;
    PyCFunction positional = nullptr;
    PyCFunctionWithKeywords keyed = nullptr;
    int flags = 0;
    /// Belongs to no object: "GetInstance", and the functions of a module.
    bool isStatic = false;
    /// Where the function finds its signature once it is defined.
    const ScriptSignature** home = nullptr;
    /// Scripts find it in __doc__.
    const char* documentation = nullptr;

    /// The interpreter's description. The method must stay where it is from then on.
    PyMethodDef define() const;
    /// A sentence for authors, where the name doesn't say what it does.
    constexpr ScriptMethod about(const char* sentence) const {
        ScriptMethod described = *this;
        described.documentation = sentence;
        return described;
    }
};

/// The interpreter's descriptions of these methods, in the form in which types and modules want them. They stay as long
/// as the process lives; so must the methods.
PyMethodDef* makeMethodTable(std::span<const ScriptMethod> methods);

/// Makes the engine object of a new wrapper from the script's arguments.
struct ScriptCreator {
    ScriptSignature signature;
    initproc initialise = nullptr;
    const ScriptSignature** home = nullptr;
};

/// Logs that the method's object is gone, and gives None.
PyObject* answerForDeadObject(const char* className, const char* operation, PyObject* self);
/// Fills a place for every parameter from what was given by position and by name; false with the interpreter's errors.
bool gatherArguments(const ScriptSignature& signature, PyObject* arguments, PyObject* keywords, PyObject** places,
                     int required, int total);
PyObject* refuseCount(const ScriptSignature& signature, Py_ssize_t given, int required, int total);
/// Turns the C++ exception on its way into a Python error.
PyObject* raiseCaughtException();
/// Readies a wrapper for a new object; it may hold one already when a script initialises it twice.
void prepareForObject(PyWrapper& wrapper);
/// The call's answer when an argument can't be read. The cursor, which is copied to leave it in registers, stands
/// behind that one.
PyObject* refuseArgument(ArgumentCursor cursor, int total);
/// The arguments of a creation were wrong and an error says how.
int refuseCreation(const ScriptSignature& signature);

template <typename Signature>
constexpr const char* spell() {
    return __PRETTY_FUNCTION__;
}

/// Reads the arguments of a call and makes it.
template <typename... P>
struct ScriptCall {
    template <typename T>
    using Reader = Argument<ArgumentKey<T>>;
    using Values = std::tuple<typename Reader<P>::Storage...>;

    static constexpr int total = (0 + ... + Reader<P>::items);
    static constexpr int required = (0 + ... + Reader<P>::required);
    static constexpr bool isOpen = (false || ... || std::is_same_v<P, AnyArguments>);

    static bool read(ArgumentCursor& cursor, Values& values) {
        return std::apply([&](auto&... value) { return (Reader<P>::read(cursor, value) && ...); }, values);
    }

    static bool isCountRight(Py_ssize_t given) { return given >= required && (isOpen || given <= total); }

    template <auto Function, typename... Self>
    static decltype(auto) pass(Values& values, Self&... self) {
        return std::apply(
            [&](auto&... value) -> decltype(auto) { return Function(self..., Reader<P>::pass(value)...); }, values);
    }

    template <auto Function, typename... Self>
    static PyObject* run(ArgumentCursor cursor, Self&... self) {
        Values values;
        if (!read(cursor, values)) return refuseArgument(cursor, total);
        if constexpr (std::is_void_v<decltype(pass<Function>(values, self...))>) {
            pass<Function>(values, self...);
            Py_RETURN_NONE;
        } else {
            return toScript(pass<Function>(values, self...));
        }
    }

    template <auto Function, typename... Self>
    static PyObject* runPositional(const ScriptSignature* signature, PyObject* arguments, Self&... self) {
        if constexpr (total == 0) {
            return run<Function>({nullptr, nullptr, signature}, self...);
        } else if constexpr (total == 1 && required == 1) {
            return run<Function>({&arguments, &arguments + 1, signature}, self...);
        } else {
            const Py_ssize_t given = PyTuple_GET_SIZE(arguments);
            if (!isCountRight(given)) return refuseCount(*signature, given, required, total);
            PyObject* const* items = reinterpret_cast<PyTupleObject*>(arguments)->ob_item;
            return run<Function>({items, items + given, signature}, self...);
        }
    }

    template <auto Function, typename... Self>
    static PyObject* runKeyed(const ScriptSignature* signature, PyObject* arguments, PyObject* keywords,
                              Self&... self) {
        PyObject* places[total + 1] = {};
        if (!gatherArguments(*signature, arguments, keywords, places, required, total)) return nullptr;
        return run<Function>({places, places + total, signature}, self...);
    }
};

template <typename F>
struct FunctionTypes : FunctionTypes<decltype(&F::operator())> {};
template <typename F, typename R, typename... P>
struct FunctionTypes<R (F::*)(P...) const> : FunctionTypes<R (*)(P...)> {};
template <typename R, typename... P>
struct FunctionTypes<R (*)(P...)> {
    using Call = ScriptCall<P...>;
    static constexpr const char* spelling = spell<R(P...)>();
};

template <typename F>
struct MethodTypes : MethodTypes<decltype(&F::operator())> {};
template <typename F, typename R, typename... P>
struct MethodTypes<R (F::*)(P...) const> : MethodTypes<R (*)(P...)> {};
template <typename R, typename T, typename... P>
struct MethodTypes<R (*)(T&, P...)> {
    using Object = T;
    using Call = ScriptCall<P...>;
    static constexpr const char* spelling = spell<R(P...)>();
};

/// The C functions behind a method, one of which the interpreter calls.
template <FixedText Class, FixedText Operation, auto Function>
struct MethodEntry {
    using Types = MethodTypes<decltype(Function)>;
    using Object = typename Types::Object;
    using Call = typename Types::Call;

    static constexpr const char* spelling = Types::spelling;
    static inline const ScriptSignature* signature = nullptr;

    static PyObject* positional(PyObject* self, PyObject* arguments) {
        Ref* object = PyWrapper::enter(self).object;
        if (!object) return answerForDeadObject(Class.text, Operation.text, self);
        try {
            return Call::template runPositional<Function>(signature, arguments, static_cast<Object&>(*object));
        } catch (...) {
            return raiseCaughtException();
        }
    }
    static PyObject* keyed(PyObject* self, PyObject* arguments, PyObject* keywords) {
        Ref* object = PyWrapper::enter(self).object;
        if (!object) return answerForDeadObject(Class.text, Operation.text, self);
        try {
            return Call::template runKeyed<Function>(signature, arguments, keywords, static_cast<Object&>(*object));
        } catch (...) {
            return raiseCaughtException();
        }
    }
};

/// The same for a function that belongs to no object.
template <auto Function>
struct FunctionEntry {
    using Call = typename FunctionTypes<decltype(Function)>::Call;

    static constexpr const char* spelling = FunctionTypes<decltype(Function)>::spelling;
    static inline const ScriptSignature* signature = nullptr;

    static PyObject* positional(PyObject*, PyObject* arguments) {
        try {
            return Call::template runPositional<Function>(signature, arguments);
        } catch (...) {
            return raiseCaughtException();
        }
    }
    static PyObject* keyed(PyObject*, PyObject* arguments, PyObject* keywords) {
        try {
            return Call::template runKeyed<Function>(signature, arguments, keywords);
        } catch (...) {
            return raiseCaughtException();
        }
    }
};

template <auto Function>
struct CreatorEntry {
    using Call = typename FunctionTypes<decltype(Function)>::Call;

    static constexpr const char* spelling = FunctionTypes<decltype(Function)>::spelling;
    static inline const ScriptSignature* signature = nullptr;

    static int initialise(PyObject* self, PyObject* arguments, PyObject* keywords) {
        PyWrapper& wrapper = PyWrapper::enter(self);
        try {
            prepareForObject(wrapper);
            PyObject* places[Call::total + 1] = {};
            // A creation without parameters ignores what a derived class was called with.
            if (Call::total > 0 &&
                !gatherArguments(*signature, arguments, keywords, places, Call::required, Call::total)) {
                return refuseCreation(*signature);
            }
            typename Call::Values values;
            ArgumentCursor cursor{places, places + Call::total, signature};
            if (!Call::read(cursor, values)) {
                refuseArgument(cursor, Call::total);
                return refuseCreation(*signature);
            }
            const auto object = Call::template pass<Function>(values);
            if (object) wrapper.link(object);
            return PyErr_Occurred() ? -1 : 0;  // The function may have refused its arguments itself.
        } catch (...) {
            raiseCaughtException();
            return -1;
        }
    }
};

constexpr std::string_view argumentsBehind(std::string_view name) {
    return name.substr(findCharacter('(', name));
}

/// Doesn't compile in a table when the names are more or fewer than the arguments.
template <typename Entry, typename... Keywords>
constexpr ScriptSignature signatureOf(const char* name, Keywords... keywords) {
    const ScriptSignature signature{
        .name = name, .arguments = argumentsBehind(name), .keywords = {keywords...}, .spelling = Entry::spelling};
    const int named = signature.positionalCount() + signature.keywordCount();
    if (named != Entry::Call::total) throw "each argument needs one name";
    return signature;
}

template <typename Entry, typename... Keywords>
constexpr ScriptMethod describe(const char* name, Keywords... keywords) {
    using Call = typename Entry::Call;
    ScriptMethod method{.signature = signatureOf<Entry>(name, keywords...), .home = &Entry::signature};
    if constexpr (sizeof...(Keywords) > 0) {
        method.keyed = &Entry::keyed;
        method.flags = METH_VARARGS | METH_KEYWORDS;
    } else {
        method.positional = &Entry::positional;
        method.flags = Call::isOpen                              ? METH_VARARGS
                       : Call::total == 0                        ? METH_NOARGS
                       : Call::total == 1 && Call::required == 1 ? METH_O
                                                                 : METH_VARARGS;
    }
    return method;
}

/// A method: the class and operation named in the warning for a dead object, a function that takes the engine object
/// and the script's arguments, the name scripts use with the names of the arguments ("SetPos(x, y)"), and the keywords
/// of those arguments behind them that scripts may give by name.
template <FixedText Class, FixedText Operation, auto Function, typename... Keywords>
constexpr ScriptMethod method(const char* name, Keywords... keywords) {
    return describe<MethodEntry<Class, Operation, Function>>(name, keywords...);
}

/// A function of a module, or one of a type that needs no object.
template <auto Function, typename... Keywords>
constexpr ScriptMethod function(const char* name, Keywords... keywords) {
    ScriptMethod result = describe<FunctionEntry<Function>>(name, keywords...);
    result.isStatic = true;
    return result;
}

/// A C function that parses its arguments itself. Its name says them all: "Play(path, loop=0) -> int".
constexpr ScriptMethod plainMethod(const char* name, PyCFunction function, int flags) {
    return {.signature = {name, argumentsBehind(name)}, .positional = function, .flags = flags};
}
constexpr ScriptMethod plainMethod(const char* name, PyCFunctionWithKeywords function) {
    return {.signature = {name, argumentsBehind(name)}, .keyed = function, .flags = METH_VARARGS | METH_KEYWORDS};
}

/// The same for one that belongs to no object.
constexpr ScriptMethod plainFunction(const char* name, PyCFunctionWithKeywords function) {
    ScriptMethod method = plainMethod(name, function);
    method.isStatic = true;
    return method;
}

/// What a script's call of the type makes: a function that gives an engine object, or null. The names of its arguments,
/// "(file)", stand before the keywords of those behind them.
template <auto Function, typename... Keywords>
constexpr ScriptCreator creator(const char* first = "", Keywords... keywords) {
    using Entry = CreatorEntry<Function>;
    const bool isKeyword = *first && *first != '(';
    return {
        .signature = isKeyword ? signatureOf<Entry>("", first, keywords...) : signatureOf<Entry>(first, keywords...),
        .initialise = &Entry::initialise,
        .home = &Entry::signature};
}

}  // namespace engine
