#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(ShaderStates, AreMadeFromFilesAndSources) {
    GameRun game(R"(
        from C_object import *
        vertex = 'attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }'
        fragment = 'uniform vec4 u_tint; void main() { gl_FragColor = u_tint; }'

        def attempt(make):
            try:
                result = make()
                print 'result', result
            except Exception, error:
                print 'error', type(error).__name__, error

        def Start():
            create = CShaderState.CreateFromSource
            shared = dict(cacheShader=1, cacheState=1, cacheKey='tint')
            one, two = create(vertex, fragment, **shared), create(vertex, 'nonsense', **shared)
            print 'shared', one == two, one is two
            print 'own', create(vertex, fragment, cacheShader=1, cacheKey='tint') == one
            print 'set', one.SetUniformVec4('u_tint', 1, 0, 0, 1), one.SetUniformMatrix('unknown', range(16))
            print 'empty', create(vertex, '')
            holder = CShaderState()
            print 'holder', holder.SetUniformFloat('any', 2), holder.SetUniformTexture('any', None)
            print 'files', CShaderState('tint.vsh', 'tint.fsh', cacheShader=1).SetUniformInt('u_tint', 1)
            attempt(lambda: create(vertex, 'nonsense'))
            attempt(lambda: create(vertex, fragment, cacheShader=1))
            attempt(lambda: CShaderState(5))
            CShaderState('tint.vsh', 'missing.fsh')
            attempt(lambda: holder.SetUniformTexture('any', holder))
            attempt(lambda: holder.SetUniformMatrix('any', range(15)))
            CDisplayLinkDirector.GetInstance().RunWithScene(CScene())

        def Loop(time):
            return True
    )");
    game.resource("Resources/tint.vsh", "attribute vec4 a_position; void main() { gl_Position = a_position; }");
    game.resource("Resources/tint.fsh", "void main() { gl_FragColor = vec4(1.0); }");
    game.run();
    EXPECT_EQ(game.status(), 0);
    for (const char* line :
         {"shared True False\n", "own False\n", "set None None\n", "empty None\n", "holder None None\n", "files None\n",
          "ERROR:CShaderState create failed!", "result None\n", "error ValueError cacheShader needs a cacheKey\n",
          "error Exception ShaderState\n", "error TypeError texture must be CTexture2D, not CShaderState\n",
          "error TypeError numbers must have 16 items, not 15\n",
          "No program from the files tint.vsh and missing.fsh"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}
