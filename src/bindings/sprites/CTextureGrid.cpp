#include "sprites/TextureGrid.h"

#include "script/ScriptType.h"
#include "sprites/SpriteFrame.h"

namespace engine {

/// (column, row) of every free cell.
static std::vector<std::tuple<int, int>> freeCells(TextureGrid& grid) {
    std::vector<std::tuple<int, int>> cells;
    for (const TextureGrid::GridPoint cell : grid.getFreeGridPoints()) cells.emplace_back(cell.column, cell.row);
    return cells;
}

static constexpr ScriptMethod gridMethods[] = {
    method<"TextureGrid", "initWithGridPixelSize",
           [](TextureGrid& grid, int width, int height, int columnWidth, int rowHeight, PixelFormat format) {
               return grid.initWithGridPixelSize(width, height, columnWidth, rowHeight, format);
           }>("InitWithGridPixelSize(width, height, columnWidth, rowHeight, pixelFormat)"),
    method<"TextureGrid", "createSpriteFrameWithFileName",
           [](TextureGrid& grid, const std::string& file) { return grid.createSpriteFrameWithFileName(file); }>(
        "CreateSpriteFrameWithFileName(file)"),
    method<"TextureGrid", "createSpriteFrameWithFileNameAsync",
           [](TextureGrid& grid, const std::string& file) { return grid.createSpriteFrameWithFileNameAsync(file); }>(
        "CreateSpriteFrameWithFileNameAsync(file)"),
    method<"TextureGrid", "getContentSize", [](TextureGrid& grid) { return grid.getContentSize(); }>("GetContentSize"),
    method<"TextureGrid", "getContentSizeInPixels", [](TextureGrid& grid) { return grid.getContentSizeInPixels(); }>(
        "GetContentSizeInPixels"),
    method<"TextureGrid", "getName", [](TextureGrid& grid) { return grid.getName(); }>("GetName"),
    method<"TextureGrid", "HasPremultipliedAlpha", [](TextureGrid& grid) { return grid.hasPremultipliedAlpha(); }>(
        "HasPremultipliedAlpha"),
    method<"TextureGrid", "GetFreeGridPointCount", [](TextureGrid& grid) { return grid.getFreeGridPoints().size(); }>(
        "GetFreeGridPointCount"),
    method<"TextureGrid", "GetColumnPixelWidth", [](TextureGrid& grid) { return grid.getColumnPixelWidth(); }>(
        "GetColumnPixelWidth"),
    method<"TextureGrid", "GetRowPixelHeight", [](TextureGrid& grid) { return grid.getRowPixelHeight(); }>(
        "GetRowPixelHeight"),
    method<"TextureGrid", "GetColumnsCount", [](TextureGrid& grid) { return grid.getColumnsCount(); }>(
        "GetColumnsCount"),
    method<"TextureGrid", "GetRowsCount", [](TextureGrid& grid) { return grid.getRowsCount(); }>("GetRowsCount"),
    method<"TextureGrid", "GetFreeGridPointsList", freeCells>("GetFreeGridPointsList"),
};

extern ScriptType cTextureGrid;
ScriptType cTextureGrid{
    .name = "CTextureGrid",
    .wraps = &scriptTypeOf<TextureGrid>,
    .methods = gridMethods,
    .creator = creator<[] { return RefPtr<TextureGrid>::adopt(new TextureGrid); }>(),
};

}  // namespace engine
