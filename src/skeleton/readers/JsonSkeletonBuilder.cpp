#include <rapidjson/error/en.h>

#include <charconv>

#include "base/log.h"
#include "files/JsonValue.h"
#include "skeleton/readers/SkeletonBuilder.h"

namespace engine::spine {

namespace {

using Kind = Timeline::Kind;

Vec2 readPair(JsonValue json, const char* x, const char* y, float otherwise = 0) {
    return {json[x].number(otherwise), json[y].number(otherwise)};
}

/// "RRGGBBAA". A channel that can't be read is -1.
Tint readColor(JsonValue json) {
    if (!json.exists()) return untinted;
    const std::string digits = json.text();
    Tint color = {-1, -1, -1, -1};
    for (size_t i = 0; digits.size() == 8 && i < color.size(); ++i) {
        const char* first = digits.data() + 2 * i;
        unsigned value = 0;
        if (std::from_chars(first, first + 2, value, 16).ptr == first + 2) color[i] = static_cast<float>(value) / 255;
    }
    return color;
}

float readBendDirection(JsonValue json) {
    return json["bendPositive"].flag(true) ? 1 : -1;
}

Timeline::Values readMixes(JsonValue json) {
    return {json["rotateMix"].number(1), json["translateMix"].number(1), json["scaleMix"].number(1),
            json["shearMix"].number(1)};
}

std::vector<Vec2> toPoints(const std::vector<float>& numbers, float scale) {
    std::vector<Vec2> points;
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) points.push_back(Vec2(numbers[i], numbers[i + 1]) * scale);
    return points;
}

/// Overwrites the values that the JSON gives.
EventData readEventValues(JsonValue json, EventData event) {
    event.intValue = json["int"].integer(event.intValue);
    event.floatValue = json["float"].number(event.floatValue);
    if (const auto text = json["string"].textIfAny()) event.stringValue = text;
    return event;
}

class JsonSkeletonBuilder : public SkeletonBuilder {
public:
    enum Version { V3_2_01, V3_4_02 };

    JsonSkeletonBuilder(SkeletonReader& reader, std::string_view text, Version version)
        : SkeletonBuilder(reader), _text(text), _isOld(version == V3_2_01) {}

private:
    /// A mesh whose parent may lie in a skin that is still to come.
    struct LinkedMesh {
        Attachment* mesh;
        size_t slot;
        JsonValue json;
    };
    /// Where a skin keeps what it has for a slot that doesn't exist.
    static constexpr size_t noSlot = SIZE_MAX;

    void readAll() override {
        const rapidjson::Document document = parseJson(_text);
        if (document.HasParseError()) {
            fail("Invalid skeleton JSON: ", rapidjson::GetParseError_En(document.GetParseError()));
        }
        const JsonValue root = document, header = root["skeleton"];
        _data->hash = header["hash"].text();
        _data->version = header["spine"].text();
        _data->size = {header["width"].number(), header["height"].number()};
        for (const JsonValue bone : root["bones"].items()) readBone(bone);
        for (const JsonValue constraint : root["ik"].items()) readIkConstraint(constraint);
        for (const JsonValue constraint : root["transform"].items()) readTransformConstraint(constraint);
        if (!_isOld && !root["path"].items().empty()) log("Spine: path constraints and their timelines are skipped");
        for (const JsonValue slot : root["slots"].items()) readSlot(slot);
        for (const auto& [name, skin] : root["skins"].members()) readSkin(name, skin);
        for (const LinkedMesh& linked : _linkedMeshes) link(linked);
        for (const auto& [name, event] : root["events"].members()) {
            _data->events.push_back(readEventValues(event, {}));
            _data->events.back().name = name;
        }
        for (const auto& [name, animation] : root["animations"].members()) readAnimation(name, animation);
    }

    template <typename T>
    static size_t find(const std::vector<T>& items, const std::string& name, const char* error) {
        const std::optional<size_t> index = indexOfName(items, name);
        if (!index) fail(error, name);
        return *index;
    }
    size_t findBone(JsonValue name, const char* error) const { return find(_data->bones, name.text(), error); }
    size_t findSlot(const std::string& name) const { return find(_data->slots, name, "Slot not found: "); }
    const char* deformKey() const { return _isOld ? "ffd" : "deform"; }

