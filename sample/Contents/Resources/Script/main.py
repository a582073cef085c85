"""Firefly Night: catch what glows, with whoever else is out tonight.

The client calls Start() and Loop(). Each screen is a scene that answers to Update(seconds), OnKey(code, pressed)
and Arrange(width, height)."""
import C_extend
import C_sys
from C_object import CEventListener, CSpriteFrameCache
from connection import Connection
from init import audio, director
from jar import Jar
from login import Login
from meadow import Meadow

KEYBOARD = 3
F1, F5, WINDOW_CLOSE, WINDOW_CHANGED = 47, 51, 200, 207
FIXED_HEIGHT, FIXED_WIDTH = 3, 4

screens = []  # The last one is shown.
connection = None
closing = False
showsStatistics = False


def Play(name):
    global connection
    connection = Connection(name)
    screens[:] = [Meadow(connection, ShowJar)]
    director.ReplaceScene(screens[-1])


def ShowJar(caught):
    screens.append(Jar(caught, BackToMeadow))
    director.PushScene(screens[-1])


def BackToMeadow():
    if len(screens) == 1:  # A second click in the same frame.
        return
    director.PopScene()
    screens.pop().Entrust()  # It is still shown in this frame.


def FillWindow():
    """The player's desktop may give the window any shape. At least 960 x 640 points show, and more where there is room."""
    view = director.GetOpenGLView()
    width, height = view.GetFrameSize()
    view.SetDesignResolutionSize(960, 640, FIXED_HEIGHT if width * 640 > height * 960 else FIXED_WIDTH)


def OnKey(event, pressed, code):
    """What happens to the window comes as a key too: the game decides what its closing button does."""
    global closing, showsStatistics
    if code == WINDOW_CLOSE:
        closing = True
    elif code == WINDOW_CHANGED:
        FillWindow()
        for screen in screens:
            screen.Arrange(*director.GetWinSize())
    elif code == F1 and pressed:
        showsStatistics = not showsStatistics
        director.SetDisplayStats(showsStatistics)
    elif code == F5 and pressed:
        C_sys.RestartGame()  # Reads the scripts anew: change one and see.
    else:
        screens[-1].OnKey(code, pressed)


def Start():
    """Called once, when all scripts are there."""
    C_sys.SetCaption('Firefly Night')
    C_sys.SetIcon('icon.png')
    FillWindow()
    CSpriteFrameCache.GetInstance().AddSpriteFramesWithFile('night.plist')
    C_extend.SetEffect3DResPath('fx')
    director.AddEventListenerWithFixPriority(CEventListener(KEYBOARD, OnKey), 1)
    audio.SetBackgroundMusicVolume(0.5)
    audio.PlayBackgroundMusic('sound/night.ogg', 1)
    screens.append(Login(Play))
    director.RunWithScene(screens[-1])


def Loop(seconds):
    """Called every frame with the seconds since the start. Anything but 0 or None ends the game."""
    if connection:
        connection.Update(seconds)
    screens[-1].Update(seconds)
    return closing
