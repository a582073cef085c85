#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "scene/Scene.h"
#include "support/Picture.h"
#include "support/ScriptTest.h"

/// Script lines that make sprites, a running scene that they know as `scene`, and a look at what it shows.
/// `show(node)` puts a node's lower left corner into that of the scene.
class SpriteScriptTest : public ScriptTest {
protected:
    static constexpr uint32_t red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, yellow = 0xFFFF00, white = 0xFFFFFF;

    struct SheetFrame {
        std::string name;
        std::string rect;  // As "{{x,y},{width,height}}".
        std::string sourceSize;
        std::string offset = "{0,0}";
        bool rotated = false;
    };

    static void SetUpTestSuite();
    static void TearDownTestSuite();
    void SetUp() override;
    void TearDown() override;

    void write(const std::string& file, const std::string& content);
    /// From blocks of one colour each, `columns` of them to a row, from the top.
    void writeBlocks(const std::string& file, int blockWidth, int blockHeight, int columns,
                     const std::vector<uint32_t>& colours);
    /// NAME.plist, for the picture NAME.png.
    void writeSheet(const std::string& name, const std::vector<SheetFrame>& frames);

    /// The rows count from the bottom, as the scene's do.
    Picture screen();
    /// The same through a render texture.
    Picture captured();
    /// The colours along a row or a column with their lengths, as "R10 G80 B10"; black at the end is left out.
    static std::string row(const Picture& picture, int y);
    static std::string column(const Picture& picture, int x);
    /// Of the last look at the screen.
    static int draws();

    static void passTime(float seconds);
    static void finishLoading();
    /// The engine object of a script's variable.
    template <typename T>
    T* object(const char* name) {
        return dynamic_cast<T*>(objectOf(name));
    }

    engine::RefPtr<engine::Scene> scene;
    std::string folder;

private:
    engine::Ref* objectOf(const char* name);
};
