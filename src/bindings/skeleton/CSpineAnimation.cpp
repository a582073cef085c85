#include "base/Scheduler.h"
#include "base/log.h"
#include "bindings/nameResults.h"
#include "scene/Director.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"
#include "skeleton/SpineAnimationExtend.h"
#include "skeleton/SpineAnimationManager.h"
#include "skeleton/SpineBone.h"
#include "skeleton/SpineTrackEntry.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine {

using namespace spine;

extern ScriptType cNode;

// --- Creation ---

static SpineAnimation* createSpine(const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
    SpineAnimation* node = SpineAnimationManager::getInstance()->createWithFile(skeleton, atlas, scale);
    if (!node) logError("ERROR:CSpineAnimation create failed!");
    return node;
}

template <auto Create>
static Owned<SpineAnimation> createAndDropManager(const char* skeleton, const char* atlas, Opt<float, 1.0f> scale) {
    SpineAnimation* node = (SpineAnimationManager::getInstance()->*Create)(skeleton, atlas, scale);
    SpineAnimationManager::destroyInstance();
    return {node};
}

// --- Listeners. What is neither None nor can be called leaves the earlier one in place ---

static bool isListener(PyObject* object) {
    return object == Py_None || PyCallable_Check(object);
}

template <TrackReport::Kind Kind>
static void setListener(SpineAnimation& node, PyObject* listener) {
    if (isListener(listener)) node.setCallback(Kind, ScriptCallback(listener));
}

template <TrackReport::Kind Kind>
static PyObject* setTrackListener(SpineAnimation&, SpineTrackEntry& handle, PyObject* listener) {
    TrackEntry* entry = handle.getTrackEntry();
    if (!entry) return PyErr_Format(PyExc_SystemError, "the track entry is gone, or its animation wasn't found");
    if (isListener(listener)) SpineAnimation::setTrackCallback(*entry, Kind, ScriptCallback(listener));
    Py_RETURN_NONE;
}

// --- Tracks ---

static PyObject* setMix(SpineAnimation& node, Opt<const char*> from, Opt<const char*> to, Opt<float> duration) {
    if (!from || !to) return PyErr_Format(PyExc_TypeError, "SetMix() needs the names of both animations");
    node.setMix(from.value, to.value, duration);
    Py_RETURN_NONE;
}

static PyObject* getQueuedNames(SpineAnimation& node, int index) {
    const AnimationState::Track* track = node.findTrack(index);
    if (!track) Py_RETURN_NONE;
    std::vector<std::string> names;
    for (const auto& entry : *track) names.push_back(entry->animation->name);
    return toScript(names);
}

static PyObject* getQueuedDuration(SpineAnimation& node, int index, const std::string& name) {
    const AnimationState::Track* track = node.findTrack(index);
    if (!track) Py_RETURN_NONE;
    for (const auto& entry : *track) {
        if (entry->animation->name == name) return toScript(entry->animation->duration);
    }
    Py_RETURN_NONE;
}

static PyObject* getRunningAnimation(SpineAnimation& node, Opt<int, -1> wanted) {
    std::map<int, std::string> names;
    for (int index = 0; const AnimationState::Track* track = node.findTrack(index); ++index) {
        if (!track->empty()) names[index] = track->front()->animation->name;
    }
    if (wanted == -1) return dictOrNone(names);
    if (!names.contains(wanted)) Py_RETURN_NONE;
    return listOrNone({names[wanted]});
}

static PyObject* getCurrentTimeDict(SpineAnimation& node) {
    std::map<std::string, float> times;
    for (int index = 0; node.findTrack(index); ++index) {
        if (const auto time = node.getCurrentTimeOnTrackIndex(index)) times[std::to_string(index)] = *time;
    }
    return times.empty() && !node.getTracks().empty() ? PyDict_New() : dictOrNone(times);
}

// --- What the skeleton is made of ---

template <typename T>
static std::vector<std::string> namesOf(const std::vector<T>& items) {
    std::vector<std::string> names;
    for (const T& item : items) names.push_back(item.name);
    return names;
}

