#pragma once

#include "armature/files/records.h"

namespace engine::armature {

/// The tree of keys that ".json" and ".csb" files share; a reader adds what its format has of its own.
///
/// A `Record` answers `number`, `integer` and `flag` (key, default), `text` and `numbers` (key), and calls a function
/// with each record of a list in `forEach` (key, function).
template <typename Record>
class KeyedReader {
public:
    virtual ~KeyedReader() = default;

protected:
    KeyedReader(LoadContext& context, float defaultPivot) : _context(context), _defaultPivot(defaultPivot) {}

    virtual float poseScale() const = 0;
    virtual float movementScale(const Record& movement) const { return movement.number("sc", 1); }
    virtual void readColor(const Record& record, BaseData& pose) = 0;
    /// Null for a record that isn't one.
    virtual RefPtr<DisplayData> readDisplay(const Record& record) = 0;
    /// In the order of the file.
    virtual std::vector<Vec2> readVertices(const Record& contour) = 0;

    static void readTransform(const Record& record, BaseData& transform, float scale, float defaultSkew) {
        transform.x = record.number("x", 0) * scale;
        transform.y = record.number("y", 0) * scale;
        transform.skewX = record.number("kX", defaultSkew);
        transform.skewY = record.number("kY", defaultSkew);
        transform.scaleX = record.number("cX", 1);
        transform.scaleY = record.number("cY", 1);
    }

    /// Its bones are to follow.
    ArmatureData& addArmature(std::string name, float version) {
        ArmatureData& armature = *_context.armatures.emplace_back(makeData<ArmatureData>());
        armature.name = std::move(name);
        armature.dataVersion = _context.dataVersion = version;
        return armature;
    }

    RefPtr<BoneData> readBone(const Record& record) {
        const auto bone = makeData<BoneData>();
        readPose(record, *bone);
        bone->name = record.text("name");
        bone->parentName = record.text("parent");
        record.forEach("display_data", [&](const Record& item) {
            if (const auto display = readDisplay(item)) bone->addDisplay(display);
        });
        return bone;
    }

    void addAnimation(const Record& record) {
        AnimationData& animation = *_context.animations.emplace_back(makeData<AnimationData>());
        animation.name = record.text("name");
        record.forEach("mov_data", [&](const Record& item) { animation.addMovement(readMovement(item)); });
    }

    void addTexture(const Record& record) {
        TextureData& texture = *_context.textures.emplace_back(makeData<TextureData>());
        texture.name = record.text("name");
        texture.width = record.number("width", 0);
        texture.height = record.number("height", 0);
        texture.pivotX = record.number("pX", _defaultPivot);
        texture.pivotY = record.number("pY", _defaultPivot);
        record.forEach("contour_data", [&](const Record& item) {
            const auto contour = makeData<ContourData>();
            contour->vertices = readVertices(item);
            std::ranges::reverse(contour->vertices);
            texture.addContour(contour);
        });
    }

    LoadContext& _context;

private:
    void readPose(const Record& record, BaseData& pose) {
        readTransform(record, pose, poseScale(), 0);
        pose.zOrder = record.integer("z", 0);
        readColor(record, pose);
    }

    RefPtr<MovementData> readMovement(const Record& record) {
        const auto movement = makeData<MovementData>();
        movement->name = record.text("name");
        movement->loop = record.flag("lp", true);
        movement->durationTween = record.integer("drTW", 0);
        movement->durationTo = record.integer("to", 0);
        movement->duration = record.integer("dr", 0);
        movement->scale = movementScale(record);
        movement->easing = record.integer("twE", 0);
        record.forEach("mov_bone_data", [&](const Record& item) { movement->addBoneMovement(readMovementBone(item)); });
        return movement;
    }

    RefPtr<MovementBoneData> readMovementBone(const Record& record) {
        const auto bone = makeData<MovementBoneData>();
        bone->name = record.text("name");
        bone->delay = record.number("dl", 0);
        record.forEach("frame_data", [&](const Record& item) { bone->addFrame(readFrame(item)); });
        finishFrames(*bone, _context.dataVersion);
        return bone;
    }

    RefPtr<FrameData> readFrame(const Record& record) {
        const auto frame = makeData<FrameData>();
        readPose(record, *frame);
        frame->easing = record.integer("twE", 0);
        frame->easingParams = record.numbers("twEP");
        frame->displayIndex = record.integer("dI", 0);
        frame->blendFunc.src = record.integer("bd_src", frame->blendFunc.src);
        frame->blendFunc.dst = record.integer("bd_dst", frame->blendFunc.dst);
        frame->isTweenFrame = record.flag("tweenFrame", true);
        frame->eventName = record.text("evt");
        if (_context.dataVersion < versionWithFrameIndexes) {
            frame->duration = record.integer("dr", 1);
        } else {
            frame->frameIndex = record.integer("fi", 0);
        }
        return frame;
    }

    float _defaultPivot;
};

}  // namespace engine::armature
