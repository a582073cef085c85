#include "ModelTest.h"
#include "model/Sprite3DCache.h"
#include "model/animation/Animation3DCache.h"
#include "model/files/Bundle3D.h"
#include "model/files/modelReaders.h"
#include "support/Picture.h"
#include "support/damage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using ModelFilesTest = ModelTest;

std::string replaced(std::string text, const std::string& part, const std::string& by) {
    return text.replace(text.find(part), part.size(), by);
}

const std::string objText = R"(mtllib parts.mtl
v -16 -16 0
v 0 -16 0
v 0 16 0
v -16 16 0
v 16 0 0
vt 0.25 0.75
g wall
usemtl red
f 1 2 3 4
usemtl painted
f 2/1 5/1 -3/1
)";

}  // namespace

TEST_F(ModelFilesTest, TheShownSceneIsPlacedByItsNodes) {
    GltfFile gltf;
    const std::string attributes = gltf.square(2), fan = gltf.shorts("SCALAR", {0, 1, 3, 2});
    const std::string members = R"("scene":1,"scenes":[{"nodes":[2]},{"nodes":[0]}],
        "nodes":[{"translation":[10,0,0],"children":[1]},
                 {"mesh":0,"matrix":[2,0,0,0,0,2,0,0,0,0,2,0,0,5,0,1]},{"mesh":0}],
        "meshes":[{"primitives":[{"mode":1,"attributes":{"POSITION":0}},{"mode":6,"indices":)" +
                                fan + R"(,"attributes":{)" + attributes + "}}]}]";
    file("data/the buffer.bin", gltf.buffer());
    for (const std::string& path :
         {file("a.GLB", gltf.binary(members)), file("a.c3t", gltf.json(members, R"(data\\the%20buffer.bin)"))}) {
        Sprite3D* model = Sprite3D::create(path);
        ASSERT_TRUE(model) << path;
        ASSERT_EQ(model->getMeshes().size(), 1u);
        EXPECT_EQ(model->getMeshByIndex(0)->getName(), "node1");
        EXPECT_THAT(model->getAABB().min, IsAt(8, 3, 0));
        EXPECT_THAT(model->getAABB().max, IsAt(12, 7, 0));
        const std::vector<float> list = Bundle3D::loadTriangleList(path);
        ASSERT_EQ(list.size(), 30u);
        EXPECT_THAT(std::vector(list.begin(), list.begin() + 10), ElementsAre(12, 3, 0, 1, 0, 12, 7, 0, 1, 1));
    }
}

TEST_F(ModelFilesTest, WrongFilesAreRefused) {
    GltfFile gltf;
    const std::string attributes = gltf.square(2), beyond = gltf.shorts("SCALAR", {0, 1, 4});
    const std::string good = gltf.json(R"("nodes":[{"mesh":0}],"images":[{"bufferView":0}],"textures":[{"source":0}],)"
                                       R"("materials":[{"normalTexture":{"index":0}}],)"
                                       R"("meshes":[{"primitives":[{"material":0,"mode":5,"attributes":{)" +
                                           attributes + "}}]}]",
                                       "b.bin");
    file("b.bin", gltf.buffer());
    ASSERT_TRUE(Bundle3D::loadModel(file("good.gltf", good)));
    EXPECT_FALSE(Bundle3D::loadModel(file("good.fbx", good)));
    EXPECT_FALSE(Bundle3D::loadModel(file("other.c3b", "some other layout")));

    const std::pair<std::string, std::string> faults[] = {
        {R"({"mesh":0})", R"({"mesh":0,"children":[0]})"},
        {R"({"mesh":0})", R"({"mesh":0,"children":[7]})"},
        {R"({"mesh":0})", R"({"mesh":3})"},
        {R"({"mesh":0})", R"({"mesh":0,"scale":[1]})"},
        {R"({"mesh":0})", "{}"},
        {R"("mode":5)", R"("indices":)" + beyond},
        {R"("material":0)", R"("material":1)"},
        {R"("source":0)", R"("source":1)"},
        {R"("count":4)", R"("count":5)"},
        {R"("count":4)", R"("count":3)"},
        {R"("count":4)",
         R"("count":4,"sparse":{"count":1,"indices":{"bufferView":3,"componentType":5123},"values":{"bufferView":0}})"},
        {R"("POSITION":0)", R"("POSITION":2)"},
        {R"("byteOffset":0)", R"("byteOffset":4000)"},
        {R"("nodes")", R"("extensionsRequired":["X_packed"],"nodes")"},
        {R"("nodes")", R"("extras":)" + std::string(100000, '[') + std::string(100000, ']') + R"(,"nodes")"},
        {"b.bin", "missing.bin"},
        {"2.0", "1.0"},
    };
    for (const auto& [part, by] : faults) {
        EXPECT_FALSE(Bundle3D::loadModel(file("bad.gltf", replaced(good, part, by)))) << by.substr(0, 80);
    }
    EXPECT_FALSE(Bundle3D::loadModel(file("bad.obj", "v 0 0 0\nv 1 0 0\nv 0 1 0\nf 1 2 3 9\n")));
    EXPECT_FALSE(Bundle3D::loadModel(file("bad.obj", "v 0 0 0\nv 1 0 0\nv 0 1 0\nf 1//1 2//1 3//1\n")));
}

TEST_F(ModelFilesTest, AnyBytes) {
    // Below Bundle3D, which would log each refusal.
    const auto surviving = [](auto read) {
        return [read](const std::string& bytes) {
            try {
                read(bytes);
                return true;
            } catch (const std::exception&) {
                return false;
            }
        };
    };
    damage(GltfFile::arm(), surviving([](const std::string& bytes) {
               ModelFile model = readGltfModel(bytes, tempFolder());
               model.finish();
               Sprite3DData::create(std::move(model));
           }));
    damage(GltfFile::arm(),
           surviving([](const std::string& bytes) { readGltfAnimation(bytes, tempFolder(), "lift"); }));
    damage(objText.substr(objText.find('\n')),
           surviving([](const std::string& bytes) { readObjModel(bytes, tempFolder()).finish(); }));
    damage("newmtl red\nKd 1 0 0.5\nd 1\nnewmtl painted\nillum 2\nmap_Kd -s 1 2 3 -clamp on a.png\n",
           surviving(
               [this](const std::string& bytes) { readObjModel(objText, file("parts.mtl", bytes + "\n")).finish(); }));
}

TEST_F(ModelFilesTest, PicturesLieBesideTheModelOrInIt) {
    const std::string png = Picture{1, 4, {0xFF0000, 0xFF0000, 0x0000FF, 0x0000FF}}.png();
    file("pictures/two.png", png);
    const std::pair<std::string, uint32_t> cases[] = {{R"("uri":"../pictures/two.png")", 0xFF0000},
                                                      {R"("bufferView":0)", 0xFF0000},
                                                      {R"("uri":"none.png")", 0xFFFFFF}};
    int number = 0;
    for (const auto& [image, upper] : cases) {
        GltfFile gltf;
        gltf.bytes(png);
        const std::string attributes = gltf.square(32);
        Sprite3D* model =
            add(file("models/" + std::to_string(++number) + ".glb",
                     gltf.binary(R"("nodes":[{"mesh":0}],"images":[{)" + image + R"(}],"textures":[{"source":0}],
            "materials":[{"pbrMetallicRoughness":{"baseColorTexture":{"index":0}}}],
            "meshes":[{"primitives":[{"mode":5,"material":0,"attributes":{)" +
                                 attributes + "}}]}]")));
        EXPECT_THAT(pixel(0, 8), IsColor(upper)) << image;
        model->removeFromParent();
    }
}

TEST_F(ModelFilesTest, ObjHasAMeshForEachGroupAndMaterial) {
    file("green.png", Picture{1, 1, {0x00FF00}}.png());
    file("parts.mtl", "newmtl red\nKd 1 0 0\nnewmtl painted\nKd 0 0 0\nmap_Kd green.png\n");
    Sprite3D* model = add(file("wall.obj", objText));
    EXPECT_EQ(model->getMeshesByName("wall").size(), 2u);
    EXPECT_THAT(pixel(-12, 10), IsColor(0xFF0000));
    EXPECT_THAT(pixel(5, 0), IsColor(0x00FF00));
}

TEST_F(ModelFilesTest, ObjFacesMayBeConcave) {
    file("my parts.mtl", "newmtl red\nKd 1 0 0\n");
    // A "U", with a corner that lies in a straight edge.
    const std::string corners =
        "mtllib my parts.mtl\r\nusemtl red\nv -15 -15 0\nv 0 -15 0\nv 15 -15 0\nv 15 15 0\nv 5 15 0\nv 5 -5 0\n"
        "v -5 -5 0\nv -5 15 0\nv -15 15 0\n";
    for (int first = 0; first < 9; ++first) {
        std::string face = "f";
        for (int i = 0; i < 9; ++i) face += " " + std::to_string((first + i) % 9 - 9);
        Sprite3D* model = add(file("u" + std::to_string(first) + ".obj", corners + face));
        for (const auto& [x, y] : {std::pair(-10, 12), {10, 12}, {0, -10}})
            EXPECT_THAT(pixel(x, y), IsColor(0xFF0000)) << face;
        for (const int y : {-3, 4, 12}) EXPECT_THAT(pixel(0, y), IsColor(0)) << face;
        model->removeFromParent();
    }
}

TEST_F(ModelFilesTest, VerticesMayBeInterleavedAndWeightsBytes) {
    struct Vertex {
        float position[3];
        uint8_t joints[4], weights[4];
    };
    const Vertex vertices[] = {{{0, 0, 0}, {0}, {255}}, {{1, 0, 0}, {1}, {255}}, {{0, 1, 0}, {0, 1}, {204, 51}}};
    file("mixed.bin", {reinterpret_cast<const char*>(vertices), sizeof vertices});
    // The sparse accessor is a morph's, which nobody reads.
    const std::string path = file("mixed.gltf", R"({"asset":{"version":"2.0"},
        "buffers":[{"uri":"mixed.bin","byteLength":60}],"bufferViews":[{"buffer":0,"byteLength":60,"byteStride":20}],
        "accessors":[{"bufferView":0,"count":3,"type":"VEC3","componentType":5126},
            {"bufferView":0,"byteOffset":12,"count":3,"type":"VEC4","componentType":5121},
            {"bufferView":0,"byteOffset":16,"count":3,"type":"VEC4","componentType":5121,"normalized":true},
            {"count":3,"type":"VEC3","componentType":5126,
             "sparse":{"count":1,"indices":{"bufferView":0,"componentType":5121},"values":{"bufferView":0}}}],
        "nodes":[{"mesh":0,"skin":0},{},{"translation":[0,0,10]}],"skins":[{"joints":[1,2]}],
        "meshes":[{"primitives":[{"attributes":{"POSITION":0,"JOINTS_0":1,"WEIGHTS_0":2},"targets":[{"POSITION":3}]}]}]})");
    Sprite3D* model = Sprite3D::create(path);
    ASSERT_TRUE(model);
    EXPECT_THAT(model->getMeshByIndex(0)->placeAtRest(), ElementsAre(IsAt(0, 0, 0), IsAt(1, 0, 10), IsAt(0, 1, 2)));
}

TEST_F(ModelFilesTest, ABoneGoesBeforeAMeshOfItsName) {
    // The mesh comes first, as modelling tools have it.
    Sprite3D* model = add(file("namesakes.glb", replaced(GltfFile::arm("lift", "hand"), "[0,2]", "[2,0]")));
    model->playAnim(Animation3D::create(tempFolder() + "namesakes.glb"), false, 0);
    pass(1);
    EXPECT_THAT(model->getAttachNode("hand")->getPosition3D(), IsAt(10, 10, 0));
}

TEST_F(ModelFilesTest, AMeshWithManyJointsIsDrawnInPieces) {
    // A row of 200 triangles, all at the origin, each carried to its place by a joint of its own.
    std::vector<float> positions, weights;
    std::vector<uint16_t> joints;
    std::string nodes, numbers;
    for (uint16_t i = 0; i < 200; ++i) {
        positions.insert(positions.end(), {-2, -2, 0, 2, -2, 0, 0, 4, 0});
        weights.insert(weights.end(), {2, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0});
        joints.insert(joints.end(), {i, 999, 0, 0, i, 0, 0, 0, i, 0, 0, 0});
        nodes += R"({"translation":[)" + std::to_string(i * 10) + ",0,0]},";
        numbers += (i ? "," : "") + std::to_string(i);
    }
    GltfFile gltf;
    gltf.floats("VEC3", positions);
    gltf.floats("VEC4", weights);
    gltf.shorts("VEC4", joints);
    Sprite3D* model = add(file(
        "row.glb",
        gltf.binary(R"("nodes":[)" + nodes + R"({"mesh":0,"skin":0}],"skins":[{"joints":[)" + numbers +
                    R"(]}],"meshes":[{"primitives":[{"attributes":{"POSITION":0,"WEIGHTS_0":1,"JOINTS_0":2}}]}])")));
    model->setPositionX(-1990);
    EXPECT_THAT(pixel(), IsColor(0xFFFFFF));
    EXPECT_THAT(pixel(10, 0), IsColor(0));
    EXPECT_EQ(director->getRenderer()->drawnBatches, 4u);
}

TEST_F(ModelFilesTest, ModelsShareTheFileButNotTheirSettings) {
    const std::string path = squareFile();
    Sprite3D* first = add(path, {-16, 0, 0});
    first->setMeshVisible(false);
    file(path.substr(tempFolder().size()), "gone");
    Sprite3D* second = add(path, {16, 0, 0});
    EXPECT_EQ(&first->getMeshByIndex(0)->getGeometry(), &second->getMeshByIndex(0)->getGeometry());

    Sprite3DCache::getInstance()->removeAllSprite3DData();
    endFrame();
    EXPECT_FALSE(second->initWithFile(path));
    EXPECT_THAT(pixel(-16, 0), IsColor(0));
    EXPECT_THAT(pixel(16, 0), IsColor(0xFFFFFF));
}

TEST_F(ModelFilesTest, CombinedModelsAreStillAndHaveOneName) {
    Mat4 mirror;
    Mat4::createScale(-2, 1, 1, &mirror);
    Sprite3D* model = add(Sprite3D::create());
    EXPECT_FALSE(model->initWithCombineFiles({armFile(), "none.glb"}, {{}, {}}, "both"));
    ASSERT_TRUE(model->initWithCombineFiles({armFile(), armFile()}, {{}, mirror}, "both"));
    EXPECT_EQ(model->getMeshesByName("both").size(), 2u);
    EXPECT_FALSE(model->getSkeleton());
    EXPECT_THAT(pixel(10, 0), IsColor(0xFFFFFF));
    EXPECT_THAT(pixel(-23, 0), IsColor(0xFFFFFF));

    file("green.png", Picture{1, 1, {0x00FF00}}.png());
    file("parts.mtl", "newmtl red\nmap_Kd green.png\nnewmtl painted\nmap_Kd green.png\n");
    ASSERT_TRUE(
        model->initWithCombineFiles(Sprite3D::Names(9, file("wall.obj", objText)), std::vector<Mat4>(9), "walls"));
    EXPECT_EQ(model->getData()->getFile().pictures.size(), 1u) << "each is decoded and held";
    EXPECT_THAT(pixel(5, 0), IsColor(0x00FF00));
}

TEST_F(ModelFilesTest, ThoseWhoWantAFileAtOnceShareOneReading) {
    const std::string path = file("wanted.glb", GltfFile::arm());
    std::vector<bool> heard;
    for (int i = 0; i < 2; ++i) {
        Sprite3DCache::getInstance()->addFileToCacheAsync(path, [&](bool loaded) { heard.push_back(loaded); });
        Animation3DCache::getInstance()->loadAnimAsync(path, [&](bool loaded) { heard.push_back(loaded); });
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        file("wanted.glb", "a second reading would fail");
    }
    finishLoads();
    EXPECT_THAT(heard, ElementsAre(true, true, true, true));
}

TEST_F(ModelFilesTest, LoadsInTheBackgroundReportOrAreDropped) {
    std::vector<std::string> heard;
    const auto hear = [&](const std::string& who) {
        return [&, who](bool loaded) { heard.push_back(who + (loaded ? " 1" : " 0")); };
    };
    const std::string arm = armFile();
    Sprite3D *model = add(Sprite3D::create()), *failing = add(Sprite3D::create()), *renewed = add(Sprite3D::create());
    model->initWithFileAsync(arm, {arm}, {}, hear("model"));
    model->addSkinAsync(file("coat.glb", GltfFile::arm("turn", "coat")), 1, hear("skin"));
    failing->initWithFileAsync("none.glb", {}, {}, hear("failing"));
    renewed->initWithFileAsync(arm, {}, {}, hear("renewed"));
    renewed->initWithFile(squareFile());
    Sprite3D::create()->initWithFileAsync(arm, {}, {}, hear("dropped"));
    Animation3DCache::getInstance()->loadAnimAsync("none.glb", hear("animation"));
    endFrame();
    EXPECT_EQ(model->getResState(), 0);

    finishLoads();
    EXPECT_THAT(heard, ElementsAre("model 1", "skin 1", "failing 0", "animation 0"));
    EXPECT_EQ(model->getMeshes().size(), 2u);
    EXPECT_EQ(failing->getResState(), 3);
    EXPECT_TRUE(renewed->getMeshByName("square"));

    heard.clear();
    failing->initWithFileAsync(arm, {arm}, {}, hear("cached"));
    Sprite3DCache::getInstance()->addFileToCacheAsync(squareFile(), hear("restarted"));
    director->reset();
    EXPECT_THAT(heard, ElementsAre("cached 1"));
}