static PyObject* getAnimationDurationDict(SpineAnimation& node, Opt<const char*> name) {
    if (name) return toScript(node.getAnimationDuration(name.value));
    std::map<std::string, float> durations;
    for (const AnimationData& animation : node.getSkeletonData().animations) {
        durations.emplace(animation.name, animation.duration);
    }
    return dictOrNone(durations);
}

static PyObject* getBonesNamesDict(SpineAnimation& node) {
    std::map<std::string, std::string> names;
    for (const std::string& name : node.getBoneNames()) names.emplace(std::to_string(names.size()), name);
    return dictOrNone(names);
}

static PyObject* getCurrentSkinName(SpineAnimation& node) {
    const std::string name = node.getCurrentSkinName();
    return toScript(name.empty() ? nullptr : name.c_str());
}

static PyObject* getPlaceholdersOnSlot(SpineAnimation& node, const std::string& slot, Opt<bool> hasSkinInfo) {
    const std::map<std::string, std::string> skinsByName = node.getPlaceholdersOnSlot(slot);
    if (hasSkinInfo) return dictOrNone(skinsByName);
    std::vector<std::string> names;
    for (const auto& [name, skin] : skinsByName) names.push_back(name);
    return listOrNone(names);
}

static void replaceAttachment(SpineAnimation& node, const std::string& slot, const std::string& name,
                              const std::string& frame) {
    const RefPtr<SpineAnimationExtend> extended = dynamic_cast<SpineAnimationExtend*>(&node);
    if (!extended) return;
    Director::getInstance()->getScheduler()->performFunctionInMainThread(
        [=] { extended->replaceAttachment(slot, name, frame); });
}

static extension::ShaderSprite* getAttachment(SpineAnimation& node, const std::string& slot, const std::string& name) {
    const auto* extended = dynamic_cast<SpineAnimationExtend*>(&node);
    return extended ? extended->getAttachment(slot, name) : nullptr;
}

// --- The types. They differ in what wrong arguments give: their own error, None, or an Exception ---

static PyObject* raiseException() {
    return PyErr_Format(PyExc_Exception, "CSpineAnimation");
}

template <FixedText Name, auto Function, typename... Keywords>
static constexpr ScriptMethod orError(Keywords... keywords) {
    return method<"SpineAnimation", Name, Function>(Name.text, keywords...);
}
template <FixedText Name, auto Function, typename... Keywords>
static constexpr ScriptMethod orNone(Keywords... keywords) {
    return forgivingMethod<"SpineAnimation", Name, Function>(Name.text, keywords...);
}
template <FixedText Name, auto Function, typename... Keywords>
static constexpr ScriptMethod orException(Keywords... keywords) {
    return forgivingMethod<"SpineAnimation", Name, Function, raiseException>(Name.text, keywords...);
}

