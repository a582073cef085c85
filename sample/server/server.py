"""The server of Firefly Night: python2.7 server.py PORT

It knows who is where, lets the fireflies rise and says who has caught one. It listens on this machine only, and ends when
nobody has played for a while. The commands are those of the game's connection.py."""
import os
import random
import select
import socket
import struct
import sys
import time
from itertools import count

from link import Link

SEED, LOG_IN, PLAYER, LEFT, WALK, STEP, FIREFLY, CAUGHT, SAY, VOICE = range(1, 11)
START = 46, 35
FIRST_FIREFLIES = (54, 37), (37, 41), (50, 44), (35, 30), (61, 40)
FIREFLY_COUNT = 24
LONELY_SECONDS = 10
MOST_UNSENT = 1 << 20


def readFreeCells():
    path = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../Contents/Resources/Resources/map/meadow.blk')
    data = open(path, 'rb').read()
    width, height = struct.unpack('<HH', data[:4])
    return set((x, y) for y in range(height) for x in range(width) if data[4 + y * width + x] == '\0')


def near(one, other, cells):
    return max(abs(one[0] - other[0]), abs(one[1] - other[1])) <= cells


class Player(object):
    def __init__(self, connection, number):
        self.connection, self.number = connection, number
        self.name, self.cell, self.caught = None, START, 0
        self.link, self.unsent = Link(), ''
        seed = random.SystemRandom().getrandbits(31)
        self.send(SEED, struct.pack('<iH', seed, number))
        self.link.secure(seed)

    def fileno(self):
        return self.connection.fileno()

    def send(self, command, data):
        self.unsent += self.link.frame(command, data)

    def describe(self):
        return struct.pack('<HBB', self.number, *self.cell) + self.name


class Meadow(object):
    def __init__(self):
        self.free = readFreeCells()
        self.players, self.fireflies = [], {}
        self.playerNumbers, self.fireflyNumbers = count(1), count(1)
        for cell in FIRST_FIREFLIES:
            self.letRise(cell)
        while len(self.fireflies) < FIREFLY_COUNT:
            self.letRise()

    def tell(self, command, data, but=None):
        for player in self.players:
            if player.name and player is not but:
                player.send(command, data)

    def letRise(self, cell=None):
        number = next(self.fireflyNumbers) % 65536
        self.fireflies[number] = cell or random.choice([cell for cell in self.free if not near(cell, START, 14)])
        self.tell(FIREFLY, struct.pack('<HBB', number, *self.fireflies[number]))

    def logIn(self, player, cell, name):
        """Who comes back after a lost link says where he stands."""
        player.name = name[:48] or 'Somebody'
        player.cell = cell if cell in self.free else START
        self.tell(PLAYER, player.describe(), but=player)
        for other in self.players:
            if other.name:
                player.send(PLAYER, other.describe())
        for number, place in self.fireflies.items():
            player.send(FIREFLY, struct.pack('<HBB', number, *place))

    def step(self, player, cell):
        if cell not in self.free:
            return
        player.cell = cell
        for number, place in self.fireflies.items():
            if near(place, cell, 1):
                del self.fireflies[number]
                player.caught += 1
                self.tell(CAUGHT, struct.pack('<HHH', player.number, number, player.caught % 65536))
                self.letRise()

    def obey(self, player, command, data):
        cell = tuple(bytearray(data[:2]))
        if not player.name:
            if command == LOG_IN:
                self.logIn(player, cell, data[2:])
        elif command == STEP:
            self.step(player, cell)
        elif command in (WALK, SAY, VOICE):
            self.tell(command, struct.pack('<H', player.number) + data, but=player)

    def exchange(self, player, readable, writable):
        """False when the player is gone, or can't keep up."""
        try:
            if writable:
                player.unsent = player.unsent[player.connection.send(player.unsent):]
            if readable:
                received = player.connection.recv(65536)
                if not received:
                    return False
                for command, data in player.link.packets(received):
                    self.obey(player, command, data)
        except socket.error:
            return False
        return len(player.unsent) < MOST_UNSENT

    def serve(self, listener):
        lastCompany = time.time()
        while self.players or time.time() < lastCompany + LONELY_SECONDS:
            waiting = [player for player in self.players if player.unsent]
            readable, writable, _ = select.select([listener] + self.players, waiting, [], 1)
            for player in self.players[:]:
                lastCompany = time.time()
                if not self.exchange(player, player in readable, player in writable):
                    self.players.remove(player)
                    player.connection.close()
                    self.tell(LEFT, struct.pack('<H', player.number))
            if listener in readable:
                connection = listener.accept()[0]
                connection.setblocking(False)
                connection.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
                self.players.append(Player(connection, next(self.playerNumbers) % 65536))


def goIntoBackground():
    """Whoever started the server is told its process, and needn't wait for it."""
    process = os.fork()
    if process:
        print process
        sys.exit()
    os.setsid()
    os.dup2(os.open(os.devnull, os.O_WRONLY), sys.stdout.fileno())


def main():
    listener = socket.socket()
    listener.setsockopt(socket.SOL_SOCKET, socket.SO_REUSEADDR, 1)
    try:
        listener.bind(('127.0.0.1', int(sys.argv[1])))
        listener.listen(8)
    except socket.error:
        return  # Another game has started one in the same moment.
    goIntoBackground()
    Meadow().serve(listener)


main()
