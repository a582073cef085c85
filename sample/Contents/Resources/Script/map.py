"""The client tells the module of this name what happens on the map."""
meadow = None


def OnMapLoading(world, zero, progress):
    pass


def MapTouchBegan(touch, event):
    return True


def MapTouchEnded(touch, event):
    meadow.OnClick(touch)


def HeroUpdatePos(x, y):
    meadow.OnStep((x, y))
