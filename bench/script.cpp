// The roads between scripts and the engine, as scripts take them: the figures are for one call.
#include <benchmark/benchmark.h>

#include "base/RefPtr.h"
#include "script/PyOwned.h"
#include "script/ScriptCallback.h"
#include "script/ScriptType.h"
#include "script/interpreter.h"
#include "script/rplstr.h"

using namespace engine;

namespace {

struct Point : Ref {
    void set(float newX, float newY) { x = newX, y = newY; }
    float x = 0, y = 0;
};

/// What one would write by hand.
PyObject* setByHand(PyObject* self, PyObject* arguments) {
    auto* point = static_cast<Point*>(reinterpret_cast<PyWrapper*>(self)->object);
    if (!point) return answerForDeadObject("Point", "set", self);
    float x, y;
    if (!PyArg_ParseTuple(arguments, "ff", &x, &y)) return nullptr;
    point->set(x, y);
    Py_RETURN_NONE;
}
PyObject* touchByHand(PyObject* self, PyObject*) {
    if (!reinterpret_cast<PyWrapper*>(self)->object) return answerForDeadObject("Point", "touch", self);
    Py_RETURN_NONE;
}

constexpr ScriptMethod methods[] = {
    method<"Point", "touch", [](Point&) {}>("Touch"),
    method<"Point", "set", [](Point& point, float x, float y) { point.set(x, y); }>("Set(x, y)"),
    method<"Point", "set", [](Point& point, float x, Opt<float, 0.f> y) { point.set(x, y); }>("SetNamed(x)", "y"),
    method<"Point", "get", [](Point& point) { return Vec2(point.x, point.y); }>("Get"),
    plainMethod("TouchByHand()", touchByHand, METH_NOARGS),
    plainMethod("SetByHand(x, y)", setByHand, METH_VARARGS),
};
ScriptType pointType{.name = "Point", .wraps = &scriptTypeOf<Point>, .methods = methods};

PyObject* names() {
    static PyObject* const dictionary = [] {
        StartPython(0);
        pointType.prepare();
        PyObject* made = PyDict_New();
        PyDict_SetItemString(made, "__builtins__", PyEval_GetBuiltins());
        PyDict_SetItemString(made, "point", wrapRef((new Point)));
        return made;
    }();
    return dictionary;
}

void run(const std::string& source) {
    const PyOwned result(PyRun_String(source.c_str(), Py_file_input, names(), names()));
    if (!result) PyErr_Print();
}

void call(benchmark::State& state, const char* statement) {
    run("def f():\n  for i in xrange(1000):\n    " + std::string(statement));
    PyObject* function = PyDict_GetItemString(names(), "f");
    for (auto _ : state) Py_DECREF(PyObject_CallObject(function, nullptr));
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK_CAPTURE(call, empty_loop, "pass");
BENCHMARK_CAPTURE(call, no_arguments, "point.Touch()");
BENCHMARK_CAPTURE(call, no_arguments_by_hand, "point.TouchByHand()");
BENCHMARK_CAPTURE(call, two_floats, "point.Set(1.5, 2.5)");
BENCHMARK_CAPTURE(call, two_floats_by_hand, "point.SetByHand(1.5, 2.5)");
BENCHMARK_CAPTURE(call, a_keyword, "point.SetNamed(1.5, y=2.5)");
BENCHMARK_CAPTURE(call, gives_a_point, "point.Get()");

void callback(benchmark::State& state) {
    run("class Game(object):\n  def Loop(self, time): return 0\ngame = Game()");
    const PyOwned method(PyRun_String("game.Loop", Py_eval_input, names(), names()));
    const ScriptCallback callback(method.get());
    int answer = 0;
    for (auto _ : state) callback.call(answer, "(f)", 0.5f);
}
BENCHMARK(callback);

void wrapTenThousand(benchmark::State& state) {
    names();
    std::vector<RefPtr<Point>> points(10000);
    for (auto& point : points) point = RefPtr<Point>::adopt(new Point);
    for (auto _ : state) {
        const PyOwned wrappers(toScript(points));
        benchmark::DoNotOptimize(wrappers.get());
    }
}
BENCHMARK(wrapTenThousand)->Unit(benchmark::kMicrosecond);

/// Names that were joined to a replaceable string, and the same as a plain text.
void joinedNames(benchmark::State& state, const char* expression) {
    names();
    PyRplStr_Enable();
    run("names = ['player%d' % i for i in range(" + std::to_string(state.range(0)) + ")]\n" +
        "joined = ', '.rpljoin(names)");
    const PyOwned code(Py_CompileString(expression, "bench", Py_eval_input));
    for (auto _ : state) {
        Py_DECREF(PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), names(), names()));
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
// The time grows with the length: that for one name stays the same.
#define JOINED_NAMES(name, expression) BENCHMARK_CAPTURE(joinedNames, name, expression)->Arg(1000)->Arg(9000)
JOINED_NAMES(join_plain, "', '.join(names)");
JOINED_NAMES(join, "', '.rpljoin(names)");
JOINED_NAMES(text, "str(joined)");
JOINED_NAMES(length, "len(joined)");
JOINED_NAMES(split, "joined.split(', ')");
JOINED_NAMES(walk_through_plain, "[c for c in ', '.join(names)]");
JOINED_NAMES(walk_through, "[c for c in joined]");

}  // namespace
