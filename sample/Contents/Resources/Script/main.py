import C_object

WINDOW_CLOSE = 200
KEYBOARD = 3

director = C_object.CDisplayLinkDirector.GetInstance()
clock = C_object.CLabelTTF('', 'DejaVuSans.ttf', 24)
seconds = 0
closing = False


def OnKey(event, pressed, code):
    """The window's closing button comes as a key too: the game decides what it does."""
    global closing
    if code == WINDOW_CLOSE:
        closing = True


def Start():
    """Called once, when all scripts are there."""
    print 'The sample has started'
    director.AddEventListenerWithFixPriority(C_object.CEventListener(KEYBOARD, OnKey), 1)
    scene = C_object.CScene()
    width, height = director.GetWinSize()
    clock.SetPos(width / 2, height / 2)
    clock.EnableShadow(2, -2, 255, 40, 80, 200)
    scene.AddChild(clock)
    director.RunWithScene(scene)
    director.SetDisplayStats(True)


def Loop(time):
    """Called every frame with the seconds since the start. Anything but 0 or None ends the game."""
    global seconds
    if int(time) > seconds:
        seconds = int(time)
        print 'Running for %d s' % seconds
        clock.SetString('Running for %d s' % seconds)
    return closing
