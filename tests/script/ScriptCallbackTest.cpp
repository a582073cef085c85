#include "script/ScriptCallback.h"

#include "support/ScriptTest.h"

using namespace engine;

namespace {

class ScriptCallbackTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("calls = []\n"
            "def quietly(function):\n"
            "  def inner(*arguments): return function(*arguments)\n"
            "  return inner\n"
            "class Game(object):\n"
            "  def Act(self, x): calls.append(x); return x\n"
            "  @quietly\n"
            "  def Decorated(self, x): calls.append(-x)\n"
            "game = Game()\n");
    }
    ScriptCallback make(const char* expression) {
        const PyOwned callable(PyRun_String(expression, Py_eval_input, names.get(), names.get()));
        return ScriptCallback(callable.get());
    }
};

}  // namespace

TEST_F(ScriptCallbackTest, MethodsLetTheirObjectDie) {
    const ScriptCallback act = make("game.Act"), decorated = make("game.Decorated");
    const ScriptCallback named(PyDict_GetItemString(names.get(), "game"), "Act");
    EXPECT_TRUE(act.call("(i)", 1) && decorated.call("(i)", 2) && named.call("(i)", 3));
    EXPECT_EQ(eval("calls"), "[1, -2, 3]");
    run("del game");
    EXPECT_TRUE(act);
    EXPECT_FALSE(act.isAlive() || act.call("(i)", 1) || decorated.call("(i)", 2) || named.call("(i)", 3));
}

TEST_F(ScriptCallbackTest, OtherCallablesAreKeptAlive) {
    ScriptCallback callback = make("calls.append");
    run("keep = calls; del calls");
    const ScriptCallback copy = callback;
    callback = {};
    EXPECT_FALSE(callback || callback.call("()"));
    EXPECT_TRUE(copy.call("(s)", "x"));
    EXPECT_EQ(eval("keep"), "['x']");
    EXPECT_FALSE(make("5") || make("None"));
}

TEST_F(ScriptCallbackTest, AnswersReplaceTheDefault) {
    int number = 7;
    bool flag = true;
    const ScriptCallback act = make("game.Act");
    EXPECT_FALSE(act.call(number, "(O)", Py_None));
    EXPECT_EQ(number, 7) << "None is no answer";
    EXPECT_FALSE(act.call(number, "(s)", "text")) << "nor is a text";
    EXPECT_TRUE(act.call(number, "(i)", 300) && act.call(flag, "(i)", 0));
    EXPECT_EQ(number, 300);
    EXPECT_FALSE(flag);
}

TEST_F(ScriptCallbackTest, MayBeReplacedWhileItRuns) {
    static ScriptCallback callback;
    PyMethodDef definition = {"clear",
                              [](PyObject*, PyObject*) -> PyObject* {
                                  callback = {};
                                  Py_RETURN_NONE;
                              },
                              METH_NOARGS, nullptr};
    set("clear", PyCFunction_New(&definition, nullptr));
    callback = make("lambda: clear() or calls.append('after')");
    EXPECT_TRUE(callback.call("()"));
    EXPECT_EQ(eval("calls"), "['after']");
}
