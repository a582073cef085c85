#include "ModelTest.h"
#include "model/files/Bundle3D.h"
#include "model/lights/lights.h"
#include "renderer/image/Image.h"
#include "support/Picture.h"
#include "support/characterFiles.h"

using namespace engine;
using testing::HasSubstr;

// Models as modelling tools write them.

namespace {

class ExportedModelsTest : public ModelTest {
protected:
    /// Red and green, and below them blue and yellow.
    static constexpr char quadrants[] = "quadrants.png";

    void SetUp() override {
        ModelTest::SetUp();
        const std::vector<uint32_t> colors{0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00};
        file("four.png", Picture{2, 2, colors}.png());
        Picture large{32, 32, {}};
        for (int i = 0; i < 32 * 32; ++i) large.pixels.push_back(colors[i / 16 % 2 + i / 512 * 2]);
        file(quadrants, large.png());
        file("grey.png", Picture{1, 1, {0x7F7F7F}}.png());
    }

    /// A square of 32 x 32 with this material. On its second UV map the picture's right half fills it.
    static std::string exported(const std::string& material, const std::string& sampler = "{}",
                                const std::string& picture = quadrants) {
        static int number = 0;
        GltfFile gltf;
        const std::string attributes = gltf.square(32) + R"(,"TEXCOORD_1":)" +
                                       gltf.floats("VEC2", {0.5f, 1, 1, 1, 0.5f, 0, 1, 0}) + R"(,"COLOR_0":)" +
                                       gltf.floats("VEC3", std::vector<float>(12, material == "{}" ? 0.214f : 1));
        return file(
            "exported" + std::to_string(++number) + ".glb",
            gltf.binary(R"("extensionsUsed":["KHR_texture_transform"],"nodes":[{"mesh":0}],"samplers":[)" + sampler +
                        R"(],"textures":[{"source":0,"sampler":0}],"images":[{"uri":")" + picture +
                        R"("}],"materials":[)" + material +
                        R"(],"meshes":[{"primitives":[{"mode":5,"material":0,"attributes":{)" + attributes + "}}]}]"));
    }
    static std::string painted(const std::string& members = "") {
        return R"({"pbrMetallicRoughness":{"baseColorTexture":{"index":0)" + members + "}}}";
    }
    static std::string moved(const std::string& members) {
        return R"(,"extensions":{"KHR_texture_transform":{)" + members + "}}";
    }

    /// The whole picture.
    std::vector<uint32_t> shown() {
        pixel();
        std::vector<uint32_t> pixels(size * size);
        glReadPixels(0, 0, size, size, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    }

    static std::string logOf(const std::string& path, bool isLoaded) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(Bundle3D::loadModel(path).has_value(), isLoaded);
        return testing::internal::GetCapturedStdout();
    }
};

}  // namespace

TEST_F(ExportedModelsTest, ACharacterLooksTheSameFromEachKindOfFile) {
    std::vector<std::vector<uint32_t>> pictures;
    for (const std::string& path : writeCharacter(tempFolder())) {
        Sprite3D* character = add(path);
        EXPECT_THAT(pixel(0, -20), IsColor(0x208040)) << path;
        EXPECT_THAT(pixel(13, 0), IsColor(0xC03020)) << path;
        character->playAnim(Animation3D::create(path), false, 0);
        pass(1);
        EXPECT_THAT(pixel(25, 14), IsColor(0xC03020)) << "the arm is up";
        pictures.push_back(shown());
        character->playAnim(Animation3D::create(path, "step"), false, 0);
        pass(1);
        EXPECT_THAT(pixel(13, 22), IsColor(0xF0D060)) << "it has moved";
        character->removeFromParent();
    }
    EXPECT_EQ(pictures[0], pictures[1]);
    EXPECT_EQ(pictures[0], pictures[2]);
}

TEST_F(ExportedModelsTest, MaterialsLookAsInTheModellingTool) {
    const std::string black = R"({"pbrMetallicRoughness":{"baseColorFactor":[0,0,0,1]},)";
    // The colour at the upper left of the middle.
    const std::tuple<const char*, std::string, uint32_t> cases[] = {
        {"plain grey", R"({"pbrMetallicRoughness":{"baseColorFactor":[0.214,0.214,0.214,1]}})", 0x7F7F7F},
        {"grey vertices", "{}", 0x7F7F7F},
        {"picture", painted(), 0xFF0000},
        {"second UV map", painted(R"(,"texCoord":1)"), 0x00FF00},
        {"moved", painted(moved(R"("offset":[0.5,0.5])")), 0xFFFF00},
        {"scaled", painted(moved(R"("scale":[2,1])")), 0x00FF00},
        {"turned", painted(moved(R"("rotation":1.5707963)")), 0x0000FF},
        {"moved onto the second UV map", painted(moved(R"("texCoord":1,"offset":[0.5,0])")), 0xFF0000},
        {"emission", black + R"("emissiveFactor":[0.214,0,1]})", 0x7F00FF},
        {"emission on a picture of its own",
         black + R"("emissiveFactor":[1,1,1],"emissiveTexture":{"index":0)" + moved(R"("offset":[0.5,0])") + "}}",
         0x00FF00},
    };
    for (const auto& [name, material, color] : cases) {
        Sprite3D* square = add(exported(material));
        EXPECT_THAT(pixel(-4, 4), IsColor(color)) << name;
        square->removeFromParent();
    }
    add(exported(painted(), "{}", "grey.png"));
    EXPECT_THAT(pixel(), IsColor(0x7F7F7F)) << "as the plain grey";
}