    // --- Bones, constraints and slots ---

    void readBone(JsonValue json) {
        BoneData bone;
        bone.name = json["name"].text();
        if (json["parent"].exists()) bone.parent = findBone(json["parent"], "Parent bone not found: ");
        bone.length = json["length"].number() * _scale;
        bone.setup = {readPair(json, "x", "y") * _scale, json["rotation"].number(),
                      readPair(json, "scaleX", "scaleY", 1), readPair(json, "shearX", "shearY")};
        bone.inheritRotation = json["inheritRotation"].flag(true);
        bone.inheritScale = json["inheritScale"].flag(true);
        _data->bones.push_back(bone);
    }

    void readIkConstraint(JsonValue json) {
        IkConstraint& constraint = _data->ikConstraints.emplace_back();
        constraint.name = json["name"].text();
        for (const JsonValue bone : json["bones"].items()) {
            constraint.bones.push_back(findBone(bone, "IK bone not found: "));
        }
        constraint.target = findBone(json["target"], "Target bone not found: ");
        constraint.bendDirection = readBendDirection(json);
        constraint.mix = json["mix"].number(1);
    }

    void readTransformConstraint(JsonValue json) {
        TransformConstraint& constraint = _data->transformConstraints.emplace_back();
        constraint.name = json["name"].text();
        const auto add = [&](JsonValue bone) {
            constraint.bones.push_back(findBone(bone, "Transform bone not found: "));
        };
        if (_isOld) {
            add(json["bone"]);
        } else {
            std::ranges::for_each(json["bones"].items(), add);
        }
        constraint.target = findBone(json["target"], "Target bone not found: ");
        constraint.rotation = json["rotation"].number();
        constraint.position = readPair(json, "x", "y") * _scale;
        constraint.scale = readPair(json, "scaleX", "scaleY");
        constraint.shearY = json["shearY"].number();
        constraint.mixes = readMixes(json);
    }

    void readSlot(JsonValue json) {
        SlotData& slot = _data->slots.emplace_back();
        slot.bone = findBone(json["bone"], "Slot bone not found: ");
        slot.name = json["name"].text();
        slot.color = readColor(json["color"]);
        slot.attachmentName = json["attachment"].text();
        const std::string blend = json["blend"].text();
        if (blend == "additive") slot.blend = SlotData::Blend::ADDITIVE;
        if (blend == "multiply") slot.blend = SlotData::Blend::MULTIPLY;
        if (blend == "screen") slot.blend = SlotData::Blend::SCREEN;
    }

    // --- Skins ---

    void readSkin(const std::string& name, JsonValue json) {
        Skin skin{name};
        for (const auto& [slotName, attachments] : json.members()) {
            const size_t slot = indexOfName(_data->slots, slotName).value_or(noSlot);
            for (const auto& [placeholder, attachment] : attachments.members()) {
                skin.slots[slot][placeholder] = &readAttachment(attachment, slot, placeholder);
            }
        }
        _data->skins.push_back(std::move(skin));
    }

    Attachment::Type typeNamed(const std::string& type) const {
        if (type == "region") return Attachment::Type::REGION;
        if (type == "mesh" || type == "linkedmesh" || (_isOld && type == "weightedmesh")) return Attachment::Type::MESH;
        if (type == "boundingbox") return Attachment::Type::BOUNDING_BOX;
        if (type == "path") return Attachment::Type::PATH;
        fail("Unknown attachment type: ", type);
    }

    Attachment& readAttachment(JsonValue json, size_t slot, const std::string& placeholder) {
        const std::string name = json["name"].text(placeholder);
        const Attachment::Type type = typeNamed(json["type"].text("region"));
        Attachment& attachment = addAttachment(type, name, json["path"].text(name));
        attachment.color = readColor(json["color"]);
        if (type == Attachment::Type::REGION) {
            attachment.position = readPair(json, "x", "y") * _scale;
            attachment.scale = readPair(json, "scaleX", "scaleY", 1);
            attachment.rotation = json["rotation"].number();
            attachment.size = {json["width"].number(32) * _scale, json["height"].number(32) * _scale};
        } else if (type == Attachment::Type::BOUNDING_BOX) {
            const auto box = std::make_shared<Geometry>();
            box->points = toPoints(json["vertices"].numbers(), _scale);
            attachment.geometry = box;
        } else if (type == Attachment::Type::MESH && json["parent"].exists()) {
            _linkedMeshes.push_back({&attachment, slot, json});
        } else if (type == Attachment::Type::MESH) {
            attachment.geometry = readMesh(json);
        }
        return attachment;
    }

