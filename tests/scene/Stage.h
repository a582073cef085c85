#pragma once

#include <string>

#include "scene/Scene.h"

/// A scene that writes down what happens to it, with its name.
struct Stage : engine::Scene {
    static Stage* create(const std::string& name, Scene* leadsTo = nullptr) {
        auto* scene = new Stage(name, leadsTo);
        scene->autorelease();
        return scene;
    }
    static inline std::string events;
    static inline int alive = 0;

    void onEnter() override {
        Scene::onEnter();
        note("enters");
    }
    void onExit() override {
        Scene::onExit();
        note("exits");
    }
    void cleanup() override {
        Scene::cleanup();
        note("cleaned");
    }
    bool isTransition() const override { return _leadsTo; }
    Scene* finishAtOnce() override { return _leadsTo; }

private:
    Stage(const std::string& name, Scene* leadsTo) : _leadsTo(leadsTo) {
        setName(name);
        ++alive;
    }
    ~Stage() override { --alive; }
    void note(const char* what) const { events += getName() + " " + what + ", "; }

    const engine::RefPtr<Scene> _leadsTo;
};
