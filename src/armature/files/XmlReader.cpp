#include <tinyxml2.h>

#include <optional>

#include "armature/data/TransformHelp.h"
#include "armature/files/readers.h"
#include "armature/files/records.h"
#include "base/utils.h"
#include "math/angles.h"

namespace engine::armature {

namespace {

using Element = tinyxml2::XMLElement;

/// From here on positions have attributes of their own for the plane.
constexpr float versionWithPlaneNames = 2.0f;

void forEach(const Element* parent, const char* name, auto function) {
    if (!parent) return;
    for (auto* child = parent->FirstChildElement(name); child; child = child->NextSiblingElement(name))
        function(*child);
}

/// Leaves out those without a "name".
void forEachNamed(const Element* parent, const char* name, auto function) {
    forEach(parent, name, [&](const Element& child) {
        if (child.Attribute("name")) function(child);
    });
}

std::string textOf(const Element& element, const char* name) {
    const char* text = element.Attribute(name);
    return text ? text : "";
}

float realOf(const Element& element, const char* name, float otherwise = 0) {
    if (const char* text = element.Attribute(name)) utils::readNumbers(text, {&otherwise, 1});
    return otherwise;
}

int easingOf(const Element& element) {
    constexpr int inAndOut = 2, sineInOut = 3;
    const int easing = element.IntAttribute("twE");  // "NaN" is no int, and so gives 0.
    return easing == inAndOut ? sineInOut : easing;
}

BlendFunc blendFuncOf(const Element& frame) {
    constexpr unsigned one = 1, oneMinusSourceColor = 0x301, oneMinusSourceAlpha = 0x303, destinationColor = 0x306;
    enum { multiply = 3, screen = 5, add = 8 };
    switch (frame.IntAttribute("bd")) {
        case multiply:
            return {destinationColor, oneMinusSourceAlpha};
        case screen:
            return {one, oneMinusSourceColor};
        case add:
            return BlendFunc::ADDITIVE;
        default:
            return BlendFunc::ALPHA_PREMULTIPLIED;
    }
}

void readColor(const Element& color, BaseData& pose) {
    const auto channel = [&](const char* offset, const char* percent, int defaultOffset = 0) {
        return cutToInt(color.IntAttribute(offset, defaultOffset) + 2.55 * color.IntAttribute(percent));
    };
    pose.hasColor = true;
    pose.alpha = channel("a", "aM");
    pose.red = channel("r", "rM");
    pose.green = channel("g", "gM");
    pose.blue = channel("b", "bM", 100);
}

RefPtr<BoneData> readBone(const Element& element) {
    const auto bone = makeData<BoneData>();
    bone->name = textOf(element, "name");
    bone->parentName = textOf(element, "parent");
    bone->zOrder = element.IntAttribute("z");
    forEach(&element, "d", [&](const Element& child) {
        const auto display = makeDisplay(child.IntAttribute("isArmature") ? DISPLAY_ARMATURE : DISPLAY_SPRITE);
        display->displayName = textOf(child, "name");
        bone->addDisplay(display);
    });
    return bone;
}

/// Walks along the key frames of a parent bone as those of its child are read.
class ParentFrames {
public:
    explicit ParentFrames(const Element* bone) : _next(bone ? bone->FirstChildElement("f") : nullptr) {}

    /// Null for a bone without key frames.
    const Element* at(int64_t time) {
        while (_next && (!_current || time < _start || time >= _start + _duration)) {
            _current = std::exchange(_next, _next->NextSiblingElement("f"));
            _start += _duration;
            _duration = _current->IntAttribute("dr", _duration);
        }
        return _current;
    }

private:
    const Element* _next;
    const Element* _current = nullptr;
    int64_t _start = 0;
    int _duration = 0;
};

/// In XML y points down, angles are degrees, and every key frame is in the space of the armature.
class XmlReader {
public:
    XmlReader(const Element& root, LoadContext& context)
        : _root(root), _context(context), _xmlVersion(realOf(root, "version")) {}

    void read() {
        forEachNamed(_root.FirstChildElement("armatures"), "armature", [&](const Element& item) { addArmature(item); });
        forEachNamed(_root.FirstChildElement("animations"), "animation",
                     [&](const Element& item) { addAnimation(item); });
        forEach(_root.FirstChildElement("TextureAtlas"), "SubTexture", [&](const Element& item) { addTexture(item); });
    }

private:
    std::optional<float> coordinate(const Element& element, std::string_view name) const {
        for (auto* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next()) {
            const std::string_view found = attribute->Name();
            if (!found.ends_with(name)) continue;
            const std::string_view prefix = found.substr(0, found.size() - name.size());
            if (_xmlVersion < versionWithPlaneNames ? !prefix.empty() : !prefix.ends_with("2d_")) continue;
            if (float value = 0; utils::readNumbers(attribute->Value(), {&value, 1})) return value;
        }
        return std::nullopt;
    }

    void addArmature(const Element& element) {
        ArmatureData& armature = *_context.armatures.emplace_back(makeData<ArmatureData>());
        armature.name = textOf(element, "name");
        forEachNamed(&element, "b", [&](const Element& bone) { armature.addBone(readBone(bone)); });
        _armatures[armature.name] = &armature;
    }

