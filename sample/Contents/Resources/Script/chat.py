"""What the players write and say to each other."""
from connection import SAY, VOICE, MOST_BYTES
from things import *

LINES = 6


class Chat(CNode):
    def __init__(self, connection, hero):
        CNode.__init__(self)
        self.connection, self.hero = connection, hero
        self.lines = []

    def Add(self, text, color=CREAM):
        line = Text(text, 15, color)
        line.SetAnchorPoint(0, 0.5)
        line.RunAction(CSequence([CDelayTime(12), CFadeOut(2)]))
        self.AddChild(line)
        self.lines = [line] + self.lines[:LINES - 1]
        for index, line in enumerate(self.lines):
            line.SetPos(20, 72 + 21 * index)
        print text

    def Show(self, walker, text):
        walker.Say(text)
        self.Add('%s: %s' % (walker.name, text), walker.color)

    def OnKey(self, code, pressed):
        pass

    def Update(self):
        pass
