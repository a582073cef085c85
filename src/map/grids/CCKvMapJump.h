#pragma once

#include <map>
#include <string_view>

#include "map/grids/MapGrid.h"

namespace engine {

/// The cells that lead somewhere else, each with a number that only the scripts understand.
class CCKvMapJump : public MapGrid {
public:
    /// One jump: an invisible child at the lower left corner of its cell.
    class SMapJump : public Node {
    public:
        int getValue() const { return _value; }
        void setValue(int value) { _value = value; }

    private:
        int _value = 0;
    };
    using Jumps = std::map<Cell, RefPtr<SMapJump>>;

    static CCKvMapJump* create();

    // A count, then value, x and y of each jump.
    /// False, and no change, when the file is missing or empty.
    bool loadFromFile(const std::string& path, int cellWidth, int cellHeight);
    void loadFromMemory(std::string_view text, int cellWidth, int cellHeight);
    bool saveToFile(const std::string& path) const;

    const Jumps& getJumps() const { return _jumps; }
    /// -1 where there is none.
    int getJump(Cell cell) const;
    void setJump(Cell cell, int value);
    /// Only when it has this value; a negative one fits all.
    void removeJump(Cell cell, int value);

private:
    Jumps _jumps;
};

}  // namespace engine