    std::shared_ptr<Geometry> readMesh(JsonValue json) const {
        const auto mesh = std::make_shared<Geometry>();
        const std::vector<float> uvs = json["uvs"].numbers(), vertices = json["vertices"].numbers();
        mesh->uvs = toPoints(uvs, 1);
        for (const JsonValue index : json["triangles"].items()) addTriangleIndex(*mesh, index.integer());
        if (vertices.size() == uvs.size()) {
            mesh->points = toPoints(vertices, _scale);
        } else {
            readWeights(vertices, *mesh);
        }
        return mesh;
    }

    /// For each vertex a count, then as many groups of bone, x, y and share. Where the list ends, the weights do.
    void readWeights(const std::vector<float>& list, Geometry& mesh) const {
        size_t next = 0;
        for (size_t vertex = 0; vertex < mesh.uvs.size(); ++vertex) {
            mesh.weightCounts.push_back(0);
            float count = next < list.size() ? list[next++] : 0;
            for (; count >= 1 && next + 4 <= list.size(); --count, next += 4) {
                addWeight(mesh, list[next], {list[next + 1], list[next + 2]}, list[next + 3]);
            }
        }
    }

    void link(const LinkedMesh& linked) const {
        const size_t skin = find(_data->skins, linked.json["skin"].text(defaultSkinName), "Skin not found: ");
        const std::string parentName = linked.json["parent"].text();
        const Attachment* parent = _data->skins[skin].find(linked.slot, parentName);
        if (!parent || parent->type != Attachment::Type::MESH) fail("Parent mesh not found: ", parentName);
        linked.mesh->geometry = parent->geometry;
        if (linked.json[deformKey()].flag(true)) linked.mesh->deformedWith = parent;
    }

    // --- Animations ---

    void readAnimation(const std::string& name, JsonValue json) {
        AnimationData animation{name};
        for (const auto& [slot, timelines] : json["slots"].members()) readSlotTimelines(animation, slot, timelines);
        for (const auto& [bone, timelines] : json["bones"].members()) readBoneTimelines(animation, bone, timelines);
        readConstraintTimelines(animation, Kind::IK, _data->ikConstraints, json["ik"]);
        readConstraintTimelines(animation, Kind::TRANSFORM, _data->transformConstraints, json["transform"]);
        for (const auto& [skin, slots] : json[deformKey()].members()) readDeformTimelines(animation, skin, slots);
        readDrawOrder(animation, _isOld && !json["drawOrder"].exists() ? json["draworder"] : json["drawOrder"]);
        for (const JsonValue key : json["events"].items()) {
            const size_t kind = find(_data->events, key["name"].text(), "Event not found: ");
            EventData event = readEventValues(key, _data->events[kind]);
            event.time = key["time"].number();
            addEvent(animation, std::move(event));
        }
        _data->animations.push_back(std::move(animation));
    }

    Timeline::Values readValues(Kind kind, JsonValue key) const {
        switch (kind) {
            case Kind::ROTATE:
                return {key["angle"].number()};
            case Kind::TRANSLATE:
                return {key["x"].number() * _scale, key["y"].number() * _scale};
            case Kind::SCALE:
            case Kind::SHEAR:
                return {key["x"].number(), key["y"].number()};
            case Kind::COLOR:
                return readColor(key["color"]);
            case Kind::IK:
                return {key["mix"].number(1), readBendDirection(key)};
            case Kind::TRANSFORM:
                return readMixes(key);
            default:
                return {};
        }
    }

    Timeline::Deform readDeform(JsonValue key) const {
        Timeline::Deform deform{static_cast<size_t>(std::max(key["offset"].integer(), 0)), key["vertices"].numbers()};
        for (float& offset : deform.offsets) offset *= _scale;
        return deform;
    }

