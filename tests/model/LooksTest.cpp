#include "ModelTest.h"
#include "drawing/RenderTexture.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/lights/lights.h"
#include "model/props/BillBoard.h"
#include "model/props/DrawNode3D.h"
#include "model/props/Skybox.h"
#include "model/props/SkyboxBrush.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/GraphicsCard.h"
#include "scene/Director.h"
#include "scene/SceneDrawing.h"
#include "support/Picture.h"

using namespace engine;

namespace {

class LooksTest : public ModelTest {
protected:
    /// Red, green, blue, yellow, white and grey, along +x, -x, +y, -y, +z and -z.
    static TextureCube* makeSky() {
        const auto face = [](uint32_t color) {
            return file(std::to_string(color) + ".png", Picture{1, 1, {color}}.png());
        };
        return TextureCube::create(face(0xFF0000), face(0x00FF00), face(0x0000FF), face(0xFFFF00), face(0xFFFFFF),
                                   face(0x404040));
    }

    static void addCode(const std::string& key, const std::string& vertCode, const std::string& fragCode,
                        GLProgramState* values = nullptr) {
        const auto code = RefPtr<ShaderCodeContainer>::adopt(new ShaderCodeContainer);
        code->vertCode = vertCode;
        code->fragVarCode = "uniform float u_green;";
        code->fragCode = fragCode;
        code->setUniformShaderState(values);
        AddShaderCodeContainer(key, code);
    }
};

/// A white ground at y = 0, a cube 100 above it, and a light that falls at 45 degrees along +x.
class ShadowsTest : public ModelTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        ModelTest::SetUp();
        camera->initPerspective(40, 1, 10, 3000);
        camera->setPosition3D({50, 400, 400});
        camera->lookAt({50, 0, 0});
        ground = add(squareFile());
        ground->setScale(50);
        ground->setRotationQuat(Quaternion({1, 0, 0}, -1.5707963f));
        ground->setLightMask(0);
        ground->setReceiveShadow(true, "", 1);
        cube = add(makeCube(40), {0, 100, 0});
        cube->setCastShadow(true);
        light = add(DirectionLight::create({1, -1, 0}, Color3B::WHITE));
        light->enableShadow(true);
        effects = GlobalEffectManager::getInstance();
        effects->setShadowTargetCameraFlag(1);
        effects->setShadowType(GetParam());
    }

    static constexpr uint32_t white = 0xFFFFFF, shaded = 0x808080;
    Sprite3D *ground = nullptr, *cube = nullptr;
    DirectionLight* light = nullptr;
    GlobalEffectManager* effects = nullptr;
};

}  // namespace

TEST_F(LooksTest, LightsOfEachKind) {
    Sprite3D* square = add(squareFile());
    EXPECT_THAT(pixel(), IsColor(0xFFFFFF));
    add(AmbientLight::create({50, 50, 50}));
    add(DirectionLight::create({0, 0, -1}, {100, 0, 0}));
    EXPECT_THAT(pixel(), IsColor(0x963232));

    add(DirectionLight::create({0, 0, -1}, {100, 0, 0}))->setIntensity(0.5f);
    add(PointLight::create({}, {0, 100, 0}, 40), {0, 0, 20});
    add(SpotLight::create({0, 0, -1}, {}, {0, 0, 100}, 0.2f, 0.3f, 1e4f), {0, 0, 20});
    EXPECT_THAT(pixel(), IsColor(0x963232)) << "only one directional light is configured";
    const auto configure = [](int directional, int others) {
        Configuration::getInstance()->updateDictValue("3d.max_dir_light", Value(directional));
        Configuration::getInstance()->updateDictValue("3d.max_point_light", Value(others));
        Configuration::getInstance()->updateDictValue("3d.max_spot_light", Value(others));
    };
    configure(2, 1);
    EXPECT_THAT(pixel(), IsColor(0xC87D96));
    EXPECT_EQ(pixel(12, 0) & 0xFF, 50u) << "outside the cone";
    configure(1, 0);

    square->setLightMaskExclusions({"square"});
    EXPECT_THAT(pixel(), IsColor(0xFFFFFF));
    square->setLightMask(2);
    EXPECT_THAT(pixel(), IsColor(0xFFFFFF));
}

