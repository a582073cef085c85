#include "support/tempFolder.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>

namespace {

struct Folder {
    Folder() : path(testing::TempDir() + "test-XXXXXX") {
        if (mkdtemp(path.data())) path += "/";
    }
    ~Folder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::string path;
};

}  // namespace

const std::string& tempFolder() {
    static const Folder folder;
    return folder.path;
}
