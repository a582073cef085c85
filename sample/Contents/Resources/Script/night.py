"""The night in which all scenes play: sky, moon and hills, a fire and the fireflies."""
import math
from _random import Random
from C_object import *
from init import director

ADD = 1, 1  # A blend function: light on light.
BACK, MIDDLE, FRONT, TOP = range(4)

chance = Random()


def Between(low, high):
    return low + (high - low) * chance.random()


def Sprite(frame, scale=1, color=(255, 255, 255), blend=None):
    sprite = CSprite.CreateWithSpriteFrameName(frame)
    sprite.SetScale(scale)
    sprite.SetColor(*color)
    if blend:
        sprite.SetBlendFunc(*blend)
    return sprite


def Text(text, size, color=(255, 246, 214)):
    label = CLabel()
    label.InitWithTextAndFont(text, 'DejaVu Sans Bold', size)
    label.SetAnchorPoint(0.5, 0.5)
    label.SetColor(*color)
    label.EnableOutline(20, 26, 56, 255, size / 12.0)
    return label


def Put(parent, node, x, y, z=0):
    """A node leaves with the last variable that names it, unless it is entrusted to its parent."""
    node.SetPos(x, y)
    parent.AddChild(node, z)
    node.Entrust()
    return node


def Pulse(node, low, high, seconds):
    """Fades to and fro for ever."""
    node.RunAction(CRepeatForever(CSequence([CFadeTo(seconds, low), CFadeTo(seconds, high)])))


class Firefly(CSprite):
    """Flies from place to place by itself."""

    def __init__(self, area):
        CSprite.__init__(self)
        self.InitWithSpriteFrameName('firefly1')
        self.SetScale(Between(0.7, 1))
        self.SetCascadeOpacityEnabled(1)
        self.area = area
        self.wingBeat = chance.random()
        Put(self, Sprite('glow', 0.9, (150, 220, 50), ADD), 17, 24, -1)
        Pulse(self, 90, 255, Between(0.6, 1.2))

    def Fly(self, goal=None):
        left, bottom, right, top = self.area
        x, y = goal or (Between(left, right), Between(bottom, top))
        fromX, fromY = self.GetPos()
        angle = -math.degrees(math.atan2(y - fromY, x - fromX))
        seconds = max(math.hypot(x - fromX, y - fromY) / Between(90, 170), 0.4)
        flight = CSpawn([CRotateTo(0.3, angle), CEaseSineInOut(CMoveTo(seconds, x, y))])
        self.StopAllActions(tag=1)
        # A method in an action doesn't keep its object alive.
        self.RunAction(CSequence([flight, CCallFunc(self.Fly)])).SetTag(1)


class Night(CScene):
    def __init__(self, fireflies):
        CScene.__init__(self)
        self.width, self.height = director.GetWinSize()
        Put(self, CLayerGradient(12, 14, 44, 255, 66, 72, 128, 255), 0, 0, BACK)
        self.PutStars(70)
        self.moon = Put(self, Sprite('moon'), self.width * 0.78, self.height * 0.78, BACK)
        Put(self.moon, Sprite('glow', 4, (70, 70, 110), ADD), 64, 64, -1)
        self.PutHills()
        self.PutFire(self.width * 0.24, 70)

        self.wings = [CSpriteFrameCache.GetInstance().GetSpriteFrameByName(name) for name in ('firefly1', 'firefly2')]
        self.fireflies = []
        for _ in range(fireflies):
            self.AddFirefly()
        curtain = Put(self, CLayerColor(0, 0, 0, 255), 0, 0, TOP)
        curtain.RunAction(CFadeOut(0.6))

    def PutStars(self, count):
        for _ in range(count):
            star = Sprite('star', Between(0.2, 0.7), (255, int(Between(215, 255)), 220))
            Put(self, star, Between(0, self.width), Between(self.height * 0.35, self.height), BACK)
            Pulse(star, int(Between(20, 120)), 255, Between(0.7, 3))

    def PutHills(self):
        """Drawn by hand: two ridges with pines on them."""
        hills = Put(self, CDrawNode(), 0, 0, MIDDLE)
        for color, base, swing, length, pines in (((34, 42, 84, 255), 170, 34, 150.0, 26),
                                                  ((15, 20, 44, 255), 84, 22, 210.0, 9)):
            def Ridge(x):
                return base + swing * math.sin(x / length + base) + swing * 0.4 * math.sin(x / length * 2.7)
            step = 16
            for x in range(0, int(self.width), step):
                hills.DrawPolygon([(x, 0), (x + step, 0), (x + step, Ridge(x + step)), (x, Ridge(x))],
                                  *(color + (0,) + color))
            for _ in range(pines):
                x, size = Between(0, self.width), Between(0.5, 1) * base * 0.5
                for tier in range(3):
                    y, half = Ridge(x) - 4 + tier * size * 0.42, size * (0.36 - tier * 0.08)
                    hills.DrawTriangle(x - half, y, x + half, y, x, y + size * 0.7, *color)

    def PutFire(self, x, y):
        Put(self, Sprite('log'), x, y - 8, MIDDLE).SetRotation(12)
        Put(self, Sprite('log'), x, y - 8, MIDDLE).SetRotation(-14)
        self.fireLight = Put(self, Sprite('glow', 5, (120, 52, 16), ADD), x, y + 30, MIDDLE)
        Pulse(self.fireLight, 170, 255, 0.17)
        self.fire = Put(self, CParticleSystemQuad('fire.plist', useExistFrame=1), x, y + 6, MIDDLE)

    def AddFirefly(self):
        firefly = Firefly((60, 200, self.width - 60, self.height - 60))
        firefly.SetPos(Between(0, self.width), self.height + 40)
        self.AddChild(firefly, FRONT)
        self.fireflies.append(firefly)
        firefly.Fly()

    def Update(self, seconds):
        for firefly in self.fireflies:
            firefly.SetSpriteFrame(self.wings[int((seconds + firefly.wingBeat) * 24) % 2])
