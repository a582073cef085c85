"""The hum of the nearest firefly, from the sound bank sound/meadow.bnk."""
import math
from C_wwise import *

ID = SoundEngine_GetIDFromString
FIREFLY = 1
UPRIGHT = 0, 0, 1, 0, 1, 0
EARSHOT = 320.0


class Hum(object):
    def __init__(self):
        CWwiseEngine.Destroy()  # It outlives a restart of the scripts, with all that plays.
        CWwiseEngine.GetInstance().SetBasePath('sound')
        SoundEngine_LoadBank('meadow')
        SoundEngine_RegisterGameObj(FIREFLY, 'firefly')
        self.Follow((0, 0), [])
        SoundEngine_PostEvent(ID('hum'), FIREFLY)

    def Follow(self, (x, y), places):
        """The listener stays at the origin, and the sound moves around it."""
        offsets = [(otherX - x, otherY - y) for otherX, otherY in places] + [(EARSHOT, 0)]
        right, up = min(offsets, key=lambda offset: math.hypot(*offset))
        SoundEngine_SetPosition(FIREFLY, right, up, 60, *UPRIGHT)
        SoundEngine_SetRTPCValue(ID('nearness'), 1 - math.hypot(right, up) / EARSHOT, FIREFLY)