TEST_F(LooksTest, EachSettingGivesItsColour) {
    using Change = std::function<void(Sprite3D&)>;
    const auto light = [this](const Vec3& direction) { add(DirectionLight::create(direction, {100, 100, 100})); };
    const RefPtr<Texture2D> red = makeTexture(1, {0xFF0000FF}), halfRed = makeTexture(1, {0x80000080}, true);
    const RefPtr<Texture2D> blueOverGreen = makeTexture(1, {0xFFFF0000, 0xFF00FF00});
    const std::tuple<const char*, const char*, Change, uint32_t> cases[] = {
        {"colours multiply", R"({"pbrMetallicRoughness":{"baseColorFactor":[1,0.5,1,0.5]}})",
         [](Sprite3D& m) {
             m.setColor({128, 255, 0});
         },
         0x80BC00},
        {"opacity", "{}", [](Sprite3D& m) { m.setOpacity(64); }, 0x404040},
        {"straight picture", R"({"alphaMode":"BLEND"})",
         [](Sprite3D& m) { m.setTexture(makeTexture(1, {0x800000FF})); }, 0x800000},
        {"premultiplied picture", R"({"alphaMode":"BLEND"})", [&](Sprite3D& m) { m.setTexture(halfRed); }, 0x800000},
        {"cut off", R"({"alphaMode":"MASK","alphaCutoff":0.6})", [&](Sprite3D& m) { m.setTexture(halfRed); }, 0},
        {"not cut off", R"({"alphaMode":"MASK"})", [&](Sprite3D& m) { m.setTexture(halfRed); }, 0xFF0000},
        {"back face", "{}",
         [](Sprite3D& m) {
             m.setRotation3D({0, 180, 0});
         },
         0},
        {"double sided", R"({"doubleSided":true})",
         [](Sprite3D& m) {
             m.setRotation3D({0, 180, 0});
         },
         0xFFFFFF},
        {"lines", "{}", [](Sprite3D& m) { m.enableDrawLine(true); }, 0},
        {"specular", "{}",
         [&](Sprite3D& m) {
             light({0, 0, -1}), m.enableSpecular(true, red, 0.2f, 1);
         },
         0x976464},
        {"normal map, green is up", "{}",
         [&](Sprite3D& m) {
             light({0, -1, 0}), m.enableNormalTex(true, makeTexture(1, {0xFF80FF80}));
         },
         0x646464},
        {"environment", "{}",
         [&](Sprite3D& m) { m.setColor(Color3B::BLACK), m.enableEnvTex(true, makeSky(), red, 0.25f); }, 0x404040},
        {"second picture", "{}", [&](Sprite3D& m) { m.setSecondUVTexture(blueOverGreen, "255,255,128", 0.5f); },
         0x8080BF},
        {"fog", "{}",
         [](Sprite3D& m) {
             GlobalEffectManager::getInstance()->setFogParams({.color = {1, 0, 0}, .start = -1, .end = 1});
             m.enableFog(true);
         },
         0xFF8080},
        {"flow adds", "{}", [&](Sprite3D& m) { m.setColor(Color3B::GREEN), m.setFlow(true, "", {}, halfRed); },
         0x80FF00},
        {"flow mixes", "{}", [&](Sprite3D& m) { m.setFlow2(true, "", {}, halfRed, blueOverGreen, false, false); },
         0x8080FF},
        {"overlay", "{}",
         [&](Sprite3D& m) {
             const MeshOverlay overlay{blueOverGreen, halfRed};
             m.setOverlay(&overlay);
             m.setOverlayParams({1, 1, 1, 0.5f}, {1, 1, 0, 0.5f}, 0.4f);
         },
         0x80FF80},
        {"overlay culled", "{}",
         [&](Sprite3D& m) {
             const MeshOverlay overlay{red, halfRed};
             m.setOverlay(&overlay);
             m.setOverlayParams(Vec4::ONE, {1, 1, 0, 0}, 0.6f);
         },
         0xFFFFFF},
    };
    for (const auto& [name, material, change, color] : cases) {
        change(*add(squareFile(material)));
        EXPECT_THAT(pixel(2, 6), IsColor(color)) << name;
        scene->removeAllChildren();
    }
}

