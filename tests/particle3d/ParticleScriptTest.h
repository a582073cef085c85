#pragma once

#include <gmock/gmock.h>

#include "base/Scheduler.h"
#include "math/RandomHelper.h"
#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/script/PSMaterialCache.h"
#include "renderer/Renderer.h"
#include "scene/Director.h"
#include "support/GLTest.h"
#include "support/files.h"
#include "support/tempFolder.h"

namespace engine {

inline void PrintTo(const Vec3& v, std::ostream* out) {
    *out << v.x << ' ' << v.y << ' ' << v.z;
}

MATCHER_P3(IsAt, x, y, z, "") {
    return arg.distance(Vec3(x, y, z)) < 0.02f;
}

/// Runs a particle script in a node of its own, with time stepped by hand. In the scripts a ";" ends a line.
class ParticleScriptTest : public GLTest {
protected:
    using Particles = std::vector<const PSParticle3D*>;

    void SetUp() override {
        director->setWinSize({width, height});
        director->getRenderer()->initGLView();
        RandomHelper::getEngine().seed(1);
        stage = Node::create();
        stage->onEnter();
    }
    void TearDown() override {
        stage->onExitAndCleanup();
        stage = nullptr;
        purgeParticle3DCaches();
        director->reset();
        director->initValues();
    }

    static std::string file(std::string text) {
        static int count = 0;
        std::ranges::replace(text, ';', '\n');
        const std::string path = tempFolder() + "script" + std::to_string(++count);
        writeFile(path, text);
        return path;
    }
    /// A model of one triangle: (0, 0, 0), (2, 0, 0), (0, 2, 0).
    static void writeTriangle(const std::string& name) {
        writeFile(tempFolder() + name, R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}],
            "nodes": [{"mesh": 0}], "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}],
            "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}],
            "bufferViews": [{"buffer": 0, "byteLength": 36}], "buffers": [{"byteLength": 36,
            "uri": "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAAAAQAAAAAAAAAAAAAAAAAAAAEAAAAAA"}]})");
    }
    /// An emitter of particles that all come at the start, straight up, at rest and for 100 s unless `more` differs.
    static std::string burst(int count, const std::string& more = "", const std::string& kind = "Point") {
        return "emitter " + kind + " { force_emission true; angle 0; velocity 0; time_to_live 100; emission_rate " +
               std::to_string(count) + ";" + more + "; }";
    }

    /// In place of the one before. `body` is what the system's braces hold.
    void startSystem(const std::string& body, bool useOldTexture = false) {
        stage->removeAllChildren();
        system = PSParticleSystem3D::create();
        system->setUseOldTexture(useOldTexture);
        EXPECT_TRUE(system->initWithFilePathAndMaterialPath(file("system S {" + body + "}"), file(materials)));
        stage->addChild(system);
        system->startParticleSystem();
    }
    /// One technique, "T".
    void start(const std::string& body) { startSystem("technique T {" + body + "}"); }
    void step(int count = 1, float dt = 0.125f) {
        for (int i = 0; i < count; ++i) {
            director->getScheduler()->update(dt);
            stage->visit(director->getRenderer(), Mat4::IDENTITY, 0);
            director->getRenderer()->clean();
        }
    }

    PSTechnique& technique(const std::string& name = "T") const {
        return dynamic_cast<ParticleSystem3D&>(*system->getChildByName(name)).getTechnique();
    }
    int alive(const std::string& name = "T") const { return technique(name).getAliveParticleCount(); }
    Particles particles(const std::string& name = "T") const {
        Particles all;
        for (const PSParticle3D& particle : technique(name).getVisualParticles()) all.push_back(&particle);
        return all;
    }
    const PSParticle3D& first(const std::string& name = "T") const { return *particles(name).at(0); }
    std::vector<Vec3> positions(const std::string& name = "T") const {
        std::vector<Vec3> all;
        for (const PSParticle3D* particle : particles(name)) all.push_back(particle->position);
        return all;
    }

    Director* director = Director::getInstance();
    std::string materials = "material plain { technique { pass { scene_blend alpha_blend; } } }";
    RefPtr<Node> stage;
    /// The stage holds it.
    PSParticleSystem3D* system = nullptr;
};

}  // namespace engine
