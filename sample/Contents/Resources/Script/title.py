from night import *

ENTER, SPACE = 164, 59


class Title(Night):
    def __init__(self, play, caught):
        Night.__init__(self, 7)
        self.play = play
        name = Put(self, Text('Firefly Night', 84, (255, 226, 120)), self.width / 2, self.height * 0.64, FRONT)
        name.EnableShadow(255, 170, 40, 110, 0, -6)
        name.RunAction(CRepeatForever(CSequence([CEaseSineInOut(CMoveBy(2, 0, 14)),
                                                 CEaseSineInOut(CMoveBy(2, 0, -14))])))
        if caught is not None:
            Put(self, Text('You caught %d' % caught, 40), self.width / 2, self.height * 0.46, FRONT)
        hint = Put(self, Text('Click or press Enter to catch them', 24), self.width / 2, self.height * 0.36, FRONT)
        Pulse(hint, 90, 255, 0.9)
        self.SetTouchEnabled(1)

    def OnTouchBegan(self, touch, event):
        return True

    def OnTouchEnded(self, touch, event):
        self.play()

    def OnKey(self, code):
        if code in (ENTER, SPACE):
            self.play()
