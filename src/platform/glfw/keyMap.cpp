#include "platform/glfw/keyMap.h"

#include <GLFW/glfw3.h>

#include <array>

namespace engine {

using KeyMap = std::array<KeyCode, GLFW_KEY_LAST + 1>;

static KeyMap makeKeyMap() {
    KeyMap map{};
    const auto range = [&map](int first, int last, KeyCode code) {
        for (int key = first; key <= last; ++key) map[key] = static_cast<KeyCode>(static_cast<int>(code) + key - first);
    };
    range(GLFW_KEY_0, GLFW_KEY_9, KeyCode::DIGIT_0);
    range(GLFW_KEY_KP_0, GLFW_KEY_KP_9, KeyCode::DIGIT_0);
    range(GLFW_KEY_A, GLFW_KEY_Z, KeyCode::A);
    range(GLFW_KEY_F1, GLFW_KEY_F12, KeyCode::F1);

    static constexpr struct {
        int key;
        KeyCode code;
    } singles[] = {
        {GLFW_KEY_SPACE, KeyCode::SPACE},
        {GLFW_KEY_APOSTROPHE, KeyCode::APOSTROPHE},
        {GLFW_KEY_COMMA, KeyCode::COMMA},
        {GLFW_KEY_MINUS, KeyCode::MINUS},
        {GLFW_KEY_PERIOD, KeyCode::PERIOD},
        {GLFW_KEY_SLASH, KeyCode::SLASH},
        {GLFW_KEY_SEMICOLON, KeyCode::SEMICOLON},
        {GLFW_KEY_EQUAL, KeyCode::EQUAL},
        {GLFW_KEY_LEFT_BRACKET, KeyCode::LEFT_BRACKET},
        {GLFW_KEY_BACKSLASH, KeyCode::BACK_SLASH},
        {GLFW_KEY_RIGHT_BRACKET, KeyCode::RIGHT_BRACKET},
        {GLFW_KEY_GRAVE_ACCENT, KeyCode::GRAVE},
        {GLFW_KEY_WORLD_1, KeyCode::GRAVE},
        {GLFW_KEY_ESCAPE, KeyCode::ESCAPE},
        {GLFW_KEY_ENTER, KeyCode::ENTER},
        {GLFW_KEY_TAB, KeyCode::TAB},
        {GLFW_KEY_BACKSPACE, KeyCode::BACKSPACE},
        {GLFW_KEY_INSERT, KeyCode::INSERT},
        {GLFW_KEY_DELETE, KeyCode::DELETE},
        {GLFW_KEY_RIGHT, KeyCode::RIGHT_ARROW},
        {GLFW_KEY_LEFT, KeyCode::LEFT_ARROW},
        {GLFW_KEY_DOWN, KeyCode::DOWN_ARROW},
        {GLFW_KEY_UP, KeyCode::UP_ARROW},
        {GLFW_KEY_PAGE_UP, KeyCode::PG_UP},
        {GLFW_KEY_PAGE_DOWN, KeyCode::PG_DOWN},
        {GLFW_KEY_HOME, KeyCode::HOME},
        {GLFW_KEY_END, KeyCode::END},
        {GLFW_KEY_CAPS_LOCK, KeyCode::CAPS_LOCK},
        {GLFW_KEY_SCROLL_LOCK, KeyCode::SCROLL_LOCK},
        {GLFW_KEY_NUM_LOCK, KeyCode::NUM_LOCK},
        {GLFW_KEY_PRINT_SCREEN, KeyCode::PRINT},
        {GLFW_KEY_PAUSE, KeyCode::PAUSE},
        {GLFW_KEY_KP_DECIMAL, KeyCode::PERIOD},
        {GLFW_KEY_KP_DIVIDE, KeyCode::KP_DIVIDE},
        {GLFW_KEY_KP_MULTIPLY, KeyCode::KP_MULTIPLY},
        {GLFW_KEY_KP_SUBTRACT, KeyCode::KP_MINUS},
        {GLFW_KEY_KP_ADD, KeyCode::KP_PLUS},
        {GLFW_KEY_KP_ENTER, KeyCode::KP_ENTER},
        {GLFW_KEY_KP_EQUAL, KeyCode::EQUAL},
        {GLFW_KEY_LEFT_SHIFT, KeyCode::LEFT_SHIFT},
        {GLFW_KEY_LEFT_CONTROL, KeyCode::LEFT_CTRL},
        {GLFW_KEY_LEFT_ALT, KeyCode::LEFT_ALT},
        {GLFW_KEY_LEFT_SUPER, KeyCode::SUPER},
        {GLFW_KEY_RIGHT_SHIFT, KeyCode::RIGHT_SHIFT},
        {GLFW_KEY_RIGHT_CONTROL, KeyCode::RIGHT_CTRL},
        {GLFW_KEY_RIGHT_ALT, KeyCode::RIGHT_ALT},
        {GLFW_KEY_RIGHT_SUPER, KeyCode::SUPER},
    };
    for (const auto& [key, code] : singles) map[key] = code;
    return map;
}

KeyCode keyCodeOfGlfwKey(int key) {
    static const KeyMap map = makeKeyMap();
    return key >= 0 && key <= GLFW_KEY_LAST ? map[key] : KeyCode::NONE;
}

}  // namespace engine
