#include "armature/files/readers.h"
#include "armature/files/records.h"
#include "base/ByteReader.h"

namespace engine::armature {

namespace {

/// Reads the compact stream: fields of fixed width in a fixed order, without keys.
class C2bReader {
public:
    C2bReader(std::string_view bytes, LoadContext& context) : _stream(bytes), _context(context) {}

    bool read() {
        constexpr std::string_view magic("C2B\0", 4);
        if (_stream.text(magic.size()) != magic) return false;
        _context.contentScale = number();
        readList(_context.armatures, &C2bReader::readArmature);
        readList(_context.animations, &C2bReader::readAnimation);
        readList(_context.textures, &C2bReader::readTexture);
        for (int left = word(); left > 0; --left) {
            std::string path = text();
            if (path.empty()) break;
            _context.sheetPaths.push_back(std::move(path));
        }
        return _stream.ok();
    }

private:
    int byte() { return _stream.read<uint8_t>(); }
    int word() { return _stream.read<uint16_t>(); }
    int integer() { return _stream.read<int32_t>(); }
    float number() { return _stream.read<float>(); }
    std::string text() { return std::string(_stream.text(_stream.read<uint32_t>())); }
    /// Counts and numbers of frames are as wide as their movement needs.
    int frames(const MovementData& movement) { return movement.duration > UINT8_MAX ? word() : byte(); }

    void repeat(int count, auto function) {
        for (; count > 0 && _stream.ok(); --count) function();
    }

    /// The element in which the stream ends is dropped.
    template <typename Data>
    void readList(std::vector<RefPtr<Data>>& list, RefPtr<Data> (C2bReader::*readOne)()) {
        repeat(word(), [&] {
            RefPtr<Data> element = (this->*readOne)();
            if (_stream.ok()) list.push_back(std::move(element));
        });
    }

    void readPosition(BaseData& transform) {
        transform.x = number() * _context.contentScale;
        transform.y = number() * _context.contentScale;
    }

    void readPose(BaseData& pose) {
        readPosition(pose);
        pose.zOrder = integer();
        for (float* field : {&pose.skewX, &pose.skewY, &pose.scaleX, &pose.scaleY}) *field = number();
        pose.hasColor = byte();
        if (!pose.hasColor) return;
        for (int* channel : {&pose.alpha, &pose.red, &pose.green, &pose.blue}) *channel = byte();
    }

    RefPtr<ArmatureData> readArmature() {
        const auto armature = makeData<ArmatureData>();
        armature->name = text();
        armature->dataVersion = _context.dataVersion = number();
        repeat(word(), [&] { armature->addBone(readBone()); });
        return armature;
    }

    RefPtr<BoneData> readBone() {
        const auto bone = makeData<BoneData>();
        readPose(*bone);
        bone->name = text();
        bone->parentName = text();
        repeat(byte(), [&] { bone->addDisplay(readDisplay()); });
        return bone;
    }

    RefPtr<DisplayData> readDisplay() {
        const int type = byte();
        const auto display = makeDisplay(type);
        if (type > DISPLAY_PARTICLE) return display;
        display->displayName = type == DISPLAY_PARTICLE ? _context.basePath + text() : text();
        if (type == DISPLAY_SPRITE && byte()) {
            BaseData& skin = skinOf(*display);
            readPosition(skin);
            for (float* field : {&skin.scaleX, &skin.scaleY, &skin.skewX, &skin.skewY}) *field = number();
        }
        return display;
    }

    RefPtr<AnimationData> readAnimation() {
        const auto animation = makeData<AnimationData>();
        animation->name = text();
        repeat(word(), [&] { animation->addMovement(readMovement()); });
        return animation;
    }

    RefPtr<MovementData> readMovement() {
        const auto movement = makeData<MovementData>();
        movement->loop = byte();
        movement->duration = word();
        movement->durationTween = frames(*movement);
        movement->durationTo = byte();
        movement->scale = number();
        movement->easing = byte();
        movement->name = text();
        repeat(word(), [&] { movement->addBoneMovement(readMovementBone(*movement)); });
        return movement;
    }

    RefPtr<MovementBoneData> readMovementBone(const MovementData& movement) {
        const auto bone = makeData<MovementBoneData>();
        bone->delay = number();
        bone->name = text();
        repeat(frames(movement), [&] { bone->addFrame(readFrame(movement)); });
        finishFrames(*bone, _context.dataVersion);
        return bone;
    }

    RefPtr<FrameData> readFrame(const MovementData& movement) {
        const auto frame = makeData<FrameData>();
        readPose(*frame);
        frame->easing = byte();
        frame->displayIndex = integer();
        frame->blendFunc.src = word();
        frame->blendFunc.dst = word();
        frame->isTweenFrame = byte();
        frame->eventName = text();
        if (_context.dataVersion < versionWithFrameIndexes) {
            frame->duration = integer();
        } else {
            frame->frameIndex = frames(movement);
        }
        repeat(byte(), [&] { frame->easingParams.push_back(number()); });
        return frame;
    }

    RefPtr<TextureData> readTexture() {
        const auto texture = makeData<TextureData>();
        texture->name = text();
        for (float* field : {&texture->width, &texture->height, &texture->pivotX, &texture->pivotY}) *field = number();
        repeat(byte(), [&] { texture->addContour(readContour()); });
        return texture;
    }

    RefPtr<ContourData> readContour() {
        const auto contour = makeData<ContourData>();
        repeat(byte(), [&] {
            const float x = number();
            contour->addVertex({x, number()});
        });
        return contour;
    }

    ByteReader _stream;
    LoadContext& _context;
};

}  // namespace

bool parseC2b(std::string_view bytes, LoadContext& context) {
    return C2bReader(bytes, context).read();
}

}  // namespace engine::armature
