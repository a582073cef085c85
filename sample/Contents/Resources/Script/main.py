"""Firefly Night: catch what glows before the moon goes down.

The client calls Start() and Loop(). Scenes answer to Update(seconds) and OnKey(code)."""
from C_object import CEventListener
from init import director, LoadPictures
from meadow import Meadow
from title import Title

KEYBOARD = 3
F1, WINDOW_CLOSE = 47, 200

scene = None
closing = False
showsStatistics = False


def Show(newScene):
    global scene
    scene = newScene
    director.RunWithScene(scene)


def ShowTitle(caught=None):
    Show(Title(ShowMeadow, caught))
    print 'The title is shown'


def ShowMeadow():
    Show(Meadow(ShowTitle))
    print 'The hunt begins'


def OnKey(event, pressed, code):
    """The window's closing button comes as a key too: the game decides what it does."""
    global closing, showsStatistics
    if code == WINDOW_CLOSE:
        closing = True
    elif not pressed:
        return
    elif code == F1:
        showsStatistics = not showsStatistics
        director.SetDisplayStats(showsStatistics)
    else:
        scene.OnKey(code)


def Start():
    """Called once, when all scripts are there."""
    LoadPictures()
    director.AddEventListenerWithFixPriority(CEventListener(KEYBOARD, OnKey), 1)
    ShowTitle()


def Loop(seconds):
    """Called every frame with the seconds since the start. Anything but 0 or None ends the game."""
    scene.Update(seconds)
    return closing
