#include "renderer/textures/RectsPak.h"
#include "script/ScriptType.h"
#include "script/scriptErrors.h"

namespace engine {

/// Wrappers hold engine objects, which a packer alone is not.
class ScriptRectsPak : public Ref, public RectsPak {
public:
    using RectsPak::RectsPak;
};

static bool isBoxSize(int width, int height) {
    if (width >= 0 && height >= 0) return true;
    PyErr_SetString(PyExc_SystemError, "the sides of a box can't be negative");
    return false;
}

static RefPtr<ScriptRectsPak> createPacker(int width, int height) {
    return isBoxSize(width, height) ? RefPtr<ScriptRectsPak>::adopt(new ScriptRectsPak(width, height)) : nullptr;
}

static PyObject* reset(ScriptRectsPak& packer, int width, int height) {
    if (!isBoxSize(width, height)) return nullptr;
    packer.reset(width, height);
    Py_RETURN_NONE;
}

static PyObject* setBoxSize(ScriptRectsPak& packer, int width, int height) {
    if (!isBoxSize(width, height)) return nullptr;
    packer.resetFreeRects(width, height);
    Py_RETURN_NONE;
}

static PyObject* addNewRect(PyObject* self, PyObject* arguments) {
    auto* packer = static_cast<ScriptRectsPak*>(PyWrapper::enter(self).object);
    if (!packer) return answerForDeadObject("RectsPak", "AddNewRect", self);
    int width, height, key;
    if (PyArg_ParseTuple(arguments, "iii", &width, &height, &key)) {
        packer->addNewRect(width, height, key);
    } else {
        ReportPyError();
    }
    Py_RETURN_NONE;
}

/// A tuple with what `describe` tells of each.
template <typename Describe>
static PyObject* tupleOf(const std::vector<PackRect>& rects, Describe describe) {
    PyObject* tuple = PyTuple_New(static_cast<Py_ssize_t>(rects.size()));
    Py_ssize_t index = 0;
    for (const PackRect& rect : rects) PyTuple_SET_ITEM(tuple, index++, toScript(describe(rect)));
    return tuple;
}
static int keyOf(const PackRect& rect) {
    return rect.key;
}
static std::tuple<int, int, int> sizeOf(const PackRect& rect) {
    return {rect.width, rect.height, rect.key};
}
static std::tuple<int, int, int, int, int, bool> placeOf(const PackRect& rect) {
    return {rect.width, rect.height, rect.key, rect.x, rect.y, rect.rotated};
}

static constexpr ScriptMethod packerMethods[] = {
    method<"RectsPak", "InsertRects", [](ScriptRectsPak& p) { p.insertRects(); }>("InsertRects")
        .about("Begin to insert rects,need to set the size of box! "),
    method<"RectsPak", "TestInsert", [](ScriptRectsPak& p, AnyArguments) { return p.testInsert(); }>("TestInsert")
        .about("Try to insert rects at currect size"),
    method<"RectsPak", "Pot2SizeQuick", [](ScriptRectsPak& p) { p.pot2SizeQuick(); }>("Pot2SizeQuick")
        .about("Auto to calcucate 2^n size quickly and insert rects"),
    method<"RectsPak", "AnySizeInsert", [](ScriptRectsPak& p) { p.anySizeInsert(); }>("AnySizeInsert")
        .about("Auto to calculate any size and insert rects!"),
    method<"RectsPak", "Pot2SizeInsert", [](ScriptRectsPak& p) { p.pot2SizeInsert(); }>("Pot2SizeInsert")
        .about("Auto to calculate 2^n size and inset rects !"),
    method<"RectsPak", "Occupancy", [](ScriptRectsPak& p) { return p.occupancy(); }>("Occupancy")
        .about("Get the use rate"),
    method<"RectsPak", "GetRectNumOutBox", [](ScriptRectsPak& p) { return p.getRectOutBox().size(); }>(
        "GetRectNumOutBox")
        .about("Get the number of rects that can't put in box."),
    method<"RectsPak", "GetRectKeyOutBox", [](ScriptRectsPak& p) { return tupleOf(p.getRectOutBox(), keyOf); }>(
        "GetRectKeyOutBox")
        .about("Get the key of rects that can't put in box."),
    method<"RectsPak", "GetRectOutBox", [](ScriptRectsPak& p) { return tupleOf(p.getRectOutBox(), sizeOf); }>(
        "GetRectOutBox")
        .about("Get the rects tuple that can't put in box."),
    method<"RectsPak", "GetRectInBox", [](ScriptRectsPak& p) { return tupleOf(p.getRectInBox(), placeOf); }>(
        "GetRectInBox")
        .about("Get the rects tuple that put in box."),
    method<"RectsPak", "GetTestOutBox", [](ScriptRectsPak& p) { return tupleOf(p.getTestOutBox(), sizeOf); }>(
        "GetTestOutBox")
        .about("Get the rects tuple that can't put in box when test insert."),
    plainMethod("AddNewRect(width, height, key)", addNewRect, METH_VARARGS)
        .about("Add a rect that need to put in box."),
    method<"RectsPak", "SetHeuristic", [](ScriptRectsPak& p, int rule) { p.setHeuristic(rule); }>("SetHeuristic(rule)")
        .about("Set the place rule."),
    method<"RectsPak", "Reset", reset>("Reset(width, height)")
        .about("Clear the all data and reset the width,height of box ."),
    method<"RectsPak", "SetBoxSize", setBoxSize>("SetBoxSize(width, height)")
        .about("Reset the size of box.Don't clear rects' data ."),
    method<"RectsPak", "GetBoxSize", [](ScriptRectsPak& p) { return std::tuple(p.getWidth(), p.getHeight()); }>(
        "GetBoxSize")
        .about("Get the size of box."),
};

extern ScriptType cRectsPak;
ScriptType cRectsPak{
    .name = "CRectsPak",
    .methods = packerMethods,
    .ancestor = nullptr,
    .creator = creator<createPacker>("(width, height)"),
    .documentation = "MaxRectsBinPack objects",
};

}  // namespace engine
