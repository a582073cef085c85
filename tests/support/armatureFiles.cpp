#include "support/armatureFiles.h"

#include <zlib.h>

#include <cstring>

#include "files/JsonValue.h"

using engine::JsonValue;
using std::string;

const string heroJson = R"({
    "armature_data": [{"strVersion": "", "version": 1.1, "name": "hero", "bone_data": [
        {"name": "body", "display_data": [{"name": "body.png", "displayType": 0}]}]}],
    "animation_data": [{"name": "hero", "mov_data": [{"name": "walk", "dr": 31, "lp": true, "mov_bone_data": [
        {"name": "body", "frame_data": [{"fi": 0, "x": 0}, {"fi": 15, "x": 100, "evt": "step"}, {"fi": 30, "x": 0}]}]}]}],
    "texture_data": [{"name": "body", "width": 8, "height": 8, "pX": 0.25, "pY": 0.75}],
    "config_file_path": ["sheet.plist"]})";

namespace {

template <typename... T>
string bytesOf(T... values) {
    return (string(reinterpret_cast<const char*>(&values), sizeof(T)) + ...);
}

/// Gives every object a descriptor of its own.
class CsbWriter {
public:
    string write(const rapidjson::Value& root) {
        _nodes.resize(nodeSize);
        place(0, root, noIndex, noIndex);
        const uint32_t attributesAt = _objects.size(), nodesAt = attributesAt + _attributes.size();
        const uint32_t textsAt = nodesAt + _nodes.size(), size = textsAt + _texts.size();
        return string(64, ' ') + bytesOf(size, 0, 0, attributesAt, nodesAt, textsAt) + _objects + _attributes + _nodes +
               _texts;
    }

private:
    static constexpr size_t nodeSize = 16;
    static constexpr int16_t noIndex = -1;

    uint32_t add(const string& text) {
        _texts += text + '\0';
        return _texts.size() - text.size() - 1;
    }

    int16_t describe(const rapidjson::Value& object) {
        _objects += bytesOf<uint32_t, uint32_t, uint32_t>(object.MemberCount(), add(""), _attributes.size());
        for (const auto& member : object.GetObject()) {
            _attributes += bytesOf<uint32_t, uint32_t>('N' + int{member.value.GetType()}, add(member.name.GetString()));
        }
        return _objects.size() / 12 - 1;
    }

    void place(size_t at, const rapidjson::Value& value, int16_t owner, int16_t attribute) {
        const int16_t object = value.IsObject() ? describe(value) : noIndex;
        const uint32_t count = value.IsObject() ? value.MemberCount() : JsonValue(value).items().size();
        const uint32_t children = _nodes.size();
        _nodes.resize(children + count * nodeSize);
        for (uint32_t i = 0; i < count; ++i) {
            const size_t child = children + i * nodeSize;
            value.IsObject() ? place(child, value.MemberBegin()[i].value, object, i)
                             : place(child, value[i], noIndex, noIndex);
        }
        const string text = value.IsBool()     ? std::to_string(value.GetBool())
                            : value.IsNumber() ? std::to_string(value.GetDouble())
                                               : JsonValue(value).text();
        const bool free = owner == noIndex && !value.IsObject() && !value.IsArray();
        _nodes.replace(at, nodeSize,
                       free ? bytesOf(noIndex, int16_t{0}, int{value.GetType()}, add(text), add(""))
                            : bytesOf(owner == noIndex ? object : owner, attribute, count, add(text), children));
    }

    string _objects, _attributes, _nodes, _texts;
};

class C2bWriter {
public:
    string write(JsonValue root) {
        _bytes = string("C2B\0", 4) + bytesOf(root["content_scale"].number(1));
        list(2, root["armature_data"], [&](JsonValue armature) {
            text(armature["name"]);
            _bytes += bytesOf(_version = armature["version"].number());
            list(2, armature["bone_data"], [&](JsonValue item) { bone(item); });
        });
        list(2, root["animation_data"], [&](JsonValue animation) {
            text(animation["name"]);
            list(2, animation["mov_data"], [&](JsonValue item) { movement(item); });
        });
        list(2, root["texture_data"], [&](JsonValue item) { texture(item); });
        list(2, root["config_file_path"], [&](JsonValue path) { text(path); });
        return _bytes;
    }

private:
    void integer(int width, int value) { _bytes += bytesOf(value).substr(0, width); }
    void numbers(JsonValue from, std::initializer_list<const char*> keys, float otherwise = 0) {
        for (const char* key : keys) _bytes += bytesOf(from[key].number(otherwise));
    }
    void text(JsonValue value) { _bytes += bytesOf<uint32_t>(value.text().size()) + value.text(); }
    void list(int width, JsonValue array, auto write) {
        integer(width, array.items().size());
        for (const JsonValue item : array.items()) write(item);
    }

    void pose(JsonValue from) {
        numbers(from, {"x", "y"});
        integer(4, from["z"].integer());
        numbers(from, {"kX", "kY"});
        numbers(from, {"cX", "cY"}, 1);
        integer(1, from.has("color"));
        for (const auto& [name, channel] : from["color"].members()) integer(1, channel.integer());
    }

