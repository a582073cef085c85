import C_object

director = C_object.CDisplayLinkDirector.GetInstance()
seconds = 0


def Start():
    """Called once, when all scripts are there."""
    print 'The sample has started'
    director.StartAnimation()


def Loop(time):
    """Called every frame with the seconds since the start. Anything but 0 or None ends the game."""
    global seconds
    if int(time) > seconds:
        seconds = int(time)
        print 'Running for %d s' % seconds