TEST_F(ExportedModelsTest, EmissionNeedsNoLight) {
    add(AmbientLight::create(Color3B::BLACK));
    Sprite3D* eyes = add(exported(R"({"emissiveFactor":[0,0.214,0]})"));
    EXPECT_THAT(pixel(), IsColor(0x007F00));
    eyes->setColor({255, 128, 255});
    EXPECT_THAT(pixel(), IsColor(0x004000)) << "the node's colour counts for all of it";
}

TEST_F(ExportedModelsTest, AnOpaqueModelIgnoresAlpha) {
    const uint8_t clearRed[] = {255, 0, 0, 0};
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(clearRed, sizeof clearRed, 1, 1, 8, false);
    image->saveToFile(tempFolder() + "clear.png", false, 0);
    Sprite3D* square = add(exported(painted(), "{}", "clear.png"));
    EXPECT_THAT(pixel(), IsColor(0xFF0000));
    square->setOpacity(128);
    EXPECT_THAT(pixel(), IsColor(0x800000)) << "also while it fades";
    square->setBlendFunc(BlendFunc::ALPHA_PREMULTIPLIED);
    EXPECT_THAT(pixel(), IsColor(0)) << "a blend counts on it";
}

TEST_F(ExportedModelsTest, SamplersChooseTheFilters) {
    // White lines of two pixels, with six black ones between them: eight go into one pixel of the screen.
    Picture lines{256, 1, {}};
    for (int x = 0; x < 256; ++x) lines.pixels.push_back(x % 8 < 2 ? 0xFFFFFF : 0);
    file("lines.png", lines.png());
    const std::pair<const char*, uint32_t> cases[] = {
        {R"({"minFilter":9987,"magFilter":9729})", 0x404040}, {"{}", 0x404040}, {R"({"minFilter":9729})", 0}};
    for (const auto& [sampler, color] : cases) {
        Sprite3D* square = add(exported(painted(), sampler, "lines.png"));
        EXPECT_THAT(pixel(), IsColor(color)) << sampler;
        square->removeFromParent();
    }
    add(exported(painted(), R"({"magFilter":9728})", "four.png"));
    EXPECT_THAT(pixel(1, 1), IsColor(0x00FF00)) << "the nearest texel, though smooth ones would mix here";
}

TEST_F(ExportedModelsTest, ExtensionsAreNamed) {
    const auto needing = [](const std::string& extension) {
        // What such files look like: a buffer view without bytes of its own.
        return file("packed.gltf", R"({"asset":{"version":"2.0"},"extensionsRequired":["KHR_texture_transform",")" +
                                       extension + R"("],"buffers":[{"byteLength":99}],"bufferViews":[{}]})");
    };
    for (const char* extension : {"KHR_draco_mesh_compression", "EXT_meshopt_compression"}) {
        EXPECT_THAT(logOf(needing(extension), false), HasSubstr(std::string("it needs the extension ") + extension));
    }
    GltfFile gltf;
    const std::string attributes = gltf.square(2);
    const std::string shiny = gltf.binary(R"("extensionsUsed":["KHR_materials_clearcoat"],"nodes":[{"mesh":0}],)"
                                          R"("meshes":[{"primitives":[{"mode":5,"attributes":{)" +
                                          attributes + "}}]}]");
    EXPECT_THAT(logOf(file("shiny.glb", shiny), true), HasSubstr("without KHR_materials_clearcoat"));
}

TEST_F(ExportedModelsTest, NamesInObjFilesMayHaveBlanks) {
    file("my parts.mtl",
         "newmtl Red\nKd 0 0 1\nnewmtl Red Paint\nKd 1 0 0\nnewmtl Sign\nmap_Kd -o 0.5 0 0 quadrants.png\n");
    const std::string wall = "v -16 -16 0\nv 16 -16 0\nv 16 16 0\nv -16 16 0\nvt 0 0\nvt 1 0\nvt 1 1\nvt 0 1\n";
    const auto wallOf = [&](const std::string& material) {
        return file(material + ".obj",
                    "mtllib my parts.mtl\n" + wall + "usemtl " + material + " \nf 1/1 2/2 3/3 4/4\n");
    };
    Sprite3D* red = add(wallOf("Red Paint"));
    EXPECT_THAT(pixel(), IsColor(0xFF0000));
    red->removeFromParent();
    add(wallOf("Sign"));
    EXPECT_THAT(pixel(-4, 4), IsColor(0x00FF00)) << "moved by half";
    EXPECT_THAT(logOf(wallOf("Green Paint"), true), HasSubstr("'Green Paint' ] not found"));
}
