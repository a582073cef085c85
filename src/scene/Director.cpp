#include "scene/Director.h"

#include <map>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"

namespace engine {

static std::multimap<int, std::function<void()>>& resetSteps() {
    static std::multimap<int, std::function<void()>> steps;
    return steps;
}

Director::Director() = default;

Director* Director::getInstance() {
    static Director* director = new Director;
    return director;
}

Scheduler* Director::getScheduler() const {
    return Scheduler::getMain();
}

void Director::setOpenGLView(GLView* view) {
    _view = view;
}

void Director::addResetStep(int order, std::function<void()> step) {
    resetSteps().emplace(order, std::move(step));
}

void Director::reset() {
    for (auto& [order, step] : resetSteps()) step();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

void Director::mainLoop() {
    if (_purgeRequested) {
        _purgeRequested = false;
        reset();
        if (_view) _view->end();
        _view = nullptr;
        return;
    }
    if (_view) _view->pollEvents();
    if (ApplicationProtocol* application = ApplicationProtocol::getInstance()) {
        application->applicationUpdate(_deltaTime);
    }
    getScheduler()->update(_deltaTime);
    if (_view) _view->swapBuffers();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

}  // namespace engine
