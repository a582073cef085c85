#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/GltfFile.h"

using testing::HasSubstr;
using testing::Not;

TEST(Models, ScriptsLoadPlayAndAsk) {
    GameRun game(R"(
        from C_object import *
        from C_math import CMatrix
        import C_extend
        square = [0, 0, 0, 0, 0,  9, 0, 0, 1, 0,  0, 9, 0, 0, 1]
        done = []

        def rounded(numbers):
            return tuple(round(number, 2) + 0 for number in numbers)

        def attempt(call):
            try:
                call()
            except Exception, error:
                print 'error', error

        def loaded(success, argument):
            print 'loaded', success, argument, arm.GetBoneNameList(), arm.GetSkeletonMeshList(),
            print arm.AddSkin('coat.glb', 3)
            print 'counts', C_extend.Get3DTrianglesAndBonesNum(1), C_extend.GetSprite3DNum(0, 1),
            print C_extend.GetSprite3DNum(0, 2)
            arm.SetAnimCallback(ended, 'turn')
            arm.PlayAnim('arm.c3b', duration=1, firstStartTime=0.9)

        def ended(wrapped, argument):
            print 'ended', wrapped, argument, rounded(arm.GetAttachNode('hand').GetPos3D()), arm.GetMeshList()
            arm.Destroy()
            done.append(1)

        def Start():
            global scene, arm, camera
            scene, arm, flat = CScene(), CSprite3D(), CSprite3D()
            scene.AddChild(arm)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            print 'meshes', flat.InitWithMeshData(square, [0, 1, 2], None),
            print flat.InitWithMeshData(square[1:], [0, 1, 2], None),
            print flat.InitWithMeshData(square, [0, 1, 3], None), flat.GetAABB(), flat.GetParam('specularPower')
            print 'combined', flat.InitWithCombineFiles(['arm.c3b'] * 3, [CMatrix()] * 2),
            print flat.InitWithCombineFiles(['', 'arm.c3b']),
            print flat.GetMeshList(), C_extend.GetSprite3DTriangleList('arm.c3b')[0]
            action = CAnimate3D('arm.c3b', fromTime=0.5)
            action.SetSpeed(-2)
            missing = CAnimate3D.CreateWithFrames('none.c3b')
            print 'action', action.GetOriginalInterval(), action.Reverse().GetSpeed(), missing
            light, camera = CSpotLight((0, -2, 0), (1, 2, 3), 0.5, 0.7, 90), CViewportCamera()
            light.SetLightFlag(35)
            camera.SetCameraFlag(20)
            print 'light', rounded(light.GetDirection()), light.GetLightFlag(), light.GetRange(), camera.GetCameraFlag()
            print 'lines', CDrawNode3D().DrawLine('text')
            attempt(lambda: flat.PlaySubAnim('none.c3b'))
            attempt(lambda: CAmbientLight([1, 2, 3]))
            CSprite3D('none.c3b')

        def Loop(time):
            if not hasattr(arm, 'asked') and C_extend.GetSprite3DNum(0, 1) is not None:
                arm.asked = True
                arm.InitWithFileAsync('later.glb', ['arm.c3b'], [], loaded, 'mine')
            return bool(done)
    )");
    game.resource("Resources/arm.c3b", GltfFile::arm()).resource("Resources/later.glb", GltfFile::arm());
    game.resource("Resources/coat.glb", GltfFile::arm("turn", "coat")).run();
    EXPECT_EQ(game.status(), 0);
    for (const char* line : {"meshes 1 0 0 (0.0, 0.0, 0.0, 9.0, 9.0, 0.0) 32.0\n", "files size not match matrix size!",
                             "0 1 ['none'] (8.0, -2.0, 0.0, 0.0, 0.0)\n", "action 1.5 2.0 None\n",
                             "light (0.0, -1.0, 0.0) 3 90.0 9\n", "error Animation3D\n", "error CAmbientLight\n",
                             "CSprite3D init failed!: none.c3b", "loaded 1 mine ['upper', 'hand'] ['glove'] 1\n",
                             "counts (4, 2) 1 None\n", "ended 0 turn (7.07, 7.07, 0.0) ['coat', 'glove']\n"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}

TEST(Models, ShowTheSameAfterARestart) {
    GameRun game(R"(
        from C_object import *
        import C_sys, os
        frames = 0

        def add(node, x=0, y=100, z=0):
            node.SetPos(x, y, z)
            node.SetScale(10)
            scene.AddChild(node)
            nodes.append(node)
            return node

        def Start():
            global scene, nodes
            scene, nodes = CScene(), []
            add(CAmbientLight((50, 50, 50)))
            add(CDirectionLight((0, 0, -1), (100, 0, 0))).EnableShadow(1)
            add(CSprite3D('arm.c3b'), -50).SetCastShadow(1)
            nodes[-1].SetReceiveShadow(1, '', 1)

            CTColorManager.GetInstance().LoadPalProject('palette.xml')
            add(CSprite3D('arm.c3b'), 50).SetColorEffect('glove', 'cloth', '', '', '', body1=7)
            nodes[-1].SetColor(100, 100, 100)
            nodes[-1].SetLightMask(0)

            CGlobalEffectManager.GetInstance().EnableBloomEffect(amount=1)
            add(CSprite3D('arm.c3b'), 150).EnableBloom(1, '')
            nodes[-1].SetLightMask(0)
            add(CSprite3D('arm.c3b'), 150, 200).EnableBloom(1, '')
            add(CSprite3D('arm.c3b'), 150, 200, 1).SetIsBloomMask(1)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            global frames
            frames += 1
            if frames != 3: return
            if os.path.exists('restarted'):
                print 'shown'
                return
            open('restarted', 'w').close()
            C_sys.RestartGame()
    )");
    game.resource("Resources/arm.c3b", GltfFile::arm());
    game.resource("Resources/palette.xml", R"(<tcolor><colors><red><color name="7" value="0,256,0"/></red></colors>
                                              <sprites><sprite name="cloth"/></sprites></tcolor>)");
    game.start();
    ASSERT_TRUE(game.waitFor("shown"));
    const Picture screen = game.screen();
    EXPECT_EQ(screen.at(50, 140), 0x963232u);
    EXPECT_EQ(screen.at(150, 140), 0x64C864u) << "without a mask the palette's colour is added";
    EXPECT_EQ(screen.at(250, 140), 0xFFFFFFu);
    EXPECT_NE(screen.at(272, 140), 0u) << "the glow";
    EXPECT_EQ(screen.at(250, 40), 0x963232u) << "a mask hides the glow behind it";
    game.stop();
    EXPECT_THAT(game.log(), Not(HasSubstr("rror")));
}

TEST(Models, ScriptsShowCrowdsPropsAndASecondView) {
    GameRun game(R"(
        from C_object import *
        import C_extend
        nodes, frames = [], 0

        def add(node, x=0, y=0, z=0, camera=1):
            node.SetPos(x, y, z)
            node.SetCameraMask(camera)
            scene.AddChild(node)
            nodes.append(node)
            return node

        def Start():
            global scene, person
            scene, person = CScene(), CSprite3D()
            buffer = CFrameBuffer(200, 200)
            buffer.SetClearColor(0, 0, 255, 255)
            camera = add(CCamera.CreateOrthographic(200, 200, 1, 1000), z=500)
            camera.SetCameraFlag(1)
            camera.SetOrder(-2)
            camera.SetFrameBuffer(buffer)
            view = add(CSprite(), 100, 100, camera=0)
            view.InitWithTexture(buffer.GetTexture())
            view.SetFlippedY(1)

            crowd = add(CSprite3DBatchNode(), 30, 100)
            crowd.InitWithFile('arm.c3b')
            crowd.SetScale(5)
            person.SetColor(255, 0, 0)
            crowd.AddChildAndAnimation(person, 'arm.c3b', firstStartFrame=60)

            values = CShaderState()
            values.SetUniformVec3('u_tint', 0, 1, 0)
            C_extend.AddShaderCodesToCache('tint', fragVarCode='uniform vec3 u_tint;', fragCode='color.rgb = u_tint;',
                                           uniformShaderState=values)
            add(CSprite3D('arm.c3b'), 50, 150).SetCustomShaderCode('tint')
            nodes[-1].SetScale(5)

            add(CDrawNode3D(), 170, 150).DrawTriangle(-20, -20, 0, 20, -20, 0, 0, 20, 0, 255, 0, 255, 255)
            yellow = CTexture2D()
            yellow.InitWithData('\xff\xff\x00\xff' * 400, 20, 20, 2)
            add(CBillBoard.CreateWithTexture(yellow, mode=1), 100, 50).SetRotation3D(0, 90, 0)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            global frames
            frames += 1
            if frames == 3: print 'shown'
    )");
    game.resource("Resources/arm.c3b", GltfFile::arm()).start();
    ASSERT_TRUE(game.waitFor("shown"));
    const Picture screen = game.screen();
    EXPECT_EQ(screen.at(30, 90), 0xFF0000u) << "the crowd's copy, in its own colour and pose";
    EXPECT_EQ(screen.at(80, 140), 0x0000FFu) << "where it would rest, the buffer is clear";
    EXPECT_EQ(screen.at(100, 90), 0x00FF00u) << "the script's shader code";
    EXPECT_EQ(screen.at(170, 90), 0xFF00FFu) << "the triangle";
    EXPECT_EQ(screen.at(105, 190), 0xFFFF00u) << "the billboard turns back to the camera";
    game.stop();
    EXPECT_THAT(game.log(), Not(HasSubstr("rror")));
}
