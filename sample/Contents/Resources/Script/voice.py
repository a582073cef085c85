"""Voice messages. They are small, so they travel over the game's own link, in pieces; an empty piece is the last."""
import tempfile
from C_speech import CSpeechEngine
from connection import MOST_BYTES, VOICE
from things import *

RECORDING = 1
LONGEST = 20000  # milliseconds

speech = CSpeechEngine.GetInstance()


class Voice(CNode):
    """Shows the microphone's level."""

    def __init__(self, connection, tell):
        CNode.__init__(self)
        self.connection, self.tell = connection, tell
        self.level = Put(self, Sprite('glow', 0, (255, 110, 90), ADD), 20, 0)
        self.spoken, self.heard = [tempfile.NamedTemporaryFile(suffix='.mqza') for _ in range(2)]
        speech.SetRecordCallBack(self.OnRecorded)

    def Talk(self, begins):
        if not begins:
            speech.EndRecord()
        elif speech.GetSpeechStatus() != RECORDING and not speech.StartRecord(self.spoken.name):
            self.tell('There is no microphone')

    def Update(self):
        recording = speech.GetSpeechStatus() == RECORDING
        self.level.SetScale(0.4 + speech.GetRecordVolume() / 80.0 if recording else 0)
        if recording and speech.GetRecordTime() > LONGEST:
            speech.EndRecord()

    def OnRecorded(self, path, saved):
        if not saved:
            return
        message = open(path, 'rb').read()
        for start in range(0, len(message), MOST_BYTES):
            self.connection.Send(VOICE, message[start:start + MOST_BYTES])
        self.connection.Send(VOICE)
        speech.StartPlay(path)

    def Hear(self, walker, piece):
        walker.voice += piece
        if piece:
            return
        with open(self.heard.name, 'wb') as file:
            file.write(walker.voice)
        walker.voice = ''
        if speech.StartPlay(self.heard.name):
            self.tell('%s is talking' % walker.name, walker.color)
