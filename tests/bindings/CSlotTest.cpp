#include "support/ScriptTest.h"

using namespace engine;

namespace {

class CSlotTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("from C_slot import *\n"
            "import gc, weakref\n"
            "calls = []\n"
            "class Game(object):\n"
            "  changed = CUnbound()\n"
            "  def __init__(self, name): self.name = name\n"
            "  def act(self, *arguments, **named): calls.append((self.name,) + arguments + tuple(named))\n"
            "def plain(*arguments): calls.append(('plain',) + arguments)\n"
            "def emit(*arguments):\n"
            "  del calls[:]\n"
            "  signal.emit(*arguments)\n"
            "  return ' '.join(call[0] for call in calls)\n"
            "signal = CSignal()\n"
            "a, b = Game('a'), Game('b')\n");
    }
};

}  // namespace

TEST_F(CSlotTest, EmitsInTheOrderOfConnections) {
    run("signal.emit()\n"
        "for slot in a.act, b.act, plain: signal.connect(slot)\n"
        "signal.emit(1, 2)");
    EXPECT_EQ(eval("calls"), "[('a', 1, 2), ('b', 1, 2), ('plain', 1, 2)]");
    run("signal.connect(a.act)");
    EXPECT_EQ(eval("emit()"), "'b plain a'") << "connected again, it goes to the end";
    EXPECT_EQ(eval("signal(x=1)"), "TypeError") << "plain takes no x";
    EXPECT_EQ(eval("calls[3:]"), "[('b', 'x')]") << "an error ends the emission";
}

TEST_F(CSlotTest, Disconnecting) {
    run("def connect():\n"
        "  signal.disconnect(None, iskey=True)\n"
        "  return [signal.connect(slot) for slot in (a.act, b.act, plain)]\n");
    const char* const cases[][2] = {
        {"signal.disconnect(a.act)", "'b plain'"},
        {"signal.disconnect(func=plain)", "'a b'"},
        {"signal.disconnect((id(b), id(Game.act.im_func)), 1)", "'a plain'"},
        {"signal.disconnect([id(plain)], 1)", "'a b'"},
        {"signal.disconnect(None, 1)", "''"},
        {"slots[1].disconnect()", "'a plain'"},
        {"slots[0].release()", "'b plain'"},
        {"slots[2].enable(False)", "'a b'"},
        {"slots[2].enable(False); slots[2].enable(True)", "'a b plain'"},
    };
    for (const auto& [lines, called] : cases) {
        run(std::string("slots = connect(); ") + lines);
        EXPECT_EQ(eval("emit()"), called) << lines;
    }
    EXPECT_EQ(eval("signal.disconnect(['x'], 1)"), "ValueError");
    EXPECT_EQ(eval("slots[0].enable(), slots[0].itercall(0), slots[0].itercall()"), "(True, False, False)");
    run("del signal; slots[0].disconnect()");
}

TEST_F(CSlotTest, SlotsMayChangeTheSignalTheyHear) {
    run("def late(): calls.append(['late'])\n"
        "def once():\n"
        "  calls.append(['once'])\n"
        "  signal.disconnect(once); signal.disconnect(a.act); signal.connect(late)\n"
        "signal.connect(once); signal.connect(a.act); signal.connect(b.act)");
    EXPECT_EQ(eval("emit()"), "'once b'");
    EXPECT_EQ(eval("emit()"), "'b late'");
}

TEST_F(CSlotTest, EmissionsInsideEmissions) {
    run("def again(depth):\n"
        "  calls.append([str(depth)])\n"
        "  if depth: signal.emit(depth - 1)\n"
        "slot = signal.connect(again); signal.connect(plain)");
    EXPECT_EQ(eval("emit(2)"), "'2 1 0 plain plain plain'");
    run("slot.itercall(False)");
    EXPECT_EQ(eval("emit(2)"), "'2 plain plain'") << "the slot itself isn't called again";
    EXPECT_EQ(eval("signal.itercall(), signal.itercall(False)"), "(True, False)");
    run("slot.itercall(True)");
    EXPECT_EQ(eval("emit(2), emit(0)"), "('2 plain', '0 plain')");
}

TEST_F(CSlotTest, ConnectionsEndWithTheirObjects) {
    run("signal.connect(a.act); del a");
    EXPECT_EQ(eval("emit()"), "''");
    run("class Gate(object):\n"
        "  active = True\n"
        "  def __call__(self): calls.append(['gate'])\n"
        "  def IsActive(self): return self.active\n"
        "gate = Gate(); signal.connect(gate)");
    EXPECT_EQ(eval("emit()"), "'gate'");
    run("gate.active = False");
    EXPECT_EQ(eval("emit()"), "''");
    run("signal.connect(plain); gate.active = True");
    EXPECT_EQ(eval("emit()"), "'plain'") << "a dead one goes with the next change";
    run("import sys\nGate.IsActive = lambda self: sys.exit()\nsignal.connect(gate)");
    EXPECT_EQ(eval("emit()"), "'plain'") << "and the game goes on";
    run("class Slim(object):\n"
        "  __slots__ = ()\n"
        "  changed = CUnbound()\n"
        "  def act(self): pass\n");
    for (const char* refused : {"signal.connect(5)", "signal.connect(Slim().act)", "Slim().changed", "CSlot()"}) {
        EXPECT_EQ(eval(refused), "TypeError") << refused;
    }
}

TEST_F(CSlotTest, EachInstanceHasASignalOfItsOwn) {
    EXPECT_EQ(eval("a.changed is a.changed, a.changed is b.changed, type(Game.changed) is CUnbound"),
              "(True, False, True)");
    run("a.changed.connect(plain); b.changed.emit(1); a.changed.emit(2)");
    EXPECT_EQ(eval("calls"), "[('plain', 2)]");
    run("watched = weakref.ref(a.changed); kept = b.changed; del a, b");
    EXPECT_EQ(eval("watched(), kept.emit()"), "(None, None)");
    // One that is asked for while its instance ends isn't given to the next one in the same place.
    run("class Last(Game):\n"
        "  def __del__(self): self.changed.connect(plain)\n"
        "del calls[:]\n"
        "for i in range(3): Last('x').changed.emit()");
    EXPECT_EQ(eval("calls"), "[]");
}

TEST_F(CSlotTest, CirclesThroughSignalsAreFound) {
    run("class Panel(object):\n"
        "  changed = CUnbound()\n"
        "  def __init__(self):\n"
        "    self.closed = CSignal()\n"
        "    for signal in self.closed, self.changed: signal.connect(lambda: self)\n"
        "watched = weakref.ref(Panel())\n"
        "del Panel; gc.collect()");
    EXPECT_EQ(eval("watched()"), "None");
}
