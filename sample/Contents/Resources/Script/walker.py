"""A player on the meadow, the hero or another. The map calls ChangeDirection and MoveEnd."""
from C_publicEx import CAnimSet
from things import *

COLORS = (255, 120, 110), (120, 190, 255), (255, 210, 100), (200, 140, 255), (130, 230, 160), (255, 160, 210)


class Walker(CNode):
    def __init__(self, name):
        CNode.__init__(self)
        self.name = name
        self.color = CREAM  # until the server has given a number
        self.voice = ''  # as much of a voice message as has come
        self.figure = Put(self, CAnimSet(), 0, -8)
        self.figure.InitWithFile('hero.anim')
        self.label = Put(self, Text(name, 14), 0, 68)
        self.bubble = Put(self, Text('', 17, GOLD), 0, 90)
        self.Play('stand')

    def SetNumber(self, number):
        self.color = COLORS[(number - 1) % len(COLORS)]
        self.figure.GetAnimByName('cloak').SetColor(*self.color)
        self.label.SetColor(*self.color)

    def Say(self, text):
        self.bubble.StopAllActions()
        self.bubble.SetString(text)
        self.bubble.RunAction(CSequence([CFadeTo(0.1, 255), CDelayTime(4), CFadeOut(0.5)]))

    def Play(self, state):
        if self.figure.GetStateName() != state:
            self.figure.SetAnim(state, bIsLoop=True)

    def ChangeDirection(self, direction):
        if direction not in (4, 21):  # Straight down or up he faces as before.
            self.figure.SetScaleX(-1 if 4 < direction < 21 else 1)
        self.Play('walk')

    def MoveEnd(self, direction):
        self.Play('stand')
