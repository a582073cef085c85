#include <rapidjson/error/en.h>

#include "armature/files/KeyedReader.h"
#include "armature/files/readers.h"
#include "base/StringUtils.h"
#include "files/JsonValue.h"

namespace engine::armature {

namespace {

/// An object of the document. A member of another type than asked for counts as absent.
struct JsonRecord {
    JsonValue value;

    float number(const char* key, float otherwise) const {
        const JsonValue member = value[key];
        return member.isNumber() ? member.number() : otherwise;
    }
    int integer(const char* key, int otherwise) const {
        const JsonValue member = value[key];
        return member.isNumber() ? member.integer() : otherwise;
    }
    bool flag(const char* key, bool otherwise) const {
        const JsonValue member = value[key];
        return member.isBool() ? member.flag(otherwise) : otherwise;
    }
    std::string text(const char* key) const { return value[key].text(); }
    std::vector<float> numbers(const char* key) const {
        std::vector<float> numbers;
        for (const JsonValue item : value[key].items()) numbers.push_back(item.isNumber() ? item.number() : 0);
        return numbers;
    }
    void forEach(const char* key, auto function) const {
        for (const JsonValue item : value[key].items()) function(JsonRecord{item});
    }
};

class JsonReader : KeyedReader<JsonRecord> {
public:
    explicit JsonReader(LoadContext& context) : KeyedReader(context, 0) {}

    void read(const JsonRecord& root) {
        _context.contentScale = root.number("content_scale", 1);
        root.forEach("armature_data", [&](const JsonRecord& item) { readArmature(item); });
        root.forEach("animation_data", [&](const JsonRecord& item) { addAnimation(item); });
        root.forEach("texture_data", [&](const JsonRecord& item) { addTexture(item); });
        for (const JsonValue item : root.value["config_file_path"].items()) {
            const auto path = item.textIfAny();
            if (!path) break;
            _context.sheetPaths.push_back(*path);
        }
    }

private:
    void readArmature(const JsonRecord& record) {
        ArmatureData& armature = addArmature(record.text("name"), record.number("version", firstDataVersion));
        record.forEach("bone_data", [&](const JsonRecord& item) { armature.addBone(readBone(item)); });
    }

    float poseScale() const override { return _context.positionScale * _context.contentScale; }
    float movementScale(const JsonRecord& movement) const override {
        return movement.value.has("dr") ? movement.number("sc", 1) : 1;
    }

    void readColor(const JsonRecord& record, BaseData& pose) override {
        const bool byName = _context.dataVersion >= versionWithColorMember;
        pose.hasColor = byName ? record.value.has("color") : !record.value.items().empty();
        if (!pose.hasColor) return;
        const JsonRecord color{byName ? record.value["color"] : JsonValue(record.value.items().front())};
        pose.alpha = color.integer("a", 255);
        pose.red = color.integer("r", 255);
        pose.green = color.integer("g", 255);
        pose.blue = color.integer("b", 255);
    }

    RefPtr<DisplayData> readDisplay(const JsonRecord& record) override {
        const int type = record.integer("displayType", DISPLAY_SPRITE);
        const auto display = makeDisplay(type);
        if (type == DISPLAY_SPRITE || type == DISPLAY_ARMATURE) display->displayName = record.text("name");
        if (const auto plist = record.value["plist"].textIfAny(); plist && type == DISPLAY_PARTICLE) {
            display->displayName = _context.basePath + *plist;
        }
        const auto skins = record.value["skin_data"].items();
        if (type == DISPLAY_SPRITE && !skins.empty() && skins.front().IsObject()) {
            // One radian is an odd default, but files that leave the skews out have always looked so.
            readTransform({skins.front()}, skinOf(*display), poseScale(), 1);
        }
        return display;
    }

    std::vector<Vec2> readVertices(const JsonRecord& contour) override {
        std::vector<Vec2> vertices;
        contour.forEach("vertex",
                        [&](const JsonRecord& at) { vertices.emplace_back(at.number("x", 0), at.number("y", 0)); });
        return vertices;
    }
};

}  // namespace

bool parseJson(std::string_view text, LoadContext& context) {
    if (text.empty()) return false;
    const rapidjson::Document document = engine::parseJson(text);
    if (document.HasParseError()) {
        context.problem = StringUtils::format(": %s (%zu)", rapidjson::GetParseError_En(document.GetParseError()),
                                              document.GetErrorOffset());
    }
    if (!document.IsObject()) return false;
    JsonReader(context).read({document});
    return true;
}

}  // namespace engine::armature