    void bone(JsonValue from) {
        pose(from);
        text(from["name"]);
        text(from["parent"]);
        list(1, from["display_data"], [&](JsonValue display) {
            const int type = display["displayType"].integer();
            integer(1, type);
            if (type <= 2) text(display[type == 2 ? "plist" : "name"]);
            if (type == 0)
                list(1, display["skin_data"], [&](JsonValue skin) {
                    numbers(skin, {"x", "y", "cX", "cY", "kX", "kY"});
                });
        });
    }

    void movement(JsonValue from) {
        const int width = from["dr"].integer() > 255 ? 2 : 1;
        integer(1, from["lp"].flag(true));
        integer(2, from["dr"].integer());
        integer(width, from["drTW"].integer());
        integer(1, from["to"].integer());
        numbers(from, {"sc"}, 1);
        integer(1, from["twE"].integer());
        text(from["name"]);
        list(2, from["mov_bone_data"], [&](JsonValue track) {
            numbers(track, {"dl"});
            text(track["name"]);
            list(width, track["frame_data"], [&](JsonValue item) { frame(item, width); });
        });
    }

    void frame(JsonValue from, int width) {
        pose(from);
        integer(1, from["twE"].integer());
        integer(4, from["dI"].integer());
        integer(2, from["bd_src"].integer(1));
        integer(2, from["bd_dst"].integer(771));
        integer(1, from["tweenFrame"].flag(true));
        text(from["evt"]);
        _version < 0.3f ? integer(4, from["dr"].integer(1)) : integer(width, from["fi"].integer());
        list(1, from["twEP"], [&](JsonValue parameter) { _bytes += bytesOf(parameter.number()); });
    }

    void texture(JsonValue from) {
        text(from["name"]);
        numbers(from, {"width", "height", "pX", "pY"});
        list(1, from["contour_data"], [&](JsonValue contour) {
            const auto vertices = contour["vertex"].items();
            integer(1, vertices.size());
            for (auto vertex = vertices.rbegin(); vertex != vertices.rend(); ++vertex) numbers(*vertex, {"x", "y"});
        });
    }

    string _bytes;
    float _version = 0;
};

string attribute(const string& name, auto number) {
    return " " + name + "='" + std::to_string(number) + "'";
}

/// An element for each item; `rest` gives its other attributes, the ">" and its children.
string elements(const string& tag, JsonValue array, auto rest) {
    string xml;
    for (const JsonValue item : array.items())
        xml += "<" + tag + " name='" + item["name"].text() + "'" + rest(item) + "</" + tag + ">";
    return xml;
}

string xmlFrames(JsonValue track) {
    string xml = ">";
    const auto frames = track["frame_data"].items();
    for (size_t i = 0; i < frames.size(); ++i) {
        const JsonValue frame = frames[i];
        const int duration =
            i + 1 < frames.size() ? JsonValue(frames[i + 1])["fi"].integer() - frame["fi"].integer() : 1;
        xml += "<f evt='" + frame["evt"].text() + "'" + attribute("x", frame["x"].number()) +
               attribute("y", -frame["y"].number()) + attribute("dr", duration) + "/>";
    }
    return xml;
}

string xmlOf(JsonValue root) {
    const auto bone = [](JsonValue from) {
        return ">" + elements("d", from["display_data"], [](JsonValue) { return ">"; });
    };
    const auto armature = [&](JsonValue from) { return ">" + elements("b", from["bone_data"], bone); };
    const auto movement = [](JsonValue from) {
        return attribute("dr", from["dr"].integer()) + attribute("lp", from["lp"].flag(true)) + ">" +
               elements("b", from["mov_bone_data"], xmlFrames);
    };
    const auto animation = [&](JsonValue from) { return ">" + elements("mov", from["mov_data"], movement); };
    const auto texture = [](JsonValue from) {
        return " width='1' height='1'" + attribute("pX", from["pX"].number()) +
               attribute("pY", 1 - from["pY"].number()) + ">";
    };
    return "<figures><armatures>" + elements("armature", root["armature_data"], armature) + "</armatures><animations>" +
           elements("animation", root["animation_data"], animation) + "</animations><TextureAtlas>" +
           elements("SubTexture", root["texture_data"], texture) + "</TextureAtlas></figures>";
}

}  // namespace

string armatureFile(const string& json, const string& extension) {
    rapidjson::Document document;
    document.Parse(json.c_str());
    if (extension == ".csb") return CsbWriter().write(document);
    if (extension == ".c2b") return C2bWriter().write(document);
    return extension == ".xml" ? xmlOf(document) : json;
}

string compressedCsb(const string& plain) {
    constexpr size_t headerSize = 88, packedSizeAt = 68;
    uLongf size = compressBound(plain.size());
    string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(plain.data() + headerSize),
             plain.size() - headerSize);
    return plain.substr(0, headerSize).replace(packedSizeAt, 4, bytesOf<uint32_t>(size)) + packed.substr(0, size);
}

string sheetOfOneFrame(const string& frameName) {
    return "<plist><dict><key>frames</key><dict><key>" + frameName +
           "</key><dict><key>frame</key><string>{{0,0},{8,8}}</string><key>offset</key><string>{0,0}</string>"
           "<key>sourceSize</key><string>{8,8}</string></dict></dict>"
           "<key>metadata</key><dict><key>format</key><integer>2</integer></dict></dict></plist>";
}
