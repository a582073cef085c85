from night import *

ESCAPE, SPACE = 6, 59
NIGHT_SECONDS = 45


class Jar(CSprite):
    """Follows the mouse that drags it."""

    def __init__(self):
        CSprite.__init__(self)
        self.InitWithSpriteFrameName('jar')
        self.light = Put(self, Sprite('glow', 2, (110, 160, 40), ADD), 48, 56, -1)
        self.light.SetOpacity(0)
        self.SetTouchEnabled(1)

    def OnTouchBegan(self, touch, event):
        return True

    def OnTouchMoved(self, touch, event):
        x, y = self.GetPos()
        newX, newY = touch.GetLocation()
        oldX, oldY = touch.GetPreviousLocation()
        self.SetPos(x + newX - oldX, y + newY - oldY)

    def Mouth(self):
        x, y = self.GetPos()
        return x, y + 44

    def Fill(self, count):
        self.light.SetOpacity(min(count * 16, 255))
        spark = Put(self, Sprite('glow', 0.35, (220, 255, 120), ADD), Between(24, 72), Between(16, 84))
        Pulse(spark, 100, 255, Between(0.4, 0.9))


class Meadow(Night):
    """Ends when the moon has set."""

    def __init__(self, finish):
        Night.__init__(self, 12)
        self.finish = finish
        self.caught = 0
        self.sticks = 3
        self.jar = Jar()
        self.jar.SetPos(self.width / 2, 120)
        self.AddChild(self.jar, FRONT)
        self.score = Put(self, Text('0', 56), self.width / 2, self.height - 50, FRONT)
        help = 'Drag the jar     Space: a stick for the fire     F1: statistics     Esc: back'
        Put(self, Text(help, 15), self.width / 2, 22, FRONT)
        self.moon.RunAction(CSequence([CMoveTo(NIGHT_SECONDS, self.width * 0.92, 40), CCallFunc(self.End)]))

    def End(self):
        print '%d in the jar' % self.caught
        self.finish(self.caught)

    def OnKey(self, code):
        if code == ESCAPE:
            self.End()
        elif code == SPACE and self.sticks > 0:
            self.FeedFire()

    def FeedFire(self):
        """Light draws them near."""
        self.sticks -= 1
        self.fireLight.RunAction(CSequence([CScaleTo(0.3, 8, 8), CScaleTo(2.5, 5, 5)]))
        self.fire.RunAction(CSequence([CScaleTo(0.3, 1.8, 2.2), CScaleTo(2.5, 1, 1)]))
        x, y = self.fire.GetPos()
        for firefly in self.fireflies:
            firefly.Fly((x + Between(-110, 110), y + Between(120, 260)))

    def Update(self, seconds):
        Night.Update(self, seconds)
        x, y = self.jar.Mouth()
        for firefly in self.fireflies[:]:
            flyX, flyY = firefly.GetPos()
            if math.hypot(flyX - x, flyY - y) < 38:
                self.Catch(firefly)

    def Catch(self, firefly):
        self.caught += 1
        print 'Caught %d' % self.caught
        self.fireflies.remove(firefly)  # The scene lets go of what no variable names.
        self.AddFirefly()
        self.jar.Fill(self.caught)
        self.score.SetString(str(self.caught))
        self.score.RunAction(CSequence([CScaleTo(0.1, 1.5, 1.5), CScaleTo(0.2, 1, 1)]))
