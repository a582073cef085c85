#include <bit>
#include <cmath>

#include "base/ByteReader.h"
#include "skeleton/readers/SkeletonBuilder.h"

namespace engine::spine {

namespace {

using Kind = Timeline::Kind;

/// Seven bits a byte, the lowest first; the top bit says that another byte follows.
uint32_t readVarint(ByteReader& bytes) {
    uint32_t value = 0;
    for (int shift = 0; shift < 28; shift += 7) {
        const auto byte = bytes.read<uint8_t>();
        value |= (byte & 0x7Fu) << shift;
        if (!(byte & 0x80)) return value;
    }
    return value | static_cast<uint32_t>(bytes.read<uint8_t>()) << 28;
}

/// Its length is stored plus one, so that 0 can stand for none.
std::optional<std::string> readString(ByteReader& bytes) {
    const uint32_t length = readVarint(bytes);
    return length == 0 ? std::nullopt : std::optional<std::string>(bytes.text(length - 1));
}

class BinarySkeletonBuilder : public SkeletonBuilder {
public:
    BinarySkeletonBuilder(SkeletonReader& reader, std::string_view bytes) : SkeletonBuilder(reader), _bytes(bytes) {}

private:
    enum AttachmentCode { REGION, BOUNDING_BOX, MESH, WEIGHTED_MESH, LINKED_MESH, WEIGHTED_LINKED_MESH };
    enum SlotTimelineCode { ATTACHMENT_TIMELINE = 4, COLOR_TIMELINE = 5 };
    enum CurveCode { STEPPED = 1, BEZIER = 2 };

    void readAll() override {
        _data->hash = text();
        _data->version = text();
        _data->size = size(1);
        _hasEditorData = flag();
        if (_hasEditorData) text();  // Where the editor finds the pictures.
        repeat([&] { readBone(); });
        repeat([&] { readIkConstraint(); });
        repeat([&] { readTransformConstraint(); });
        repeat([&] { readSlot(); });
        if (Skin skin = readSkin(defaultSkinName); !skin.slots.empty()) _data->skins.push_back(std::move(skin));
        repeat([&] { _data->skins.push_back(readSkin(text())); });
        repeat([&] { _data->events.push_back({text(), signedVarint(), number(), readString(_bytes)}); });
        repeat([&] { readAnimation(); });
        checkEnd();
    }

    // --- Items. The parts of a braced list are read from left to right ---

    void checkEnd() const {
        if (!_bytes.ok()) fail("The skeleton file ends too early");
    }
    uint32_t varint() {
        const uint32_t value = readVarint(_bytes);
        checkEnd();
        return value;
    }
    int signedVarint() {
        const uint32_t value = varint();
        return static_cast<int>((value >> 1) ^ (0 - (value & 1)));
    }
    uint8_t byte() { return _bytes.read<uint8_t>(); }
    bool flag() { return byte() != 0; }
    float bendDirection() { return _bytes.read<int8_t>() < 0 ? -1 : 1; }
    std::string text(const std::string& otherwise = {}) {
        const std::optional<std::string> text = readString(_bytes);
        checkEnd();
        return text.value_or(otherwise);
    }
    float number() {
        const auto value = std::bit_cast<float>(_bytes.readBigEndian<uint32_t>());
        checkEnd();
        if (!std::isfinite(value)) fail("The skeleton file holds a number that isn't finite");
        return value;
    }
    Vec2 pair(float scale = 1) { return Vec2{number(), number()} * scale; }
    Size size(float scale) { return Size{number() * scale, number() * scale}; }
    Timeline::Values fourNumbers() { return {number(), number(), number(), number()}; }
    Tint color() { return {byte() / 255.0f, byte() / 255.0f, byte() / 255.0f, byte() / 255.0f}; }
    size_t boneIndex() { return checkIndex(varint(), _data->bones.size(), "bone"); }
    size_t slotIndex() { return checkIndex(varint(), _data->slots.size(), "slot"); }

    /// Nothing is reserved by a count: a wrong one runs into the end of the file.
    template <typename Read>
    void repeat(uint32_t count, Read read) {
        for (uint32_t i = 0; i < count; ++i) {
            read();
            checkEnd();
        }
    }
    template <typename Read>
    void repeat(Read read) {
        repeat(varint(), read);
    }

    // --- Bones, constraints and slots ---

