#pragma once

#include "base/freedMemory.h"
#include "platform/GLView.h"
#include "renderer/gl.h"
#include "scene/Director.h"

#include <GLFW/glfw3.h>

/// The director, with a hidden window of 960 x 640 to draw in.
inline engine::Director& benchDirector() {
    struct View : engine::GLView {
        View() {
            engine::keepFreedMemory();
            glfwInit();
            glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
            glfwMakeContextCurrent(glfwCreateWindow(960, 640, "bench", nullptr, nullptr));
            setFrameSize(960, 640);
        }
        void end() override {}
        bool isOpenGLReady() const override { return true; }
        void swapBuffers() override {}
    };
    engine::Director* director = engine::Director::getInstance();
    if (!director->getOpenGLView()) director->setOpenGLView(new View);
    return *director;
}
