#include "map/grids/CCKvMapBlock.h"

#include <algorithm>

#include "base/ByteReader.h"
#include "base/autoreleased.h"
#include "files/FileUtils.h"
#include "map/CCKvMapSceneManager.h"

namespace engine {

CCKvMapBlock* CCKvMapBlock::create() {
    return autoreleased(new CCKvMapBlock);
}

bool CCKvMapBlock::loadFromFile(const std::string& path, int cellWidth, int cellHeight) {
    return loadFromMemory(FileUtils::getInstance()->getDataFromFile(path).text(), cellWidth, cellHeight);
}

bool CCKvMapBlock::loadFromMemory(std::string_view bytes, int cellWidth, int cellHeight) {
    ByteReader reader(bytes);
    const uint16_t width = reader.read<uint16_t>();
    const uint16_t height = reader.read<uint16_t>();
    const std::string_view cells = reader.text(size_t{width} * height);
    if (!reader.ok()) return false;
    _cells.assign(cells.begin(), cells.end());
    _width = width;
    _height = height;
    _cellWidth = cellWidth;
    _cellHeight = cellHeight;
    return true;
}

std::optional<Cell> CCKvMapBlock::positionToCell(const Vec2& position) const {
    const Cell cell = cellAt(position);
    return contains(cell) ? std::optional(cell) : std::nullopt;
}

bool CCKvMapBlock::isPosWalkable(const Vec2& position) const {
    return isWalkable(CCKvMapSceneManager::getInstance()->clientPos2ServerPos(position));
}

uint8_t CCKvMapBlock::getNeighbourMask(Cell cell) const {
    static constexpr Cell neighbours[] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
    uint8_t mask = 0;
    for (int bit = 0; bit < 8; ++bit) mask |= isWalkable(cell + neighbours[bit]) << bit;
    return mask;
}

void CCKvMapBlock::addValue(Cell cell) {
    if (contains(cell)) _cells[indexOf(cell)] = static_cast<int8_t>(std::min(getValue(cell) + 1, INT8_MAX));
}

void CCKvMapBlock::subtractValue(Cell cell) {
    if (contains(cell)) _cells[indexOf(cell)] = static_cast<int8_t>(std::max(getValue(cell) - 1, 0));
}

void CCKvMapBlock::clearValues() {
    std::ranges::fill(_cells, 0);
}

}  // namespace engine