    void readBone() {
        BoneData bone;
        bone.name = text();
        if (!_data->bones.empty()) bone.parent = boneIndex();
        bone.setup.rotation = number();
        bone.setup.position = pair(_scale);
        bone.setup.scale = pair();
        bone.setup.shear = pair();
        bone.length = number() * _scale;
        bone.inheritRotation = flag();
        bone.inheritScale = flag();
        if (_hasEditorData) color();
        _data->bones.push_back(bone);
    }

    void readIkConstraint() {
        IkConstraint& constraint = _data->ikConstraints.emplace_back();
        constraint.name = text();
        repeat([&] { constraint.bones.push_back(boneIndex()); });
        constraint.target = boneIndex();
        constraint.mix = number();
        constraint.bendDirection = bendDirection();
    }

    void readTransformConstraint() {
        _data->transformConstraints.push_back({.name = text(),
                                               .bones = {boneIndex()},
                                               .target = boneIndex(),
                                               .rotation = number(),
                                               .position = pair(_scale),
                                               .scale = pair(),
                                               .shearY = number(),
                                               .mixes = fourNumbers()});
    }

    void readSlot() {
        SlotData slot{.name = text(), .bone = boneIndex(), .color = color(), .attachmentName = text()};
        const uint32_t blend = varint();
        if (blend <= static_cast<uint32_t>(SlotData::Blend::SCREEN)) slot.blend = static_cast<SlotData::Blend>(blend);
        _data->slots.push_back(slot);
    }

    // --- Skins ---

    Skin readSkin(const std::string& name) {
        Skin skin{name};
        repeat([&] {
            Skin::Placeholders& placeholders = skin.slots[slotIndex()];
            repeat([&] {
                const std::string placeholder = text();
                if (const Attachment* attachment = readAttachment(placeholder)) placeholders[placeholder] = attachment;
            });
        });
        return skin;
    }

    const Attachment* readAttachment(const std::string& placeholder) {
        const std::string name = text(placeholder);
        switch (varint()) {
            case REGION:
                return &readRegion(name);
            case BOUNDING_BOX:
                return &readBoundingBox(name);
            case MESH:
            case LINKED_MESH:
                return &readMesh(name, false);
            case WEIGHTED_MESH:
            case WEIGHTED_LINKED_MESH:
                return &readMesh(name, true);
            default:
                return nullptr;
        }
    }

    Attachment& readRegion(const std::string& name) {
        Attachment& region = addAttachment(Attachment::Type::REGION, name, text(name));
        region.rotation = number();
        region.position = pair(_scale);
        region.scale = pair();
        region.size = size(_scale);
        region.color = color();
        return region;
    }

    Attachment& readBoundingBox(const std::string& name) {
        const auto box = std::make_shared<Geometry>();
        const uint32_t numbers = varint();
        repeat(numbers / 2, [&] { box->points.push_back(pair(_scale)); });
        if (numbers % 2) number();
        if (_hasEditorData) color();
        Attachment& attachment = addAttachment(Attachment::Type::BOUNDING_BOX, name, {});
        attachment.geometry = box;
        return attachment;
    }

    Attachment& readMesh(const std::string& name, bool weighted) {
        Attachment& attachment = addAttachment(Attachment::Type::MESH, name, text(name));
        attachment.color = color();
        const auto mesh = std::make_shared<Geometry>();
        const uint32_t vertices = varint();
        repeat(vertices, [&] { mesh->uvs.push_back(pair()); });
        repeat([&] { addTriangleIndex(*mesh, _bytes.readBigEndian<uint16_t>()); });
        repeat(vertices, [&] { weighted ? readWeights(*mesh) : mesh->points.push_back(pair(_scale)); });
        varint();  // Hull, edges and size are for the editor.
        if (_hasEditorData) {
            _bytes.skip(varint() * sizeof(uint16_t));
            size(1);
        }
        attachment.geometry = mesh;
        return attachment;
    }

    void readWeights(Geometry& mesh) {
        mesh.weightCounts.push_back(0);
        for (float count = number(); count >= 1; --count) {
            const auto [bone, x, y, share] = fourNumbers();
            addWeight(mesh, bone, {x, y}, share);
        }
    }

    // --- Animations ---

    void readAnimation() {
        AnimationData animation{text()};
        repeat([&] { readSlotTimelines(animation); });
        repeat([&] { readBoneTimelines(animation); });
        repeat([&] { readKeys(animation, {Kind::IK, checkIndex(varint(), _data->ikConstraints.size(), "IK")}); });
        repeat([&] {
            readKeys(animation,
                     {Kind::TRANSFORM, checkIndex(varint(), _data->transformConstraints.size(), "transform")});
        });
        repeat([&] { readDeformTimelines(animation); });
        readDrawOrder(animation);
        repeat([&] { readEvent(animation); });
        _data->animations.push_back(std::move(animation));
    }

