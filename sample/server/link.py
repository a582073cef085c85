"""The server's side of the game link: framing, cipher and compression, as docs/protocol.md has them.

A Link turns bytes into packets and commands into bytes; the socket is its owner's:

    link = Link()
    connection.sendall(link.frame(SEED, struct.pack('<i', seed)))   # the client's script calls SetSeed
    link.secure(seed)
    for command, payload in link.packets(connection.recv(4096)):
        connection.sendall(link.frame(command, payload))
"""
import struct

MODULI = 65521, 65519, 65497, 65479
TAPS = 0x80200003
WORD = 0xFFFFFFFF
END_CODE = 2047


def mix(value, high, low):
    value = value & WORD | 0x80000000
    return value % MODULI[high] * 65536 + value % MODULI[low]


def keystream(p, s):
    """The endless key bytes of one direction."""
    register, skip = p ^ 0x5A3C96E1, s
    while True:
        if p and s:
            register = (mix(mix(register, 0, 1) + p, 2, 3) + s) & WORD
        for _ in xrange(1024):
            for _ in xrange(32):
                register = (register << 1 | bin(register & TAPS).count('1') & 1) & WORD
            for byte in bytearray(struct.pack('<I', register)):
                if skip:
                    skip -= 1
                else:
                    yield byte
        register = register or 0x2545F491


def cipher(data, keys):
    return str(bytearray(byte ^ next(keys) for byte in bytearray(data))) if keys else data


class Compressor(object):
    """LZW with one dictionary for all frames, kept in step with the client's."""

    def __init__(self):
        self.clear()

    def clear(self):
        self.codes = dict((chr(byte), byte) for byte in range(256))
        self.nextCode, self.codesWhileFull = 256, 0

    def split(self, data):
        start, previous = 0, None
        while start < len(data):
            end = start + 1
            while end < len(data) and data[start:end + 1] in self.codes:
                end += 1
            text, start = data[start:end], end
            yield self.codes[text]
            previous = text if previous is None else self.learn(previous, text)

    def learn(self, previous, text):
        """Gives the next entry's prefix: empty after a clearing, when the client's is of no use."""
        if self.nextCode < END_CODE:
            if previous:
                self.codes[previous + text[0]] = self.nextCode
            self.nextCode += 1
        elif self.codesWhileFull > 5000:
            self.clear()
            return ''
        else:
            self.codesWhileFull += 1
        return text

    def compress(self, data):
        bits = ''.join(format(code, '011b') for code in self.split(data))
        return ''.join(chr(int(bits[at:at + 8].ljust(8, '0'), 2)) for at in xrange(0, len(bits), 8))


class Link(object):
    def __init__(self, lengthBytes=2):
        self.lengthBytes = lengthBytes
        self.toClient = self.fromClient = self.compressor = None
        self.unread = ''
        self.header = None

    def secure(self, seed):
        """From the next byte on, in both directions."""
        a = b = seed
        for _ in range(5):
            a, b = mix(mix(a, 0, 1), 3, 2), mix(mix(b, 2, 3), 1, 0)
        self.toClient = keystream(a, (a // 2 + b // 2) % 1021)
        self.fromClient = keystream(b, (a // 2 + b // 2) % 1031)
        self.compressor = self.compressor or Compressor()

    def frame(self, command, data=''):
        """The bytes to send. Frames must be sent in the order in which they were made."""
        body = chr(command) + data
        if self.compressor:
            body = self.compressor.compress(body)
        if len(body) >> 8 * self.lengthBytes:
            raise ValueError('a body of %d bytes needs more length bytes' % len(body))
        length = chr(len(body)) if len(body) < 255 else '\xff' + struct.pack('<I', len(body))[:self.lengthBytes]
        return cipher(length + body, self.toClient)

    def packets(self, received):
        """Yields (command, payload) for each packet that is now whole. The loop's body may call secure()."""
        self.unread += received
        while len(self.unread) >= (self.header[1] if self.header else 2):
            if self.header:
                (command, length), self.header = self.header, None
                yield command, self.take(length)[:-1]  # Without the closing zero.
            else:
                self.header = struct.unpack('BB', self.take(2))

    def take(self, count):
        taken, self.unread = self.unread[:count], self.unread[count:]
        return cipher(taken, self.fromClient)