TEST_F(LooksTest, AFlowScrollsWithTheGamesTime) {
    while (director->getTotalTime() == 0) director->updateWithoutDrawing();
    const Vec2 quarterByNow(0.25f / director->getTotalTime(), 0);
    const RefPtr<Texture2D> stripes = makeTexture(4, {0xFF0000FF, 0xFF00FF00, 0xFFFF0000, 0xFFFFFFFF});
    Sprite3D* square = add(squareFile());
    square->setTexture(stripes);
    square->setFlow(true, "", quarterByNow, nullptr);
    EXPECT_THAT(pixel(-12, 0), IsColor(0x00FF00));
    square->setFlow(true, "", quarterByNow * 2, stripes);
    EXPECT_THAT(pixel(-12, 0), IsColor(0xFF00FF)) << "its own picture stands still under another";
}

TEST_F(LooksTest, ACameraFillsItsFrameBufferBeforeOthersShowIt) {
    using namespace experimental;
    FrameBuffer* monitor = FrameBuffer::create(0, 8, 8);
    monitor->attachRenderTarget(RenderTarget::create(8, 8));
    Camera* watcher = add(Camera::createOrthographic(-8, 8, -8, 8, 0, 200), {0, 0, 100});
    watcher->setCameraFlag(2);
    watcher->setOrder(100);
    watcher->setFrameBuffer(monitor);
    Sprite3D* watched = add(squareFile());
    watched->setCameraMask(2);
    watched->setColor(Color3B::GREEN);
    add(squareFile())->setTexture(monitor->getRenderTarget()->getTexture());
    EXPECT_THAT(pixel(), IsColor(0x00FF00));
}

TEST_F(LooksTest, TransparentMeshesOfAModelKeepTheirOrder) {
    Sprite3D* model = add(Sprite3D::create());
    model->initWithCombineFiles({squareFile(), squareFile()}, {{}, {}}, "pane");
    MeshLook &first = model->getMeshByIndex(0)->look, &second = model->getMeshByIndex(1)->look;
    model->setMeshTexture("", nullptr, true);
    first.color = {1, 0, 0, 1};
    EXPECT_THAT(pixel(), IsColor(0xFFFFFF));
    first.secondDrawOrder = 1;
    EXPECT_THAT(pixel(), IsColor(0xFF0000));

    add(squareFile(R"({"alphaMode":"BLEND"})"), {0, 0, -10})->setColor(Color3B::BLUE);
    EXPECT_THAT(pixel(), IsColor(0xFF0000));
    first.priorDraw = second.priorDraw = true;
    EXPECT_THAT(pixel(), IsColor(0x0000FF));
}

TEST_F(LooksTest, AnOutlineNeverCoversItsMesh) {
    Sprite3D* cube = add(makeCube(20));
    Sprite3D* wall = add(squareFile(), {20, 0, 50});
    wall->setColor(Color3B::BLUE);
    for (const int kind : {0, 1, 2, 3, 4}) {
        const bool depthTest = kind & 1, innerContours = kind & 2, inPoints = kind & 4;
        cube->setOutlineEffect(true, {Color4B::RED, 7, depthTest, inPoints, innerContours});
        EXPECT_THAT(pixel(), IsColor(0xFFFFFF)) << kind;
        EXPECT_THAT(pixel(-12, 0), IsColor(0xFF0000)) << kind;
        EXPECT_THAT(pixel(-18, 0), IsColor(0)) << kind;
        EXPECT_THAT(pixel(12, 0), IsColor(depthTest ? 0x0000FF : 0xFF0000)) << kind;
    }
    cube->removeEffect();
    EXPECT_THAT(pixel(-12, 0), IsColor(0));
}

TEST_F(LooksTest, ShaderCodeAndCustomEffects) {
    Sprite3D* square = add(squareFile());
    GLProgramState* values = GLProgramState::create(RefPtr<GLProgram>::adopt(new GLProgram));
    values->setAddsMissingUniforms(true);
    addCode("good", "position.x += 16.0;", "color.rgb = vec3(0.0, u_green, 1.0);", values);
    addCode("bad", "", "nonsense");
    square->setCustomShaderCode("good");
    square->setCustomShaderCode("bad");
    addCode("good", "", "");
    endFrame();
    square->getMeshByIndex(0)->getGLProgramState()->setUniformFloat("u_green", 1);
    add(AmbientLight::create({1, 1, 1}));
    EXPECT_THAT(pixel(24, 0), IsColor(0x00FFFF)) << "the value outlives the change of program";
    const auto clashing = RefPtr<ShaderCodeContainer>::adopt(new ShaderCodeContainer);
    clashing->fragVarCode = "uniform vec2 u_sampleSize;";
    clashing->fragCode = "color.rg = u_sampleSize;";
    AddShaderCodeContainer("a name that shadows use", clashing);
    square->setCustomShaderCode("a name that shadows use");
    EXPECT_THAT(pixel(), IsColor(0x000001));
    square->removeCustomShaderCode();
    EXPECT_THAT(pixel(24, 0), IsColor(0));

    square->setColor(Color3B::RED);
    square->setCustomEffect(GLProgramState::create(GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }",
        "uniform vec4 u_color; void main() { gl_FragColor = u_color.grba; }")));
    EXPECT_THAT(pixel(), IsColor(0x00FF00));
}

