#include "map/tiles/MapLayerInfo.h"

#include <algorithm>
#include <cstdio>

#include "map/mapText.h"

namespace engine {

static constexpr size_t prefixLength = 4, placeDigits = 4;
static constexpr int places = MapLayerInfo::mostRowsAndColumns * MapLayerInfo::mostRowsAndColumns;

/// -1 outside the table.
static int placeOf(int row, int column) {
    constexpr int side = MapLayerInfo::mostRowsAndColumns;
    return row >= 0 && row < side && column >= 0 && column < side ? row * side + column : -1;
}

std::optional<MapLayerInfo> MapLayerInfo::parse(std::string_view text, bool isGrid) {
    const std::vector<std::string> tokens = splitMapText(text);
    const auto number = [&](size_t at) { return at < tokens.size() ? mapNumber(tokens[at]) : 0; };
    MapLayerInfo info;
    info._indexByPlace.assign(places, -1);
    info.width = number(0);
    info.height = number(1);
    if (isGrid) {
        info.columns = number(2);
        info.rows = number(3);
        if (placeOf(std::max(info.rows, 1) - 1, std::max(info.columns, 1) - 1) < 0) return std::nullopt;
    }
    for (size_t at = isGrid ? 4 : 2; at + 4 <= tokens.size(); at += 4) {
        MapLayerTile tile;
        tile.horizontal.centre = number(at);
        tile.vertical.centre = number(at + 1);
        tile.z = number(at + 2);
        tile.name = tokens[at + 3];
        if (!info.takeNameParts(tile.name) || (isGrid && info.columns <= 0)) return std::nullopt;
        if (isGrid) {
            tile.row = static_cast<int>(info.tiles.size()) / info.columns;
            tile.column = static_cast<int>(info.tiles.size()) % info.columns;
        } else {
            info.placeByName(tile);
            info.rows = std::max(info.rows, tile.row + 1);
            info.columns = std::max(info.columns, tile.column + 1);
        }
        if (!info.add(std::move(tile))) return std::nullopt;
    }
    info.deriveExtents();
    return info;
}

bool MapLayerInfo::takeNameParts(const std::string& name) {
    if (name.size() < prefixLength) return false;
    if (!tiles.empty()) return true;
    const size_t dot = name.ends_with(".png") ? name.rfind('.') : name.find('.');
    if (dot == name.npos) return false;
    namePrefix = name.substr(0, prefixLength);
    extension = name.substr(dot);
    return true;
}

void MapLayerInfo::placeByName(MapLayerTile& tile) const {
    // A name without the digits takes the place of the tile before it.
    if (!tiles.empty()) {
        tile.row = tiles.back().row;
        tile.column = tiles.back().column;
    }
    const size_t tail = placeDigits + extension.size();
    if (tile.name.size() < tail) return;
    const std::string digits = tile.name.substr(tile.name.size() - tail, placeDigits);
    std::sscanf(digits.c_str(), "%02d%02d", &tile.row, &tile.column);
}

bool MapLayerInfo::add(MapLayerTile tile) {
    const int place = placeOf(tile.row, tile.column);
    if (place < 0 || tiles.size() == places) return false;
    _indexByName[tile.name] = _indexByPlace[place] = static_cast<int>(tiles.size());
    tiles.push_back(std::move(tile));
    return true;
}

/// Files give only centres: each tile reaches to the edge of the one to its left and of the one above it.
void MapLayerInfo::deriveExtents() {
    std::vector<MapLayerTile*> byPlace;
    for (MapLayerTile& tile : tiles) byPlace.push_back(&tile);
    std::ranges::stable_sort(byPlace, {}, [](const MapLayerTile* tile) { return placeOf(tile->row, tile->column); });

    // All that is known of the tiles before a gap is where they end; those in it are taken to be as long as the next.
    struct Edge {
        int64_t doubled = 0;  // Twice its distance from the layer's left, or top.
        int next = 0;         // The column, or row, that begins there.

        int lengthUpTo(int64_t centre, int index) {
            const int64_t gap = std::max(index - next, 0);
            const auto length = static_cast<int>((2 * centre - doubled) / (2 * gap + 1));
            *this = {2 * centre + length, index + 1};
            return length;
        }
    };
    Edge inRow[mostRowsAndColumns], inColumn[mostRowsAndColumns];
    for (MapLayerTile* tile : byPlace) {
        tile->horizontal.length = inRow[tile->row].lengthUpTo(tile->horizontal.centre, tile->column);
        tile->vertical.length = inColumn[tile->column].lengthUpTo(int64_t{height} - tile->vertical.centre, tile->row);
    }
}

std::optional<uint32_t> MapLayerInfo::indexOf(const std::string& name) const {
    const auto found = _indexByName.find(name);
    return found == _indexByName.end() ? std::nullopt : std::optional(found->second);
}

const MapLayerTile* MapLayerInfo::tileAt(int row, int column) const {
    const int place = tiles.empty() ? -1 : placeOf(row, column);
    return place < 0 || _indexByPlace[place] < 0 ? nullptr : &tiles[_indexByPlace[place]];
}

}  // namespace engine
