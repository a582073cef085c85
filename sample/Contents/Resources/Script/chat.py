"""What the players write and say to each other."""
from connection import SAY
from things import *
from voice import Voice

LINES = 6
V, ENTER = 145, 164


class Chat(CNode):
    def __init__(self, connection, hero):
        CNode.__init__(self)
        self.connection, self.hero = connection, hero
        self.lines = []
        self.field = Put(self, Field('Enter to write, hold V to talk', 380, 60, self), 16, 16)
        self.voice = Put(self, Voice(connection, self.Add), 410, 34)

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

    def OnEditReturn(self, edit):
        text = edit.GetString().strip()
        edit.SetString('')
        if text:
            self.connection.Send(SAY, text)
            self.Show(self.hero, text)

    def OnKey(self, code, pressed):
        if code == ENTER and pressed:
            self.field.edit.SetFocus(1)
        elif code == V:
            self.voice.Talk(pressed)
