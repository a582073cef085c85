"""Painting by formula. A picture is a function that gives the colour at a point; shapes are measured by their distance,
negative inside, which makes their edges soft."""
import math
import os
import struct
import zlib

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../sample/Contents/Resources/Resources')


def ellipse(x, y, cx, cy, rx, ry, degrees=0):
    turn = math.radians(degrees)
    dx, dy = x - cx, y - cy
    along = (dx * math.cos(turn) + dy * math.sin(turn)) / rx
    across = (dy * math.cos(turn) - dx * math.sin(turn)) / ry
    radius = math.hypot(along, across)
    return radius * (radius - 1) / max(math.hypot(along / rx, across / ry), 1e-6)


def box(x, y, cx, cy, half_width, half_height, radius):
    dx = abs(x - cx) - half_width + radius
    dy = abs(y - cy) - half_height + radius
    return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius


def inside(distance, softness=1.0):
    return min(max(0.5 - distance / softness, 0), 1)


def rim(distance, width):
    return inside(abs(distance) - width / 2)


def halo(x, y, cx, cy, radius):
    return math.exp(-((x - cx) ** 2 + (y - cy) ** 2) / (radius * radius))


class Colour:
    """What has been painted over a point so far."""

    def __init__(self):
        self.red = self.green = self.blue = self.alpha = 0.0  # multiplied by alpha

    def over(self, colour, alpha):
        red, green, blue = colour
        rest = 1 - alpha
        self.red = self.red * rest + red * alpha
        self.green = self.green * rest + green * alpha
        self.blue = self.blue * rest + blue * alpha
        self.alpha = self.alpha * rest + alpha
        return self

    def bytes(self):
        if self.alpha < 1 / 510:
            return b'\0\0\0\0'
        parts = [part / self.alpha for part in (self.red, self.green, self.blue)] + [self.alpha * 255]
        return bytes(min(max(round(part), 0), 255) for part in parts)


def place(name):
    path = os.path.join(FOLDER, name)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    return path


def write(name, content):
    with open(place(name), 'wb') as file:
        file.write(content.encode() if isinstance(content, str) else content)


def save(name, width, height, paint):
    """As a PNG file; y counts downwards."""
    def chunk(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

    rows = b''.join(b'\0' + b''.join(paint(x + .5, y + .5).bytes() for x in range(width)) for y in range(height))
    write(name, b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)) +
          chunk(b'IDAT', zlib.compress(rows, 9)) + chunk(b'IEND', b''))