TEST_F(LooksTest, AScriptsStateKeepsNoBonesOfAModelThatIsGone) {
    const RefPtr<GLProgramState> state = GLProgramState::create(GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = a_position; }",
        "uniform vec4 u_matrixPalette[3]; void main() { gl_FragColor = vec4(u_matrixPalette[0].xyz, 1.0); }"));
    Sprite3D* square = add(squareFile());
    square->setCustomEffect(state);
    EXPECT_THAT(pixel(), IsColor(0xFF0000));
    square->removeFromParent();
    endFrame();
    PostProcessManager::getInstance()->enableCustomEffect("the same", state, 1);
    EXPECT_THAT(pixel(), IsColor(0));
}

TEST_F(LooksTest, BoxesRaysAndTheView) {
    Sprite3D* arm = add(armFile(), {0, 0, -5});
    Sprite3D* sword = makeCube(2);
    sword->setName("sword");
    sword->setPositionY(20);
    arm->getAttachNode("hand")->addChild(sword);
    EXPECT_THAT(arm->getAABBRecursively().max, IsAt(12, 21, -4));
    EXPECT_THAT(arm->getAABB({}, {"sword"}).max, IsAt(12, 2, -5));
    EXPECT_THAT(arm->getAABB({"cube"}, {}).min, IsAt(9, 19, -6));

    Vec3 hit;
    EXPECT_TRUE(arm->checkIntersectWithRay({11, 0.5f, -50}, {11, 0.5f, 50}, hit, false, false));
    EXPECT_THAT(hit, IsAt(11, 0.5f, -5));
    EXPECT_FALSE(arm->checkIntersectWithRay({10.5f, 20, 50}, {10.5f, 20, -50}, hit, false, false));
    EXPECT_TRUE(arm->checkIntersectWithRay({10.5f, 20, 50}, {10.5f, 20, -50}, hit, true, false));
    EXPECT_THAT(hit, IsAt(10.5f, 20, -4));

    arm->setCustomLocalAABB({{100, 0, 0}, {101, 1, 1}});
    arm->enableCheckAABBVisible(true);
    EXPECT_THAT(pixel(10, 0), IsColor(0));
    EXPECT_THAT(pixel(10, 20), IsColor(0xFFFFFF));
    arm->enableCheckAABBVisible(false);
    arm->enableCheckBoundingSphereVisible(true, true);
    EXPECT_THAT(pixel(10, 20), IsColor(0));
    arm->enableCheckBoundingSphereVisible(true, true, 80);
    EXPECT_THAT(pixel(10, 0), IsColor(0xFFFFFF));
}

TEST_F(LooksTest, SkiesBillboardsAndLines) {
    camera->initPerspective(60, 1, 1, 500);
    camera->setPosition3D({-50, 0, 0});
    camera->lookAt({0, 0, 0});
    camera->setBackgroundBrush(SkyboxBrush::create(makeSky()));
    EXPECT_THAT(pixel(), IsColor(0xFF0000));
    camera->setBackgroundBrush(nullptr);

    BillBoard* board =
        add(BillBoard::createWithTexture(makeTexture(8, std::vector(64, 0xFFFF00FF)), BillBoard::VIEW_POINT_ORIENTED));
    add(Skybox::create())->setTexture(makeSky());
    EXPECT_THAT(pixel(-2, -2), IsColor(0xFF00FF));
    EXPECT_THAT(pixel(7, 0), IsColor(0xFF0000));
    camera->setPosition3D({0, 50, 0});
    camera->lookAt({0, 0, 0}, {0, 0, 1});
    EXPECT_THAT(pixel(2, 2), IsColor(0xFF00FF));
    board->setFixAxis({0, 1, 0});
    EXPECT_THAT(pixel(2, 2), IsColor(0xFFFF00));

    DrawNode3D* marks = add(DrawNode3D::create());
    marks->drawTriangle({-9, 9, -9}, {9, 9, -9}, {0, 9, 9}, Color4F::GREEN);
    marks->drawTriangle({-9, 0, -9}, {9, 0, -9}, {0, 0, 9}, Color4F::BLUE);
    EXPECT_THAT(pixel(), IsColor(0x00FF00));
    marks->clear();
    marks->setLineWidth(4);
    marks->drawLine({-9, 9, 0}, {9, 9, 0}, Color4F::BLUE);
    EXPECT_THAT(pixel(), IsColor(0x0000FF));
}

