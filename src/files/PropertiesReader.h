#pragma once

#include <string_view>

namespace engine {

class Properties;

/// Reads the text of a properties file into a tree of blocks. A faulty line ends the block it stands in, no more.
class PropertiesReader {
public:
    explicit PropertiesReader(std::string_view text) : _text(text) {}
    /// Reads up to the block's closing line, or the end of the text.
    void read(Properties& block);

private:
    bool nextLine(std::string_view& line);
    void skipSpace();
    void readInside(Properties& block);
    bool readProperty(Properties& block, std::string_view line);
    bool readBlock(Properties& block, std::string_view line);

    std::string_view _text;
    size_t _position = 0;
    int _depth = 0;
};

}  // namespace engine