    Timeline::Values readValues(Kind kind) {
        switch (kind) {
            case Kind::ROTATE:
                return {number()};
            case Kind::TRANSLATE:
                return {number() * _scale, number() * _scale};
            case Kind::SCALE:
            case Kind::SHEAR:
                return {number(), number()};
            case Kind::COLOR:
                return color();
            case Kind::IK:
                return {number(), bendDirection()};
            case Kind::TRANSFORM:
                return fourNumbers();
            default:
                return {};
        }
    }

    Timeline::Deform readDeform() {
        Timeline::Deform deform;
        const uint32_t count = varint();
        if (count > 0) deform.start = varint();
        repeat(count, [&] { deform.offsets.push_back(number() * _scale); });
        return deform;
    }

    void readCurve(Timeline& timeline) {
        const uint8_t code = byte();
        if (code == STEPPED) timeline.keys.back().curve = Timeline::Key::stepped;
        if (code != BEZIER) return;
        const auto [x1, y1, x2, y2] = fourNumbers();
        timeline.addBezier({x1, y1}, {x2, y2});
    }

    void readKeys(AnimationData& animation, Timeline timeline) {
        repeat([&] {
            if (!timeline.keys.empty() && timeline.kind != Kind::ATTACHMENT) readCurve(timeline);
            timeline.keys.push_back({number(), readValues(timeline.kind)});
            if (timeline.kind == Kind::ATTACHMENT) timeline.attachmentNames.push_back(text());
            if (timeline.kind == Kind::DEFORM) timeline.deforms.push_back(readDeform());
        });
        addTimeline(animation, std::move(timeline));
    }

    void readSlotTimelines(AnimationData& animation) {
        const size_t slot = slotIndex();
        repeat([&] {
            const uint8_t code = byte();
            if (code != ATTACHMENT_TIMELINE && code != COLOR_TIMELINE) {
                fail("Invalid timeline type for a slot: ", _data->slots[slot].name);
            }
            readKeys(animation, {code == COLOR_TIMELINE ? Kind::COLOR : Kind::ATTACHMENT, slot});
        });
    }

    void readBoneTimelines(AnimationData& animation) {
        static constexpr Kind kinds[] = {Kind::ROTATE, Kind::TRANSLATE, Kind::SCALE, Kind::SHEAR};
        const size_t bone = boneIndex();
        repeat([&] {
            const uint8_t code = byte();
            if (code >= std::size(kinds)) fail("Invalid timeline type for a bone: ", _data->bones[bone].name);
            readKeys(animation, {kinds[code], bone});
        });
    }

    void readDeformTimelines(AnimationData& animation) {
        const Skin& skin = _data->skins[checkIndex(varint(), _data->skins.size(), "skin")];
        repeat([&] {
            const size_t slot = slotIndex();
            repeat([&] { readKeys(animation, deformTimeline(&skin, slot, text())); });
        });
    }

    void readDrawOrder(AnimationData& animation) {
        Timeline timeline{Kind::DRAW_ORDER};
        repeat([&] {
            const float time = number();
            std::vector<Timeline::Move> moves;
            repeat([&] {
                const size_t slot = slotIndex();
                moves.push_back(drawOrderMove(slot, static_cast<int32_t>(varint())));
            });
            addDrawOrderKey(timeline, time, std::move(moves));
        });
        addTimeline(animation, std::move(timeline));
    }

    void readEvent(AnimationData& animation) {
        const float time = number();
        EventData event = _data->events[checkIndex(varint(), _data->events.size(), "event")];
        event.time = time;
        event.intValue = signedVarint();
        event.floatValue = number();
        if (flag()) event.stringValue = readString(_bytes);
        addEvent(animation, std::move(event));
    }

    ByteReader _bytes;
    bool _hasEditorData = false;
};

}  // namespace

std::unique_ptr<SkeletonData> spSkeletonBinary_readSkeletonData3_2_01(SkeletonReader& reader,
                                                                      std::string_view content) {
    return BinarySkeletonBuilder(reader, content).build();
}

std::string spSkeletonBinary_readVersion3_2_01(std::string_view content) {
    ByteReader bytes(content);
    readString(bytes);  // The hash.
    return readString(bytes).value_or("");
}

}  // namespace engine::spine
