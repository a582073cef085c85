"""The screen on which the game is played: the map, who walks on it, and what the server tells of them."""
import os
import map
from C_map import CMapSceneManager
from chat import Chat
from connection import STEP, WALK
from hum import Hum
from init import RESOURCES, director
from things import *
from walker import Walker

START = 46, 35
GROUND, AIR = 1, 100000  # below and above all that the map sorts by height
OVERLAY = 10

manager = CMapSceneManager.GetInstance()


def Place(cell):
    return manager.ServerPos2ClientPos(*cell)


class Meadow(CScene):
    def __init__(self, connection, showJar):
        CScene.__init__(self)
        self.connection, self.showJar = connection, showJar
        connection.listener = map.meadow = self
        self.walkers, self.fireflies = {}, {}  # by the server's numbers
        self.caught = 0
        self.hum = Hum()

        self.hero = Walker(connection.name)
        self.hero.SetPos(*Place(START))
        manager.EnterScene(self, 'meadow', self.hero)
        self.world = manager.GetCurrentMap()
        self.Stand(self.hero, START)
        self.scenery = []
        for line in open(os.path.join(RESOURCES, 'map/meadow.things')):
            name, x, y = line.split()
            self.Plant(name, (int(x), int(y)))
        self.mark = Put(self.world, Sprite('glow', 0, (120, 150, 200), ADD), 0, 0, GROUND)

        self.jar = Put(self, Sprite('jar', 0.5), 0, 0, OVERLAY)
        self.score = Put(self, Text('0', 26, GOLD), 0, 0, OVERLAY)
        self.button = Put(self, Button('Look into the jar', 220, self.LookIntoJar), 0, 0, OVERLAY)
        self.notice = Put(self, Text('Looking for the server...', 22), 0, 0, OVERLAY)
        self.chat = Put(self, Chat(connection, self.hero), 0, 0, OVERLAY)
        self.Arrange(*director.GetWinSize())

    def Arrange(self, width, height):
        """The map follows the window by itself; the rest keeps to its corner."""
        self.jar.SetPos(40, height - 44)
        self.score.SetPos(40, height - 50)
        self.button.SetPos(width - 126, height - 38)
        self.notice.SetPos(width / 2, height - 38)

    def Stand(self, node, cell):
        node.SetPos(*Place(cell))
        self.world.AddChild(node)
        self.world.NotifyPosChange(node)
        return node

    def Plant(self, name, cell):
        thing = Campfire() if name == 'fire' else Sprite(name, uniform(0.85, 1.15))
        thing.SetAnchorPoint(0.5, 0.07)
        if name == 'flower':
            thing.SetColor(int(uniform(150, 255)), int(uniform(150, 200)), 240)
        self.scenery.append(self.Stand(thing, cell))

    def HeroCell(self):
        return manager.ClientPos2ServerPos(*[int(part) for part in self.hero.GetPos()])

    # What the player does

    def OnClick(self, touch):
        x, y = self.world.ConvertTouchToNodeSpace(touch)
        route = self.world.WalkToGlobalTrack(self.hero, x, y, 1.0, None, 0.0, force=1)
        if route:
            self.connection.Send(WALK, route[-1])
            self.mark.SetPos(*Place(route[-1]))
            self.mark.RunAction(CSequence([CScaleTo(0.1, 0.6, 0.4), CScaleTo(0.5, 0, 0)]))

    def OnStep(self, cell):
        self.connection.Send(STEP, cell)

    def OnKey(self, code, pressed):
        self.chat.OnKey(code, pressed)

    def LookIntoJar(self):
        self.chat.voice.Talk(False)  # The key's release would go to the other screen.
        self.showJar(self.caught)

    def Update(self, seconds):
        self.hum.Follow(self.hero.GetPos(), [firefly.GetPos() for firefly in self.fireflies.values()])
        self.chat.voice.Update()

    # What the server tells

    def OnOnline(self, number):
        self.walkers[number] = self.hero
        self.hero.SetNumber(number)
        self.notice.SetString('')
        print 'Logged in as %s' % self.hero.name

    def OnOffline(self):
        self.walkers.clear()  # The map lets go of what no variable names.
        self.fireflies.clear()
        self.notice.SetString('The link is lost. Trying again...')
        print 'The link is lost'

    def OnPlayer(self, number, cell, name):
        if number not in self.walkers:
            self.walkers[number] = self.Stand(Walker(name), cell)
            self.walkers[number].SetNumber(number)
            self.chat.Add('%s is out tonight' % name)

    def OnLeft(self, number):
        if number in self.walkers:
            self.chat.Add('%s has gone home' % self.walkers.pop(number).name)

    def OnWalk(self, number, cell):
        x, y = Place(cell)
        self.world.WalkToGlobal(self.walkers[number], x, y, 1.0, None, 0.0, force=1)
        print '%s walks to %s' % (self.walkers[number].name, cell)

    def OnFirefly(self, number, cell):
        x, y = Place(cell)
        self.fireflies[number] = firefly = Firefly(22)
        firefly.SetPos(x, y + 20)
        self.world.AddChild(firefly, AIR)

    def OnCaught(self, number, fireflyNumber, count):
        sparks = CEffect3D('fx/catch.gfx')
        sparks.SetPos(*self.fireflies.pop(fireflyNumber).GetPos())
        self.world.AddChild(sparks)
        sparks.Entrust()  # It stays without a variable, until it removes itself.
        sparks.SetGlobalZ(1)
        sparks.SetAutoRemoveOnFinish(True)
        walker = self.walkers[number]
        audio.PlayEffect('sound/catch.ogg', gain=1 if walker is self.hero else 0.3)
        self.chat.Add('%s has caught a firefly' % walker.name, walker.color)
        if walker is self.hero:
            self.caught += 1
            self.score.SetString(str(self.caught))
            self.score.RunAction(CSequence([CScaleTo(0.1, 1.6, 1.6), CScaleTo(0.2, 1, 1)]))

    def OnSay(self, number, text):
        self.chat.Show(self.walkers[number], text)

    def OnVoice(self, number, piece):
        self.chat.voice.Hear(self.walkers[number], piece)
