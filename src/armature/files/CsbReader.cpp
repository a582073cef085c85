#include "armature/files/CsbDocument.h"
#include "armature/files/KeyedReader.h"
#include "armature/files/readers.h"
#include "base/utils.h"

namespace engine::armature {

namespace {

float numberOf(const CsbNode& node) {
    return static_cast<float>(utils::atof(node.value.data()));
}

int integerOf(const CsbNode& node) {
    return cutToInt(static_cast<double>(std::strtol(node.value.data(), nullptr, 10)));
}

/// A node with its children at hand.
struct CsbRecord {
    CsbRecord(CsbDocument& owner, const CsbNode& self)
        : document(owner), node(self), children(owner.getChildren(self)) {}

    /// Of two with the same name the later counts.
    const CsbNode* find(std::string_view key) const {
        const auto found = std::ranges::find(children.rbegin(), children.rend(), key, &CsbNode::name);
        return found == children.rend() ? nullptr : &*found;
    }
    float number(const char* key, float otherwise) const {
        const CsbNode* child = find(key);
        return child ? numberOf(*child) : otherwise;
    }
    int integer(const char* key, int otherwise) const {
        const CsbNode* child = find(key);
        return child ? integerOf(*child) : otherwise;
    }
    bool flag(const char* key, bool otherwise) const {
        const CsbNode* child = find(key);
        return child ? child->value == "1" : otherwise;
    }
    std::string text(const char* key) const {
        const CsbNode* child = find(key);
        return std::string(child ? child->value : "");
    }
    std::vector<float> numbers(const char* key) const {
        std::vector<float> numbers;
        if (const CsbNode* list = find(key)) {
            for (const CsbNode& item : document.getChildren(*list)) numbers.push_back(numberOf(item));
        }
        return numbers;
    }
    void forEachIn(const CsbNode& list, auto function) const {
        for (const CsbNode& item : document.getChildren(list)) {
            if (document.countRecord()) function(CsbRecord(document, item));
        }
    }
    void forEach(const char* key, auto function) const {
        for (const CsbNode& child : children) {
            if (child.name == key) forEachIn(child, function);
        }
    }

    CsbDocument& document;
    CsbNode node;
    std::vector<CsbNode> children;
};

class CsbReader : KeyedReader<CsbRecord> {
public:
    explicit CsbReader(LoadContext& context) : KeyedReader(context, 0.5f) {}

    /// In the order of the file: a scale or a version holds only for what follows it.
    void read(const CsbRecord& root) {
        for (const CsbNode& child : root.children) {
            if (child.name == "content_scale") {
                _context.contentScale = numberOf(child);
            } else if (child.name == "armature_data") {
                root.forEachIn(child, [&](const CsbRecord& item) { readArmature(item); });
            } else if (child.name == "animation_data") {
                root.forEachIn(child, [&](const CsbRecord& item) { addAnimation(item); });
            } else if (child.name == "texture_data") {
                root.forEachIn(child, [&](const CsbRecord& item) { addTexture(item); });
            } else if (child.name == "config_file_path") {
                root.forEachIn(child,
                               [&](const CsbRecord& item) { _context.sheetPaths.emplace_back(item.node.value); });
            }
        }
    }

private:
    void readArmature(const CsbRecord& record) {
        enum { version = 1, name, bones };
        if (record.children.size() <= bones) return;
        ArmatureData& armature =
            addArmature(std::string(record.children[name].value), numberOf(record.children[version]));
        record.forEachIn(record.children[bones], [&](const CsbRecord& item) { armature.addBone(readBone(item)); });
    }

    float poseScale() const override { return _context.contentScale; }

    const CsbNode* findColor(const CsbRecord& record) const {
        if (_context.dataVersion >= versionWithColorMember) return record.find("color");
        return !record.children.empty() && record.children[0].childCount ? &record.children[0] : nullptr;
    }

    void readColor(const CsbRecord& record, BaseData& pose) override {
        const CsbNode* color = findColor(record);
        pose.hasColor = color;
        if (!color || color->type != CsbType::OBJECT) return;
        const std::vector<CsbNode> channels = record.document.getChildren(*color);
        if (channels.size() != 4) return;
        pose.alpha = integerOf(channels[0]);
        pose.red = integerOf(channels[1]);
        pose.green = integerOf(channels[2]);
        pose.blue = integerOf(channels[3]);
    }

    RefPtr<DisplayData> readDisplay(const CsbRecord& record) override {
        enum { name, displayType, skins };
        const std::vector<CsbNode>& children = record.children;
        if (children.size() <= displayType || children[displayType].name != "displayType") return nullptr;
        const int type = integerOf(children[displayType]);
        const auto display = makeDisplay(type);
        if (type == DISPLAY_SPRITE) {
            display->displayName = children[name].value;
            if (children.size() > skins) readSkin({record.document, children[skins]}, skinOf(*display));
        } else if (type == DISPLAY_ARMATURE) {
            display->displayName = record.node.value.empty() ? children[name].value : record.node.value;
        } else if (type == DISPLAY_PARTICLE && record.find("plist")) {
            display->displayName = _context.basePath + record.text("plist");
        }
        return display;
    }

    void readSkin(const CsbRecord& skins, BaseData& skin) const {
        if (skins.children.empty()) return;
        readTransform({skins.document, skins.children[0]}, skin, _context.positionScale * _context.contentScale, 0);
    }

    std::vector<Vec2> readVertices(const CsbRecord& contour) override {
        std::vector<Vec2> vertices;
        const auto list = std::ranges::find(contour.children, std::string_view("vertex"), &CsbNode::name);
        if (list == contour.children.end()) return vertices;
        contour.forEachIn(*list, [&](const CsbRecord& at) {
            if (at.children.size() >= 2) vertices.emplace_back(numberOf(at.children[0]), numberOf(at.children[1]));
        });
        return vertices;
    }
};

}  // namespace

bool parseCsb(std::string_view bytes, LoadContext& context) {
    CsbDocument document;
    if (!document.load(bytes) || document.getRoot().type != CsbType::OBJECT) return false;
    LoadContext filled = context;
    CsbReader(filled).read({document, document.getRoot()});
    if (document.ok()) context = std::move(filled);
    return document.ok();
}

}  // namespace engine::armature
