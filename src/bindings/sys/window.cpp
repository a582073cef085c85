#include <algorithm>

#include "base/gbk.h"
#include "bindings/sys/sysFunctions.h"
#include "platform/GLView.h"
#include "platform/Host.h"
#include "scene/Director.h"

// The game's window, its cursor, and the dialogs before it.

namespace engine {

static std::string chooseFile(const char* title, const std::vector<std::string>& endings) {
    GLView* view = gameDirector().getOpenGLView();
    if (view) view->setCursorRevealed(true);
    const std::string path = host::chooseFile(title, endings);
    if (view) view->setCursorRevealed(false);
    return path;
}

/// Games give a description and patterns, such as "*.png;*.jpg".
static std::string chooseByPattern(const char* title, const std::vector<std::string>& filter) {
    const std::string patterns = filter.empty() ? "" : filter[filter.size() > 1 ? 1 : 0];
    std::vector<std::string> endings;
    for (size_t from = 0; (from = patterns.find_first_not_of("*.;", from)) != std::string::npos;) {
        const size_t end = std::min(patterns.find_first_of("*.;", from), patterns.size());
        endings.push_back(patterns.substr(from, end - from));
        from = end;
    }
    return chooseFile(title, endings);
}

static constexpr ScriptMethod windowMethods[] = {
    function<[](const char* name) { gameWindow().setViewName(eitherToUTF8(name)); }>("SetCaption(text)")
        .about("The window's title."),
    function<[](const char* path) { return gameWindow().setIcon(eitherToUTF8(path)); }>("SetIcon(file)"),
    function<[] {
        const Size& size = gameWindow().getFrameSize();
        return std::tuple(static_cast<int>(size.width), static_cast<int>(size.height));
    }>("GetMonitorResolution"),
    function<[] { gameWindow().setCursorVisible(false); }>("HideCursor"),
    function<[] { gameWindow().setCursorVisible(true); }>("ShowCursor"),
    function<chooseByPattern>("BrowseAndGetFilePath(title, filter)"),
    function<chooseFile>("MacBrowseAndGetFilePath(title, endings)"),
};

std::span<const ScriptMethod> windowFunctions() {
    return windowMethods;
}

}  // namespace engine
