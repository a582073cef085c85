#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "files/FileUtils.h"
#include "files/PakSet.h"
#include "files/resourceFiles.h"
#include "support/tempFolder.h"

/// Gives each test an empty folder, which is also the only search path beside the bundle, and all settings anew.
class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::filesystem::create_directories(folder);
        files.setSearchPaths({folder});
    }
    ~FilesTest() override {
        std::filesystem::remove_all(folder);
        engine::CCf_EnableEncryptFiles(false);
        engine::closeAllPaks();
        engine::FileUtils::destroyInstance();
    }

    /// Gives the file's path.
    std::string write(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories(std::filesystem::path(folder + name).parent_path());
        std::ofstream(folder + name, std::ios::binary) << content;
        return folder + name;
    }

    const std::string folder = tempFolder() + "files/";
    engine::FileUtils& files = *engine::FileUtils::getInstance();
};
