#include "map/grids/CCKvMapJump.h"

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "files/FileUtils.h"
#include "files/replaceFile.h"
#include "map/mapText.h"

namespace engine {

CCKvMapJump* CCKvMapJump::create() {
    return autoreleased(new CCKvMapJump);
}

bool CCKvMapJump::loadFromFile(const std::string& path, int cellWidth, int cellHeight) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path);
    if (data.isNull()) return false;
    loadFromMemory(data.text(), cellWidth, cellHeight);
    return true;
}

void CCKvMapJump::loadFromMemory(std::string_view text, int cellWidth, int cellHeight) {
    removeAllChildren();
    _jumps.clear();
    _cellWidth = cellWidth;
    _cellHeight = cellHeight;
    const std::vector<std::string> tokens = splitMapText(text);
    int left = tokens.empty() ? 0 : mapNumber(tokens[0]);
    for (size_t at = 1; left > 0 && at + 3 <= tokens.size(); at += 3, --left) {
        setJump({mapNumber(tokens[at + 1]), mapNumber(tokens[at + 2])}, mapNumber(tokens[at]));
    }
}

bool CCKvMapJump::saveToFile(const std::string& path) const {
    std::string text = std::to_string(_jumps.size());
    for (const auto& [cell, jump] : _jumps) text += StringUtils::format("\n%d %d %d", jump->getValue(), cell.x, cell.y);
    return replaceFile(path, text);
}

int CCKvMapJump::getJump(Cell cell) const {
    const auto found = _jumps.find(cell);
    return found == _jumps.end() ? -1 : found->second->getValue();
}

void CCKvMapJump::setJump(Cell cell, int value) {
    RefPtr<SMapJump>& jump = _jumps[cell];
    if (!jump) {
        jump = RefPtr<SMapJump>::adopt(new SMapJump);
        jump->setVisible(false);
        jump->setPosition(static_cast<float>(cell.x) * _cellWidth, static_cast<float>(cell.y) * _cellHeight);
        addChild(jump, 0);
    }
    jump->setValue(value);
}

void CCKvMapJump::removeJump(Cell cell, int value) {
    const auto found = _jumps.find(cell);
    if (found == _jumps.end() || (value >= 0 && value != found->second->getValue())) return;
    removeChild(found->second);
    _jumps.erase(found);
}

}  // namespace engine
