#pragma once

#include <set>

#include "files/SAXDelegator.h"
#include "map/tmx/TMXMapInfo.h"

namespace engine {

/// Reads one TMX document, with the tileset files that it names. An element that lacks the layer, tileset or group it
/// belongs to is ignored.
class TMXReader : private SAXDelegator {
public:
    /// `folder` goes in front of the file names in the document; `path` is the document's own, if it has one.
    TMXReader(std::string folder, const std::string& path);
    std::optional<TMXMapInfo> read(std::string_view text);

private:
    /// Whose the properties are that come next.
    enum class Parent { NONE, MAP, LAYER, OBJECT_GROUP, OBJECT, TILE };
    enum class Encoding { NONE, ELEMENTS, BASE64, BASE64_COMPRESSED };
    /// How a layer is shown, and what is in a group.
    struct Look {
        bool visible = true;
        float opacity = 1;
    };

    void startElement(const char* name, const char** attributes) override;
    void endElement(const char* name) override;
    void textHandler(std::string_view text) override;

    void startMap(const ValueMap& attributes);
    void startTileset(const ValueMap& attributes);
    void readTilesetFile(const std::string& source, uint32_t firstGid);
    void startImage(const ValueMap& attributes);
    void startTile(const ValueMap& attributes);
    void startTileOffset(const ValueMap&) { reportUnshown("a tileset with a drawing offset"); }
    void startGroup(const ValueMap& attributes) { _groups.push_back(lookOf(attributes)); }
    void startLayer(const ValueMap& attributes);
    void startImageLayer(const ValueMap&) { reportUnshown("an image layer"); }
    /// With that of the groups around it.
    Look lookOf(const ValueMap& attributes);
    void startData(const ValueMap& attributes);
    void startChunk(const ValueMap&);
    void endData();
    void startObjectGroup(const ValueMap& attributes);
    void startObject(const ValueMap& attributes);
    void startProperty(const ValueMap& attributes);
    void startPolygon(const ValueMap& attributes) { addPoints("points", attributes); }
    void startPolyline(const ValueMap& attributes) { addPoints("polylinePoints", attributes); }
    void addPoints(const char* key, const ValueMap& attributes);
    /// Null while there is none.
    ValueMap* lastObject();
    ValueMap* propertiesOfParent();
    /// The map has it, and looks different in the editor. One line for each kind.
    void reportUnshown(const char* what);

    const std::string _folder;
    TMXMapInfo _map;
    bool _hasMap = false;
    Parent _parent = Parent::NONE;
    int _parentGid = 0;
    bool _inTileset = false;

    std::vector<std::string> _openFiles;
    /// For the tileset of the file that is being read: it doesn't know its own.
    std::optional<uint32_t> _firstGidOfFile;

    std::vector<Look> _groups;  // Those that are open, the innermost last.
    std::set<std::string> _unshown;
    /// The property that is open, when its value stands between its tags.
    Value* _property = nullptr;

    // Of the "data" element that is open.
    Encoding _encoding = Encoding::NONE;
    std::string _text;
};

}  // namespace engine
