#include "support/GLTest.h"

#include <GLFW/glfw3.h>

#include "base/Configuration.h"
#include "renderer/GraphicsCard.h"

void GLTest::SetUpTestSuite() {
    static GLFWwindow* window = nullptr;
    if (!window) {
        ASSERT_TRUE(glfwInit());
        glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
        glfwWindowHint(GLFW_STENCIL_BITS, 8);
        window = glfwCreateWindow(width, height, "test", nullptr, nullptr);
        ASSERT_NE(window, nullptr);
    }
    glfwMakeContextCurrent(window);
    engine::GraphicsCard::getInstance()->gatherGPUInfo();
}

/// Tests without GL find a machine that can do nothing.
void GLTest::TearDownTestSuite() {
    engine::Configuration::destroyInstance();
    *engine::GraphicsCard::getInstance() = {};
}
