#include "animation/CAnimSet.h"

#include "animation/COneAnim.h"
#include "animation/reading/setFiles.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "script/guarded.h"

namespace engine {

using namespace extension;

extern ScriptType cNode;
extern ScriptType cParticleSystem;
extern ScriptType cSprite;

// --- Loading ---

static int initFlags(int flags, bool createAct, bool shader, PyObject* keywords) {
    const auto follow = [&](const char* keyword, LoadFlag flag, bool on) {
        if (keywords && PyDict_GetItemString(keywords, keyword)) flags = on ? flags | flag : flags & ~flag;
    };
    follow("createAct", LOAD_NO_ACTIONS, !createAct);
    follow("bShader", LOAD_SHADER_SPRITES, shader);
    return flags;
}

// These two parse their arguments themselves: "createAct" and "bShader" only count when they are given by name.

static PyObject* initAnimSetWithFile(PyObject* self, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"", "extParams", "createAct", "bShader", nullptr};
    auto* set = static_cast<CAnimSet*>(PyWrapper::enter(self).object);
    if (!set) return answerForDeadObject("CAnimSet", "InitWithFile", self);
    const char* path = nullptr;
    int flags = 0;
    unsigned char createAct = 1, shader = 0;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "s|Ibb", const_cast<char**>(names), &path, &flags, &createAct,
                                     &shader)) {
        ReportPyError();
        Py_RETURN_FALSE;
    }
    return PyBool_FromLong(set->initWithFile(path, initFlags(flags, createAct, shader, keywords)));
}

static PyObject* parseAnim(PyObject* self, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"", "", "extParams", "createAct", "bShader", nullptr};
    auto* set = static_cast<CAnimSet*>(PyWrapper::enter(self).object);
    if (!set) return answerForDeadObject("CAnimSet", "ParseAnim", self);
    const char* content = nullptr;
    unsigned offset = 0;
    int flags = 0;
    unsigned char createAct = 1, shader = 0;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "sI|Ibb", const_cast<char**>(names), &content, &offset,
                                     &flags, &createAct, &shader)) {
        ReportPyError();
        Py_RETURN_NONE;
    }
    AnimText text(content, offset);
    set->parseAnim(text, initFlags(flags, createAct, shader, keywords));
    Py_RETURN_NONE;
}

// --- Parts ---

static const ScriptType& typeOfPart(PartKind kind) {
    if (isPlainSprite(kind)) return cSprite;
    return isParticles(kind) ? cParticleSystem : cNode;
}

/// Always a new wrapper, so that it has the type of the part's kind whatever the node was wrapped as before.
static PyObject* getAnimByName(CAnimSet& set, const std::string& name) {
    const COneAnim* part = set.getAnimByName(name);
    if (!part) Py_RETURN_NONE;
    PyObject* wrapper = NewWrapperObject(typeOfPart(part->getAnimType()).python, true);
    if (wrapper) PyWrapper::from(wrapper)->link(part->getNode());
    return wrapper;
}

static std::vector<std::string> getAnimNameList(CAnimSet& set, AnyArguments) {
    std::vector<std::string> names;
    for (const auto& part : set.getParts()) names.push_back(part->getName());
    return names;
}

static PyObject* getAllPlist(CAnimSet& set, AnyArguments) {
    std::vector<std::string> plists;
    for (const auto& part : set.getParts()) {
        plists.insert(plists.end(), part->getDescription().plists.begin(), part->getDescription().plists.end());
    }
    const PyOwned list(toScript(plists));
    return list ? PySet_New(list.get()) : nullptr;
}

static PyObject* stopActionByTag(CAnimSet& set, int tag) {
    if (!set.getActionByTag(tag)) Py_RETURN_FALSE;
    set.stopActionByTag(tag);
    Py_RETURN_TRUE;
}

// --- The type ---

/// Wrong arguments are printed, and the script goes on.
template <FixedText Name, auto Function, PyObject* (*Answer)() = answerNone, typename... Keywords>
static constexpr ScriptMethod tolerant(Keywords... keywords) {
    return forgivingMethod<"CAnimSet", Name, Function, Answer>(Name.text, keywords...);
}
template <FixedText Name, auto Function>
static constexpr ScriptMethod plain() {
    return method<"CAnimSet", Name, Function>(Name.text);
}