    void readKeys(AnimationData& animation, Timeline timeline, JsonValue keys) const {
        for (const JsonValue key : keys.items()) {
            timeline.keys.push_back({key["time"].number(), readValues(timeline.kind, key)});
            if (timeline.kind == Kind::ATTACHMENT) timeline.attachmentNames.push_back(key["name"].text());
            if (timeline.kind == Kind::DEFORM) timeline.deforms.push_back(readDeform(key));
            if (const std::vector<float> curve = key["curve"].numbers(); curve.size() >= 4) {
                timeline.addBezier({curve[0], curve[1]}, {curve[2], curve[3]});
            } else if (key["curve"].text() == "stepped") {
                timeline.keys.back().curve = Timeline::Key::stepped;
            }
        }
        addTimeline(animation, std::move(timeline));
    }

    void readSlotTimelines(AnimationData& animation, const std::string& slotName, JsonValue timelines) const {
        const size_t slot = findSlot(slotName);
        for (const auto& [name, keys] : timelines.members()) {
            if (name != "color" && name != "attachment") fail("Invalid timeline type for a slot: ", name);
            readKeys(animation, {name == "color" ? Kind::COLOR : Kind::ATTACHMENT, slot}, keys);
        }
    }

    void readBoneTimelines(AnimationData& animation, const std::string& boneName, JsonValue timelines) const {
        static const std::map<std::string, Kind> kinds = {
            {"rotate", Kind::ROTATE}, {"translate", Kind::TRANSLATE}, {"scale", Kind::SCALE}, {"shear", Kind::SHEAR}};
        const size_t bone = find(_data->bones, boneName, "Bone not found: ");
        for (const auto& [name, keys] : timelines.members()) {
            if (!kinds.contains(name)) fail("Invalid timeline type for a bone: ", name);
            readKeys(animation, {kinds.at(name), bone}, keys);
        }
    }

    /// An unknown name stands for the first constraint.
    template <typename Constraint>
    void readConstraintTimelines(AnimationData& animation, Kind kind, const std::vector<Constraint>& constraints,
                                 JsonValue timelines) const {
        if (constraints.empty()) return;
        for (const auto& [name, keys] : timelines.members()) {
            readKeys(animation, {kind, indexOfName(constraints, name).value_or(0)}, keys);
        }
    }

    void readDeformTimelines(AnimationData& animation, const std::string& skinName, JsonValue slots) const {
        const Skin* skin = findByName(_data->skins, skinName);
        for (const auto& [slotName, meshes] : slots.members()) {
            const size_t slot = indexOfName(_data->slots, slotName).value_or(noSlot);
            for (const auto& [name, keys] : meshes.members()) {
                Timeline timeline = deformTimeline(skin, slot, name);
                if (slot != noSlot) readKeys(animation, std::move(timeline), keys);
            }
        }
    }

    void readDrawOrder(AnimationData& animation, JsonValue keys) const {
        Timeline timeline{Kind::DRAW_ORDER};
        for (const JsonValue key : keys.items()) {
            std::vector<Timeline::Move> moves;
            for (const JsonValue move : key["offsets"].items()) {
                moves.push_back(drawOrderMove(findSlot(move["slot"].text()), move["offset"].integer()));
            }
            addDrawOrderKey(timeline, key["time"].number(), std::move(moves));
        }
        addTimeline(animation, std::move(timeline));
    }

    const std::string_view _text;
    const bool _isOld;
    std::vector<LinkedMesh> _linkedMeshes;
};

}  // namespace

std::unique_ptr<SkeletonData> spSkeletonJson_readSkeletonData3_2_01(SkeletonReader& reader, std::string_view content) {
    return JsonSkeletonBuilder(reader, content, JsonSkeletonBuilder::V3_2_01).build();
}

std::unique_ptr<SkeletonData> spSkeletonJson_readSkeletonData3_4_02(SkeletonReader& reader, std::string_view content) {
    return JsonSkeletonBuilder(reader, content, JsonSkeletonBuilder::V3_4_02).build();
}

std::string spSkeletonJson_readVersion3_2_01(std::string_view content) {
    return JsonValue(parseJson(content))["skeleton"]["spine"].text();
}

}  // namespace engine::spine