    const ArmatureData* findArmature(const std::string& name) const {
        if (const auto own = _armatures.find(name); own != _armatures.end()) return own->second;
        return _context.findArmature ? _context.findArmature(name) : nullptr;
    }

    void addAnimation(const Element& element) {
        const ArmatureData* armature = findArmature(textOf(element, "name"));
        if (!armature) return;
        AnimationData& animation = *_context.animations.emplace_back(makeData<AnimationData>());
        animation.name = textOf(element, "name");
        forEachNamed(&element, "mov",
                     [&](const Element& item) { animation.addMovement(readMovement(item, *armature)); });
    }

    RefPtr<MovementData> readMovement(const Element& element, const ArmatureData& armature) const {
        const auto movement = makeData<MovementData>();
        movement->name = textOf(element, "name");
        movement->duration = element.IntAttribute("dr");
        movement->durationTo = element.IntAttribute("to");
        movement->durationTween = element.IntAttribute("drTW");
        movement->loop = element.IntAttribute("lp", 1) != 0;
        movement->easing = easingOf(element);
        readMovementBones(element, armature, *movement);
        return movement;
    }

    void readMovementBones(const Element& element, const ArmatureData& armature, MovementData& movement) const {
        std::unordered_map<std::string, const Element*> bones;
        forEachNamed(&element, "b", [&](const Element& bone) { bones.try_emplace(textOf(bone, "name"), &bone); });

        for (const Element* child = element.FirstChildElement("b"); child;) {
            const char* name = child->Attribute("name");
            const bool repeated = name && movement.getBoneMovement(name);
            if (const BoneData* bone = name && !repeated ? armature.getBone(name) : nullptr) {
                const Element* parent = bone->parentName.empty() ? nullptr : bones[bone->parentName];
                movement.addBoneMovement(readMovementBone(*child, ParentFrames(parent)));
            }
            child = child->NextSiblingElement(repeated ? nullptr : "b");
        }
    }

    RefPtr<MovementBoneData> readMovementBone(const Element& element, ParentFrames parentFrames) const {
        const auto bone = makeData<MovementBoneData>();
        bone->name = textOf(element, "name");
        bone->scale = realOf(element, "sc", 1);
        bone->delay = realOf(element, "dl");
        if (bone->delay > 0) bone->delay -= 1;
        int64_t time = 0;
        forEach(&element, "f", [&](const Element& child) {
            const auto frame = readFrame(child);
            if (const Element* parentFrame = parentFrames.at(time)) {
                BaseData parent;
                readPlace(*parentFrame, parent, 1);
                TransformHelp::transformFromParent(*frame, parent);
            }
            bone->addFrame(frame);
            time += frame->duration;
        });
        finishFrames(*bone, firstDataVersion);
        return bone;
    }

    void readPlace(const Element& frame, BaseData& pose, float scale) const {
        pose.x = coordinate(frame, "x").value_or(0) * scale;
        pose.y = -coordinate(frame, "y").value_or(0) * scale;
        pose.skewX = realOf(frame, "kX") * radiansPerDegree;
        pose.skewY = realOf(frame, "kY") * -radiansPerDegree;
    }

    RefPtr<FrameData> readFrame(const Element& element) const {
        const auto frame = makeData<FrameData>();
        readPlace(element, *frame, _context.positionScale);
        frame->movementName = textOf(element, "mov");
        frame->eventName = textOf(element, "evt");
        frame->soundName = textOf(element, "sd");
        frame->soundEffectName = textOf(element, "sdE");
        frame->isTweenFrame = element.BoolAttribute("tweenFrame", true);
        frame->scaleX = realOf(element, "cX", 1);
        frame->scaleY = realOf(element, "cY", 1);
        frame->duration = element.IntAttribute("dr", 1);
        frame->displayIndex = element.IntAttribute("dI");
        frame->zOrder = element.IntAttribute("z");
        frame->rotationTurns = realOf(element, "twR");
        frame->blendFunc = blendFuncOf(element);
        frame->easing = easingOf(element);
        if (const Element* color = element.FirstChildElement("colorTransform")) readColor(*color, *frame);
        return frame;
    }

    void addTexture(const Element& element) {
        TextureData& texture = *_context.textures.emplace_back(makeData<TextureData>());
        texture.name = textOf(element, "name");
        const float width = realOf(element, "width");
        const float height = realOf(element, "height");
        if (const auto x = coordinate(element, "pX"); x && width != 0) texture.pivotX = *x / width;
        if (const auto y = coordinate(element, "pY"); y && height != 0) texture.pivotY = (height - *y) / height;
        forEach(&element, "con", [&](const Element& child) {
            const auto contour = makeData<ContourData>();
            forEach(&child, "con_vt", [&](const Element& at) {
                contour->addVertex({realOf(at, "x"), -realOf(at, "y")});
            });
            texture.addContour(contour);
        });
    }

    const Element& _root;
    LoadContext& _context;
    float _xmlVersion;
    std::unordered_map<std::string, const ArmatureData*> _armatures;
};

}  // namespace

bool parseXml(std::string_view text, LoadContext& context) {
    tinyxml2::XMLDocument document;
    if (document.Parse(text.data(), text.size()) != tinyxml2::XML_SUCCESS || !document.RootElement()) return false;
    XmlReader(*document.RootElement(), context).read();
    return true;
}

}  // namespace engine::armature