static constexpr ScriptMethod animationMethods[] = {
    forgivingFunction<createAndDropManager<&SpineAnimationManager::createWithFile>>("CreateWithFile(skeleton, atlas)",
                                                                                    "scale"),
    forgivingFunction<createAndDropManager<&SpineAnimationManager::createFromSpriteFrame>>(
        "CreateFromSpriteFrame(skeleton, atlas)", "scale"),

    orException<"SetAnimation(track, name)",
                [](SpineAnimation& node, int track, const char* name, Opt<bool, true> loop) {
                    return SpineTrackEntry::create(node.setAnimation(track, name, loop));
                }>("loop"),
    orException<"AddAnimation(track, name)",
                [](SpineAnimation& node, int track, const char* name, Opt<bool, true> loop, Opt<float> delay) {
                    return SpineTrackEntry::create(node.addAnimation(track, name, loop, delay));
                }>("loop", "delay"),
    orException<"SetMix", setMix>("fromAnimaiton", "toAnimation", "duration"),
    orException<"GetRunningTrackEntryAnimationNames(track)", getQueuedNames>(),
    orException<"GetTrackEntryAnimationDurationByName(track, name)", getQueuedDuration>(),
    orNone<"GetRunningAnimation", getRunningAnimation>("trackIndex"),

    orError<"SetStartListener(callback)", setListener<TrackReport::START>>(),
    orError<"SetEndListener(callback)", setListener<TrackReport::END>>(),
    orError<"SetCompleteListener(callback)", setListener<TrackReport::COMPLETE>>(),
    orError<"SetEventListener(callback)", setListener<TrackReport::EVENT>>(),
    orError<"SetTrackStartListener(entry, callback)", setTrackListener<TrackReport::START>>(),
    orError<"SetTrackEndListener(entry, callback)", setTrackListener<TrackReport::END>>(),
    orError<"SetTrackCompleteListener(entry, callback)", setTrackListener<TrackReport::COMPLETE>>(),
    orError<"SetTrackEventListener(entry, callback)", setTrackListener<TrackReport::EVENT>>(),

    orException<"SetTimeScale(scale)", [](SpineAnimation& node, float scale) { node.setTimeScale(scale); }>(),
    orError<"GetTimeScale", [](SpineAnimation& node) { return std::tuple(node.getTimeScale()); }>(),
    orException<"GotoPlay(seconds)", [](SpineAnimation& node, float seconds) { node.gotoPlay(seconds); }>(),
    orException<"GotoPause(seconds)", [](SpineAnimation& node, float seconds) { node.gotoPause(seconds); }>(),
    orException<"SetForward(forward)", [](SpineAnimation& node, bool forward) { node.setForward(forward); }>(),
    orNone<"EnableSetupToFirstFramePose(enabled)",
           [](SpineAnimation& node, bool hold) { node.setHoldFirstFrame(hold); }>(),
    orError<"GetCurrentTimeDict", getCurrentTimeDict>(),
    orException<"GetCurrentTimeOnTrackIndex(track)",
                [](SpineAnimation& node, int track) { return valueOrNone(node.getCurrentTimeOnTrackIndex(track)); }>(),

    orError<"GetSkeletonSize", [](SpineAnimation& node) { return std::tuple<int, int>(node.getSkeletonSize()); }>(),
    orError<"GetAnimationNames", [](SpineAnimation& node) { return namesOf(node.getSkeletonData().animations); }>(),
    orNone<"GetAnimationDurationDict", getAnimationDurationDict>("name"),
    orError<"GetSkinNames", [](SpineAnimation& node) { return listOrNone(namesOf(node.getSkeletonData().skins)); }>(),
    orException<"SetSkin(name)", [](SpineAnimation& node, const char* name) { return node.setSkin(name); }>(),
    orError<"GetCurrentSkinName", getCurrentSkinName>(),
    orNone<"GetSlotsTuple",
           [](SpineAnimation& node, const std::optional<std::string>& bone) {
               return tupleOrNone(node.getSlotNames(bone.value_or("")));
           }>("targetBoneName"),
    orNone<"GetPlaceholdersOnSlot(slot)", getPlaceholdersOnSlot>("hasSkinInfo"),

    orError<"GetBonesNamesDict", getBonesNamesDict>(),
    orNone<"GetBoneIndexByName(name)",
           [](SpineAnimation& node, const char* name) { return valueOrNone(node.getBoneIndexByName(name)); }>(),
    orNone<"GetBoneByName(name)",
           [](SpineAnimation& node, const char* name, Opt<bool, true> cover) {
               return Owned<SpineBone>{node.getBoneByName(name, cover)};
           }>("cover"),
    orError<"IsGrey", [](SpineAnimation& node) { return node.isGrey(); }>(),
    orError<"SetGrey(grey)", [](SpineAnimation& node, bool grey) { node.setGrey(grey); }>(),
    orNone<"ReplaceAttachment(slot, name, frame)", replaceAttachment>(),
    orNone<"GetAttachment(slot, name)", getAttachment>(),
};

extern ScriptType cSpineAnimation;
ScriptType cSpineAnimation{
    .name = "CSpineAnimation",
    .wraps = &scriptTypeOf<SpineAnimation>,
    .methods = animationMethods,
    .ancestor = &cNode,
    .creator = creator<createSpine>("(skeleton, atlas)", "scale"),
    .creationError = "CSpineAnimation",
};

extern ScriptType cSpineTrackEntry;
ScriptType cSpineTrackEntry{.name = "CSpineTrackEntry", .wraps = &scriptTypeOf<SpineTrackEntry>};

}  // namespace engine
