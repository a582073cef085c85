# Imported before main: the place for what all other modules need.
from C_object import CDisplayLinkDirector, CSpriteFrameCache

director = CDisplayLinkDirector.GetInstance()


def LoadPictures():
    CSpriteFrameCache.GetInstance().AddSpriteFramesWithFile('night.plist')
