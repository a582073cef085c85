#include "app/consoleCommands.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "app/Console.h"
#include "app/director.h"
#include "base/Configuration.h"
#include "base/StringUtils.h"
#include "base/base64.h"
#include "files/FileUtils.h"
#include "files/replaceFile.h"
#include "platform/GLView.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Scene.h"
#include "scene/events/TouchInput.h"

namespace engine {

using StringUtils::format;

static const char* onOff(bool on) {
    return on ? "on" : "off";
}

static std::string steerDirector(const std::string& directive) {
    if (directive == "help" || directive == "-h") {
        return "available director directives:\n"
               "\tpause, pause all scheduled timers, the draw rate will be 4 FPS to reduce CPU consumption\n"
               "\tend, exit this app.\n"
               "\tresume, resume all scheduled timers\n"
               "\tstop, Stops the animation. Nothing will be drawn.\n"
               "\tstart, Restart the animation again, Call this function only if [director stop] was called earlier\n";
    }
    if (directive == "pause") director().pause();
    if (directive == "resume") director().resume();
    if (directive == "stop") director().stopAnimation();
    if (directive == "start") director().startAnimation();
    if (directive == "end") director().end();
    return "";
}

static std::string showFiles(const std::string& arguments) {
    FileUtils* files = FileUtils::getInstance();
    if (arguments == "flush") {
        files->purgeCachedEntries();
        return "";
    }
    if (!arguments.empty()) {
        return format("Unsupported argument: '%s'. Supported arguments: 'flush' or nothing\n", arguments.c_str());
    }
    std::string text = "\nSearch Paths:\n";
    for (const std::string& path : files->getSearchPaths()) text += path + "\n";
    text += "\nResolution Order:\n";
    for (const std::string& order : files->getSearchResolutionsOrder()) text += order + "\n";
    text += "\nWritable Path:\n" + files->getWritablePath() + "\n\nFull Path Cache:\n";
    for (const auto& [name, path] : files->getFullPathCache()) text += name + " -> " + path + "\n";
    return text;
}

static std::string showTextures(const std::string& arguments) {
    TextureCache* textures = TextureCache::getInstance();
    if (arguments.empty()) return textures->getCachedTextureInfo();
    if (arguments != "flush") {
        return format("Unsupported argument: '%s'. Supported arguments: 'flush' or nothing\n", arguments.c_str());
    }
    textures->removeAllTextures();
    return "";
}

static std::string switchStatistics(const std::string& arguments) {
    if (arguments != "on" && arguments != "off") return format("FPS is: %s\n", onOff(director().isDisplayStats()));
    director().setDisplayStats(arguments == "on");
    return "";
}

static std::string switchProjection(const std::string& arguments) {
    const bool is3D = arguments == "3d";
    if (arguments.empty()) {
        static constexpr const char* names[] = {"2d", "3d", "custom"};
        const auto kind = static_cast<size_t>(director().getProjection());
        return format("Current projection: %s\n", kind < std::size(names) ? names[kind] : "unknown");
    }
    if (!is3D && arguments != "2d") {
        return format("Unsupported argument: '%s'. Supported arguments: '2d' or '3d'\n", arguments.c_str());
    }
    director().setProjection(is3D ? Director::PROJECTION_3D : Director::PROJECTION_2D);
    return "";
}

static std::string changeResolution(const std::string& arguments) {
    GLView* view = director().getOpenGLView();
    if (!view) return "";
    if (!arguments.empty()) {
        int width = 0, height = 0, policy = 0;
        const bool isComplete = std::sscanf(arguments.c_str(), "%d %d %d", &width, &height, &policy) == 3;
        const bool isPolicy = policy >= 0 && policy < static_cast<int>(ResolutionPolicy::UNSET);
        if (!isComplete || width <= 0 || height <= 0 || !isPolicy) return "resolution: invalid arguments.\n";
        view->setDesignResolutionSize(static_cast<float>(width), static_cast<float>(height),
                                      static_cast<ResolutionPolicy>(policy));
        return "";
    }
    const auto whole = [](float length) { return static_cast<int>(length); };
    const Size points = director().getWinSize(), pixels = director().getWinSizeInPixels();
    const Size design = view->getDesignResolutionSize();
    const Rect visible = view->getVisibleRect();
    return format(
        "Window Size:\n\t%d x %d (points)\n\t%d x %d (pixels)\n\t%d x %d (design resolution)\n"
        "Resolution Policy: %d\nVisible Rect:\n\torigin: %d x %d\n\tsize: %d x %d\n",
        whole(points.width), whole(points.height), whole(pixels.width), whole(pixels.height), whole(design.width),
        whole(design.height), static_cast<int>(view->getResolutionPolicy()), whole(visible.origin.x),
        whole(visible.origin.y), whole(visible.size.width), whole(visible.size.height));
}

static int describeTree(Node& node, int depth, std::string& text) {
    text += std::string(depth, '-') + " " + node.getDescription() + "\n";
    int count = 1;
    for (Node* child : node.getChildren()) count += describeTree(*child, depth + 1, text);
    return count;
}

static std::string showScene(const std::string&) {
    std::string text = "\n";
    Scene* scene = director().getRunningScene();
    const int count = scene ? describeTree(*scene, 0, text) : 0;
    return text + format("Total Nodes: %d\n", count);
}

static std::string touch(const std::string& arguments) {
    if (arguments == "help" || arguments == "-h") {
        return "available touch directives:\n"
               "\ttap x y: simulate touch tap at (x,y)\n"
               "\tswipe x1 y1 x2 y2: simulate touch swipe from (x1,y1) to (x2,y2).\n";
    }
    std::istringstream words(arguments);
    std::string kind, rest;
    Vec2 from, to;
    words >> kind >> from.x >> from.y;
    if (kind == "swipe") words >> to.x >> to.y;
    if (kind != "tap" && kind != "swipe") return "";
    if (!words || words >> rest) return "touch: invalid arguments.\n";

    TouchInput& input = *TouchInput::getInstance();
    static constexpr int id = -2;  // No finger's.
    input.handleTouchesBegin({{id, from}});
    if (kind == "swipe") {
        // A point at a time, as a finger would.
        const int steps =
            static_cast<int>(std::clamp(std::max(std::abs(to.x - from.x), std::abs(to.y - from.y)), 0.0f, 1e4f));
        for (int i = 1; i < steps; ++i) {
            const Vec2 point = from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps));
            input.handleTouchesMove({{id, point}});
        }
        from = to;
    }
    input.handleTouchesEnd({{id, from}});
    return "";
}

