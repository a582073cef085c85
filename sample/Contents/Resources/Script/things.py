"""What the screens are made of."""
import math
from random import uniform
from C_object import *
from init import audio

ADD = 1, 1  # A blend function: light on light.
CREAM, GOLD, DUSK = (255, 246, 214), (255, 226, 120), (20, 26, 56)
FONT = 'DejaVu Sans Bold'


def Put(parent, node, x, y, z=0):
    """A node leaves with the last variable that names it, so its parent gets one."""
    node.SetPos(x, y)
    parent.AddChild(node, z)
    vars(parent).setdefault('kept', []).append(node)
    return node


def Sprite(frame, scale=1, color=(255, 255, 255), blend=None):
    sprite = CSprite.CreateWithSpriteFrameName(frame)
    sprite.SetScale(scale)
    sprite.SetColor(*color)
    if blend:
        sprite.SetBlendFunc(*blend)
    return sprite


def Text(text, size, color=CREAM, outlined=True):
    label = CLabel()
    label.InitWithTextAndFont(text, FONT, size)
    label.SetAnchorPoint(0.5, 0.5)
    label.SetColor(*color)
    if outlined:
        label.EnableOutline(*DUSK + (255, size / 12.0))
    return label


def Panel(width, height, picture='panel.png'):
    panel = CScale9Sprite.CreateWithImageName(picture)
    panel.SetContentSize(width, height)
    panel.SetAnchorPoint(0.5, 0.5)
    return panel


def Pulse(node, low, high, seconds):
    """Fades to and fro for ever."""
    node.RunAction(CRepeatForever(CSequence([CFadeTo(seconds, low), CFadeTo(seconds, high)])))


class Button(CNode):
    def __init__(self, text, width, action):
        CNode.__init__(self)
        self.reach, self.action = (width / 2, 22), action
        Put(self, Panel(width, 44, 'button.png'), 0, 0)
        Put(self, Text(text, 20, DUSK, outlined=False), 0, 0)
        self.SetTouchEnabled(1)

    def OnTouchBegan(self, touch, event):
        x, y = self.ConvertTouchToNodeSpace(touch)
        return abs(x) < self.reach[0] and abs(y) < self.reach[1]

    def OnTouchEnded(self, touch, event):
        audio.PlayEffect('sound/click.wav')
        self.action()


class Field(CNode):
    """A line to type into; the delegate hears OnEditReturn(edit)."""

    def __init__(self, prompt, width, letters, delegate):
        CNode.__init__(self)
        Put(self, CLayerColor(8, 10, 28, 190, width, 36), 0, 0)
        self.edit = Put(self, CEditText(prompt, FONT, 17, width - 16, 30), 8, 3)
        self.edit.SetColor(*CREAM)
        self.edit.SetLimit(letters)
        self.edit.SetDelegate(delegate)


class Sky(CNode):
    def __init__(self, width, height):
        CNode.__init__(self)
        Put(self, CLayerGradient(12, 14, 44, 255, 66, 72, 128, 255), 0, 0)
        for _ in range(70):
            star = Sprite('star', uniform(0.2, 0.7), (255, int(uniform(215, 255)), 220))
            Put(self, star, uniform(0, width), uniform(height * 0.35, height))
            Pulse(star, int(uniform(20, 120)), 255, uniform(0.7, 3))
        moon = Put(self, Sprite('moon'), width * 0.12, height * 0.85)
        Put(moon, Sprite('glow', 4, (70, 70, 110), ADD), 64, 64, -1)


class Campfire(CNode):
    def __init__(self):
        CNode.__init__(self)
        Put(self, Sprite('log', 0.7), 0, -4).SetRotation(12)
        Put(self, Sprite('log', 0.7), 0, -4).SetRotation(-14)
        Pulse(Put(self, Sprite('glow', 4.5, (130, 60, 18), ADD), 0, 20), 170, 255, 0.17)
        Put(self, CParticleSystemQuad('fire.plist', useExistFrame=1), 0, 4).SetScale(0.7)


class Firefly(CNode):
    """Flies about the place where it is put."""

    def __init__(self, reach):
        CNode.__init__(self)
        self.reach = reach
        self.body = Put(self, CAdvanceSprite(), 0, 0)
        self.body.InitWithAnimConfig('firefly.xml')
        self.body.PlayAnimation('fly', -1, None)
        self.body.SetScale(uniform(0.6, 0.8))
        Pulse(Put(self.body, Sprite('glow', 1.2, (150, 220, 50), ADD), 17, 24, -1), 90, 255, uniform(0.6, 1.2))
        self.Fly()

    def Fly(self):
        x, y = uniform(-self.reach, self.reach), uniform(-self.reach, self.reach) * 0.6
        fromX, fromY = self.body.GetPos()
        angle = -math.degrees(math.atan2(y - fromY, x - fromX))
        seconds = 0.6 + math.hypot(x - fromX, y - fromY) / 120
        flight = CSpawn([CRotateTo(0.3, angle), CEaseSineInOut(CMoveTo(seconds, x, y))])
        self.body.RunAction(CSequence([flight, CCallFunc(self.Fly)]))
