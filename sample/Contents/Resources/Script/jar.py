"""A close look at the catch, in 3D."""
from init import director
from things import *

CLOSE_UP, FAR = 1, 2  # the cameras' bits
SOFT_SHADOWS = 1
ESCAPE = 6
MOST_SHOWN = 7


class Jar(CScene):
    def __init__(self, caught, back):
        CScene.__init__(self)
        self.caught, self.back = caught, back
        self.Arrange(*director.GetWinSize())

    def Arrange(self, width, height):
        self.kept = []
        self.PutSky(width, height)
        self.stage = Put(self, CNode(), 0, 0)
        self.PutCameraAndLights(width / height)
        self.Add(CSprite3D('models/stump.glb'), 0, 0, 0).SetReceiveShadow(1, '', 1)
        for index in range(min(self.caught, MOST_SHOWN)):
            self.PutFirefly(index)
        self.Add(CParticleSystem3D('fx/motes.ps', 'fx/motes.material'), 0, 30, 0).StartSystem()
        self.stage.SetCameraMask(CLOSE_UP, recursive=1)

        words = {0: 'The jar is empty', 1: 'You have caught a firefly'}.get(
            self.caught, 'You have caught %d fireflies' % self.caught)
        Put(self, Text(words, 34, GOLD), width / 2, 50)
        Put(self, Button('Back to the meadow', 250, self.back), width - 141, height - 38)
        print words

    def Add(self, node, x, y, z, parent=None):
        Put(parent or self.stage, node, 0, 0).SetPos(x, y, z)
        return node

    def PutSky(self, width, height):
        """Flat, with a camera of its own that draws first."""
        camera = Put(self, CCamera.CreateOrthographic(width, height, -10, 10), 0, 0)
        camera.SetCameraFlag(FAR)
        camera.SetOrder(-3)
        Put(self, Sky(width, height), 0, 0).SetCameraMask(FAR, recursive=1)

    def PutCameraAndLights(self, aspect):
        camera = self.Add(CCamera.CreatePerspective(40, aspect, 50, 3000), 0, 340, 640)
        camera.SetCameraFlag(CLOSE_UP)
        camera.SetOrder(-2)  # Before the scene's own, which draws the texts.
        camera.LookAt(0, 120, 0, 0, 1, 0)
        self.Add(CAmbientLight((100, 105, 140)), 0, 0, 0)
        self.Add(CDirectionLight((-0.3, -1, -0.15), (200, 200, 180)), 0, 0, 0).EnableShadow(1)
        effects = CGlobalEffectManager.GetInstance()
        effects.EnableBloomEffect(radius=22, amount=0.35, downScale=1)
        effects.SetShadowType(SOFT_SHADOWS)
        effects.SetShadowColor(110, 115, 160)
        effects.SetShadowTargetCameraFlag(CLOSE_UP)

    def PutFirefly(self, index):
        """The first turns on the spot; the others fly round it."""
        pivot = self.Add(CNode(), 0, 180 + 14 * index, 0)
        pivot.SetRotation3D(0, 137 * index - 30, 0)
        pivot.RunAction(CRepeatForever(CRotateBy.CreateWithAngle3D(14 - index, 0, 360, 0)))
        firefly = self.Add(CSprite3D('models/firefly.glb'), 0, 0, 190 if index else 0, pivot)
        firefly.SetScale(0.45 if index else 1.2)
        firefly.SetCastShadow(1)
        firefly.EnableBloom(1, 'tail')
        firefly.PlayAnim('models/firefly.glb', loop=1, firstStartTime=uniform(0, 1))

    def OnKey(self, code, pressed):
        if code == ESCAPE and pressed:
            self.back()

    def Update(self, seconds):
        pass