static std::string upload(const std::string& arguments) {
    const size_t nameEnd = arguments.find(' ');
    if (nameEnd == std::string::npos) return "upload: invalid args! Type 'help' for options\n";
    const std::string name = arguments.substr(0, nameEnd);
    if (name.empty() || name[0] == '.' || name.find_first_of(":/\\?%*<>\"|\t") != std::string::npos) {
        return "upload: invalid file name!\n";
    }
    const Data content = base64Decoded(std::string_view(arguments).substr(nameEnd + 1));
    if (content.isNull()) return "upload: the content isn't base64!\n";
    const std::string path = FileUtils::getInstance()->getWritablePath() + name;
    return replaceFile(path, content.text()) ? "" : "can't create file!\n";
}

static std::string switchDebugMessages(Console& console, const std::string& argument) {
    if (argument != "on" && argument != "off")
        return format("Debug message is: %s\n", onOff(console.sendsDebugStrings()));
    console.setSendDebugStrings(argument == "on");
    return "";
}

void addConsoleCommands(Console& console) {
    console.addCommand("allocator", "Display allocator diagnostics for all allocators", [](const auto&) {
        return "allocator diagnostics not available. ALLOCATOR_DIAGNOSTICS must be set to 1 in the engine "
               "configuration";
    });
    console.addCommand("config", "Print the Configuration object",
                       [](const auto&) { return Configuration::getInstance()->getValuesDescription(); });
    console.addCommand("debugmsg", "Whether or not to forward the debug messages on the console. Args: [on | off]",
                       [&console](const std::string& argument) { return switchDebugMessages(console, argument); });
    console.addCommand("director", "director commands, type -h or [director help] to list supported directives",
                       steerDirector);
    console.addCommand("exit", "Close connection to the console", [](const auto&) { return ""; });
    console.addCommand("fileutils", "Flush or print the FileUtils info. Args: [flush | ] ", showFiles);
    console.addCommand("fps", "Turn on / off the FPS. Args: [on | off] ", switchStatistics);
    console.addCommand("projection", "Change or print the current projection. Args: [2d | 3d]", switchProjection);
    console.addCommand("resolution", "Change or print the window resolution. Args: [width height resolution_policy | ]",
                       changeResolution);
    console.addCommand("scenegraph", "Print the scene graph", showScene);
    console.addCommand("texture", "Flush or print the TextureCache info. Args: [flush | ] ", showTextures);
    console.addCommand("touch",
                       "simulate touch event via console, type -h or [touch help] to list supported directives", touch);
    console.addCommand("upload", "upload file. Args: [filename base64_encoded_data]", upload);
    console.addCommand("version", "print version string ", [](const auto&) { return "engine 3.6\n"; });
}

}  // namespace engine
