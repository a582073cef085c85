"""The talk with sample/server/server.py. The link is enciphered; one that is lost is made anew."""
import os
import subprocess
import sys
import C_net
from init import RESOURCES

SEED, LOG_IN, PLAYER, LEFT, WALK, STEP, FIREFLY, CAUGHT, SAY, VOICE = range(1, 11)
PORT = int(os.environ.get('FIREFLY_PORT', 27311))
SERVER = os.path.join(RESOURCES, '../../../server/server.py')
MOST_BYTES = 240  # in a packet
GO_ON = 2  # However many commands have come, all are handled in this frame.


class Link(C_net.CNetClient):
    """One try. The cipher can't be switched off again, so each needs a client of its own."""

    def __init__(self, connection):
        C_net.CNetClient.__init__(self)
        self.connection = connection
        self.ConnectAsync('127.0.0.1', PORT, 3, self.OnConnected)

    def OnConnected(self, connected, text):
        if not connected:
            self.OnError()

    def OnError(self):
        self.connection.OnLost(self)

    OnConnectFail = OnError

    def OnServerCmd(self, command):
        """All but the seed begin with the number of a player or a firefly."""
        listener, read = self.connection.listener, self.UnpackInt
        if command == SEED:
            seed, number = read(4), read(2)
            self.SetSeed(seed)
            self.connection.OnGreeted(number)
        elif command == PLAYER:
            listener.OnPlayer(read(2), (read(1), read(1)), self.UnpackString(0))
        elif command == LEFT:
            listener.OnLeft(read(2))
        elif command == WALK:
            listener.OnWalk(read(2), (read(1), read(1)))
        elif command == FIREFLY:
            listener.OnFirefly(read(2), (read(1), read(1)))
        elif command == CAUGHT:
            listener.OnCaught(read(2), read(2), read(2))
        elif command == SAY:
            listener.OnSay(read(2), self.UnpackString(0))
        elif command == VOICE:
            listener.OnVoice(read(2), self.UnpackBinaryString(self.GetCmdLen() - 2) if not self.IsUnpackEnd() else '')
        return GO_ON


class Connection(object):
    def __init__(self, name):
        self.name = name
        self.listener = None
        self.link = None
        self.online = False
        self.seconds = self.nextTry = 0

    def Update(self, seconds):
        self.seconds = seconds
        if not self.link and seconds >= self.nextTry:
            self.link = Link(self)
        if self.link:
            self.link.ProcessServerCmd()

    def Send(self, command, data=''):
        """The data may be a cell."""
        if not self.online:
            return
        data = str(bytearray(data))[:MOST_BYTES]
        self.link.PacketPrepare(command)
        self.link.PacketAddBinaryS(data, len(data))
        self.link.PacketSend()

    def OnGreeted(self, number):
        self.online = True
        self.Send(LOG_IN, bytearray(self.listener.HeroCell()) + self.name)
        self.listener.OnOnline(number)

    def OnLost(self, link):
        if link is not self.link:
            return
        self.link, self.nextTry = None, self.seconds + 0.5
        link.Destroy()
        if self.online:
            self.online = False
            self.listener.OnOffline()
        else:
            self.StartServer()

    def StartServer(self):
        """It lives on after this game, for the other players."""
        process = subprocess.check_output([sys.executable, '-B', SERVER, str(PORT)], close_fds=True)
        if process:
            print 'Started the server as process %d' % int(process)
