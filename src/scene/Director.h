#pragma once

#include <functional>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class GLView;
class Scheduler;

/// Owns the frame's machinery and runs it: one mainLoop() a frame.
class Director : public Ref {
public:
    static Director* getInstance();

    Scheduler* getScheduler() const;
    float getDeltaTime() const { return _deltaTime; }

    GLView* getOpenGLView() const { return _view; }
    void setOpenGLView(GLView* view);

    void mainLoop();
    /// Closes the game at the next frame.
    void end() { _purgeRequested = true; }

    /// Each room registers how it cleans up when a game ends or starts over. Lower orders run first.
    static void addResetStep(int order, std::function<void()> step);
    void reset();

private:
    Director();

    RefPtr<GLView> _view;
    float _deltaTime = 0;
    bool _purgeRequested = false;
};

}  // namespace engine
