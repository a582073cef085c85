#pragma once

#include "base/RefPtr.h"
#include "platform/GLView.h"

/// A view without a window of its own: what is drawn goes to the context that the test has.
struct PlainView : engine::GLView {
    void end() override {}
    bool isOpenGLReady() const override { return true; }
    void swapBuffers() override {}

    static engine::RefPtr<PlainView> ofSize(float width, float height) {
        const auto view = engine::RefPtr<PlainView>::adopt(new PlainView);
        view->setFrameSize(width, height);
        return view;
    }
};
