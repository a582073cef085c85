# Imported before main: the place for what all other modules need.
import C_audio
import C_sys
from C_object import CDisplayLinkDirector

director = CDisplayLinkDirector.GetInstance()
audio = C_audio.CAudioEngine.GetInstance()
RESOURCES = C_sys.GetAppWorkPath()