static constexpr ScriptMethod animSetMethods[] = {
    function<[](AnyArguments) { clearFileCache(); }>("ClearFileCache"),
    forgivingFunction<[](bool noParticle, bool noBlend, unsigned fileCacheLimit) {
        animationLimits = {noParticle, noBlend, fileCacheLimit};
    }>("LimitAnim(noParticle, noBlend, fileCacheLimit)"),
    plainMethod("InitWithFile(path, extParams=0, createAct=1, bShader=0) -> flag", guarded<initAnimSetWithFile>),
    plainMethod("ParseAnim(text, offset, extParams=0, createAct=1, bShader=0)", guarded<parseAnim>),
    plain<"Clone", [](CAnimSet& set, AnyArguments) { return Owned<CAnimSet>{set.clone()}; }>(),

    plain<"GetName", [](CAnimSet& set, AnyArguments) { return set.getName(); }>(),
    plain<"GetPath", [](CAnimSet& set, AnyArguments) { return set.getPath(); }>(),
    plain<"GetValuableRect", [](CAnimSet& set, AnyArguments) { return set.getHeader().valuableRect; }>(),
    plain<"GetKeyPoint", [](CAnimSet& set, AnyArguments) { return set.getHeader().keyPoint; }>(),
    plain<"GetRowCol",
          [](CAnimSet& set, AnyArguments) { return std::tuple(set.getHeader().row, set.getHeader().column); }>(),
    tolerant<"GetAnimByName(name)", getAnimByName>(),
    plain<"GetAnimNameList", getAnimNameList>(),
    plain<"GetAllPlist", getAllPlist>(),

    tolerant<"PlayAnim", [](CAnimSet& set, Opt<bool> restart, Opt<bool> loop) { set.playAnim(restart, loop); }>(
        "bOverSet", "bIsLoop"),
    tolerant<"SetAnim(state)", [](CAnimSet& set, const char* state, Opt<bool> loop) { set.setAnim(state, loop); }>(
        "bIsLoop"),
    tolerant<"AddAnim(state)", [](CAnimSet& set, const char* state, Opt<bool> loop) { set.addAnim(state, loop); }>(
        "bIsLoop")
        .about("Begins when the states before it have ended."),
    tolerant<"SetAnimByIndex(index)",
             [](CAnimSet& set, int index, Opt<bool> loop) { set.setAnimByIndex(index, loop); }>("bIsLoop"),
    tolerant<"AddAnimByIndex(index)",
             [](CAnimSet& set, int index, Opt<bool> loop) { set.addAnimByIndex(index, loop); }>("bIsLoop"),
    tolerant<"PlayAnimByState(state)",
             [](CAnimSet& set, const char* state, Opt<bool> loop) { set.playAnimByState(state, loop); }>("bIsLoop")
        .about("At once, past those that wait."),
    plain<"GetStateName", [](CAnimSet& set, AnyArguments) { return set.getStateName(); }>(),
    plain<"GetAllStates", [](CAnimSet& set, AnyArguments) { return set.getAllStates(); }>(),
    plain<"StopAnim", [](CAnimSet& set, AnyArguments) { set.stopAnim(); }>(),
    plain<"PauseAnim", [](CAnimSet& set) { set.pauseAnim(); }>(),
    plain<"ResumeAnim", [](CAnimSet& set) { set.resumeAnim(); }>(),
    tolerant<"StepAnim(seconds)", [](CAnimSet& set, float seconds) { set.stepAnim(seconds); }>(),
    tolerant<"UpdateAnim(progress)", [](CAnimSet& set, float progress) { set.updateAnim(progress); }>(),
    plain<"GetAnimDuration", [](CAnimSet& set) { return set.getAnimDuration(); }>(),
    tolerant<"SetAnimSpeed(speed)", [](CAnimSet& set, float speed) { set.setAnimSpeed(speed); }>(),
    plain<"GetAnimSpeed", [](CAnimSet& set) { return set.getAnimSpeed(); }>(),
    tolerant<"EnableSetupToFirstFramePos(enabled)",
             [](CAnimSet& set, bool enable) { set.enableSetupToFirstFramePos(enable); }>(),
    tolerant<"FindActionByTag(tag)",
             [](CAnimSet& set, int tag) { return PyBool_FromLong(set.getActionByTag(tag) != nullptr); }, answerFalse>(),
    tolerant<"StopActionByTag(tag)", stopActionByTag, answerFalse>(),

    tolerant<"SetGrey(grey)", [](CAnimSet& set, bool grey) { set.setGrey(grey); }>(),
    plain<"GetGrey", [](CAnimSet& set, AnyArguments) { return PyBool_FromLong(set.isGrey()); }>(),
    tolerant<"SetLight(level)", [](CAnimSet& set, float level) { set.setLight(level); }>(),
    tolerant<"SetGlobalZ(z)", [](CAnimSet& set, float z) { set.setGlobalZOrderRecursive(z); }>(),
    tolerant<"SetSpritesGZ(z)", [](CAnimSet& set, float z) { set.setSpritesGlobalZ(z); }>(),
    tolerant<"SetParticlesGZ(z)", [](CAnimSet& set, float z) { set.setParticlesGlobalZ(z); }>(),
    plainMethod("SetCustomEffect", [](PyObject*, PyObject*, PyObject*) { return answerNone(); }),
};

extern ScriptType cAnimSet;
ScriptType cAnimSet{
    .name = "CAnimSet",
    .wraps = &scriptTypeOf<CAnimSet>,
    .methods = animSetMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return CAnimSet::create(); }>(),
};

}  // namespace engine
