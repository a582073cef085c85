"""Voice messages. They are small, so they travel over the game's own link, in pieces; an empty piece is the last."""
import os
import tempfile
from C_speech import CSpeechEngine
from connection import MOST_BYTES, VOICE
from things import *

RECORDING = 1
LONGEST = 20000  # milliseconds

speech = CSpeechEngine.GetInstance()


def NewFile(content=''):
    with tempfile.NamedTemporaryFile(suffix='.mqza', delete=False) as file:
        file.write(content)
    return file.name


def PlayOnce(path):
    playing = speech.StartPlay(path)
    os.remove(path)
    return playing


class Voice(CNode):
    """Shows the microphone's level."""

    def __init__(self, connection, tell):
        CNode.__init__(self)
        self.connection, self.tell = connection, tell
        self.level = Put(self, Sprite('glow', 0, (255, 110, 90), ADD), 20, 0)
        speech.SetRecordCallBack(self.OnRecorded)

    def Talk(self, begins):
        if begins == (speech.GetSpeechStatus() == RECORDING):
            return
        if not begins:
            speech.EndRecord()
            return
        path = NewFile()
        if not speech.StartRecord(path):
            os.remove(path)
            self.tell('There is no microphone')

    def Update(self):
        recording = speech.GetSpeechStatus() == RECORDING
        self.level.SetScale(0.4 + speech.GetRecordVolume() / 80.0 if recording else 0)
        if recording and speech.GetRecordTime() > LONGEST:
            speech.EndRecord()

    def OnRecorded(self, path, saved):
        if saved:
            message = open(path, 'rb').read()
            for start in range(0, len(message), MOST_BYTES):
                self.connection.Send(VOICE, message[start:start + MOST_BYTES])
            self.connection.Send(VOICE)
            PlayOnce(path)
        elif os.path.exists(path):
            os.remove(path)

    def Hear(self, walker, piece):
        walker.voice += piece
        if not piece:
            message, walker.voice = walker.voice, ''
            if PlayOnce(NewFile(message)):
                self.tell('%s is talking' % walker.name, walker.color)