TEST_P(ShadowsTest, FallAlongTheLight) {
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(shaded));
    EXPECT_THAT(pixelOf({0, 0, 0}), IsColor(white));
    EXPECT_THAT(pixelOf({100, 0, 60}), IsColor(white));

    light->setDirection({0, -1, 0});
    EXPECT_THAT(pixelOf({0, 0, 0}), IsColor(shaded));
    camera->setPositionX(80);
    EXPECT_THAT(pixelOf({0, 0, 0}), IsColor(shaded));
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(white));
}

TEST_P(ShadowsTest, ComeAndGoWithThoseWhoTakePart) {
    light->enableShadow(false);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(white));
    light->enableShadow(true);
    cube->setCastShadow(true);
    scene->setStopVisitTreeOnDifferentCamera(true);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(shaded));

    ground->setReceiveShadow(false, "", 1);
    add(makeCube(1))->setReceiveShadow(true, "", 1);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(white));
    ground->setReceiveShadow(true, "", 1);
    cube->removeFromParent();
    endFrame();
    EXPECT_FALSE(Director::getInstance()->getSceneDrawing().shadowMaps.active);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(white));
}

TEST_P(ShadowsTest, NeedNoDepthTexturesButUseThem) {
    GraphicsCard* card = GraphicsCard::getInstance();
    const bool before = card->supportsOESDepthTexture();
    card->setSupportsOESDepthTexture(!before);
    light->enableShadow(false);
    light->enableShadow(true);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(shaded));
    EXPECT_THAT(pixelOf({0, 0, 0}), IsColor(white));
    card->setSupportsOESDepthTexture(before);
}

TEST_P(ShadowsTest, EachCaptureOfAFrameHasItsOwn) {
    const Vec3 place = camera->project({100, 0, 0});
    std::vector<RenderTexture*> captures;
    for (const uint8_t red : {255, 0}) {
        ground->getMeshByIndex(0)->look.color.x = red / 255.0f;
        captures.push_back(RenderTexture::create(size, size, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8));
        captures.back()->begin();
        scene->queueRender();
        captures.back()->end();
    }
    director->getRenderer()->render(false);
    const auto shown = [&](int capture) {
        const Color4B color = captures[capture]->getSprite()->getTexture()->getPixel(place.x, place.y);
        return static_cast<uint32_t>(color.r << 16 | color.g << 8 | color.b);
    };
    EXPECT_THAT(shown(0), IsColor(shaded));
    EXPECT_THAT(shown(1), IsColor(GetParam() == GlobalEffectManager::PLANAR ? shaded : 0x008080));
}

INSTANTIATE_TEST_SUITE_P(AllTypes, ShadowsTest, testing::Values(0, 1, 2));

using PlanarShadowsTest = ShadowsTest;

TEST_P(PlanarShadowsTest, DarkenOnceAndNeedNoReceiver) {
    ground->setReceiveShadow(false, "", 1);
    effects->setShadowColor({0, 0, 0, 0.5f});
    add(cube->clone(), {-50, 150, 0});
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(shaded));
    cube->setCastShadow(true, {.offsetZ = 80, .groundHeight = 10});
    EXPECT_THAT(pixelOf({90, 10, 80}), IsColor(shaded));
}

TEST_P(PlanarShadowsTest, FollowTheLightThatCameLast) {
    DirectionLight* noon = add(DirectionLight::create({0, -1, 0}, Color3B::BLACK));
    noon->enableShadow(true);
    EXPECT_THAT(pixelOf({0, 0, 0}), IsColor(shaded));
    noon->enableShadow(false);
    EXPECT_THAT(pixelOf({100, 0, 0}), IsColor(shaded));
}

INSTANTIATE_TEST_SUITE_P(Planar, PlanarShadowsTest, testing::Values(2));
