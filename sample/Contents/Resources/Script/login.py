"""The first screen: a name, and three pages on how to play."""
from init import director
from things import *

BACK, MIDDLE, FRONT, TOP = range(4)
PAGES = ('Click, and you walk there.\nWalk up to a firefly to catch it.',
         'Press Enter to write to the others.\nHold V to talk to them.',
         'Run the game a second time,\nand you will meet yourself.')


class Login(CScene):
    def __init__(self, play):
        CScene.__init__(self)
        self.play = play
        self.Arrange(*director.GetWinSize())
        print 'The log-in panel is shown'

    def Arrange(self, width, height):
        """Builds all that is to be seen, for a window of any shape."""
        self.kept = []  # With them goes what was there before.
        self.width, self.height = width, height
        Put(self, Sky(self.width, self.height), 0, 0, BACK)
        self.PutHills()
        Put(self, Campfire(), self.width * 0.16, 66, MIDDLE).SetScale(1.3)
        for index in range(8):
            Put(self, Firefly(150), self.width * (index + 0.5) / 8, uniform(200, 520), MIDDLE)
        title = Put(self, Text('Firefly Night', 84, GOLD), self.width / 2, self.height * 0.7, FRONT)
        title.EnableShadow(255, 170, 40, 110, 0, -6)
        title.RunAction(CRepeatForever(CSequence([CEaseSineInOut(CMoveBy(2, 0, 14)), CEaseSineInOut(CMoveBy(2, 0, -14))])))
        self.PutPanel(self.width / 2, 250)
        Put(self, CLayerColor(0, 0, 0, 255), 0, 0, TOP).RunAction(CFadeOut(0.6))

    def PutHills(self):
        """Drawn by hand: two ridges with pines on them."""
        for color, base, swing, length, pines in (((34, 42, 84), 170, 34, 150.0, 26), ((15, 20, 44), 84, 22, 210.0, 7)):
            def Ridge(x):
                return base + swing * math.sin(x / length + base) + swing * 0.4 * math.sin(x / length * 2.7)
            for _ in range(pines):
                x, size = uniform(0, self.width), uniform(0.6, 1) * 70 / base
                Put(self, Sprite('pine', size, (120, 120, 190)), x, Ridge(x) + 60 * size, MIDDLE)
            hill, step = Put(self, CDrawNode(), 0, 0, MIDDLE), 16
            for x in range(0, int(self.width), step):
                hill.DrawPolygon([(x, 0), (x + step, 0), (x + step, Ridge(x + step)), (x, Ridge(x))],
                                 *color + (255, 0) + color + (255,))

    def PutPanel(self, x, y):
        Put(self, Panel(420, 220), x, y, FRONT)
        Put(self, Text('Your name', 15, outlined=False), x - 185, y + 93, FRONT).SetAnchorPoint(0, 0.5)
        self.field = Put(self, Field('Somebody', 230, 16, self), x - 185, y + 44, FRONT)
        self.field.edit.SetFocus(1)
        Put(self, Button('Go out', 130, self.OnEditReturn), x + 125, y + 62, FRONT)

        self.pages = [CLayerColor(0, 0, 0, 0, 380, 120) for _ in PAGES]
        for page, text in zip(self.pages, PAGES):
            Put(page, Text(text, 17, outlined=False), 190, 70)
        help = CScrollLayer()
        help.InitWithLayers(self.pages, 0)
        help.SetScrollSize(380, 120)
        help.SetTouchArea(0, 0, 380, 120)
        Put(self, help, x - 190, y - 98, FRONT)

    def OnEditReturn(self, edit=None):
        self.play(self.field.edit.GetString().strip() or 'Somebody')

    def OnKey(self, code, pressed):
        pass

    def Update(self, seconds):
        pass
