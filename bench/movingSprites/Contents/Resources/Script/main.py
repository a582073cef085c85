"""What a frame costs in the real client when a script moves every sprite in it: ./run bench/movingSprites

The sprites are 32 x 32 with soft edges, in a window of 960 x 640 without a frame cap.

Where a frame of 20,000 goes with software GL, as shares of all processor time: 92 % is filling pixels on the
rasteriser's own threads, 5 % the work of driver and system on the main thread, 2 % the engine, 1 % the interpreter.
The rasteriser starts on each full batch while the main thread fills the next.
On a calm machine with 8 cores: 3.3, 11 and 37.4 ms a frame. A plain OpenGL program that only draws 20,000 such quads,
without script and window (bench_sprites, plainFrame), takes 35.5 ms there."""
import math
import time
from C_object import *

COUNTS = (1000, 5000, 20000)
WARM_UP, MEASURED = 5, 40  # Frames.
SIDE = 32
RGBA8888 = 2

director = CDisplayLinkDirector.GetInstance()


def SoftDisc():
    """White that fades towards its edge."""
    pixels = []
    for y in range(SIDE):
        for x in range(SIDE):
            distance = math.hypot(x + 0.5 - SIDE / 2, y + 0.5 - SIDE / 2) / (SIDE / 2)
            pixels.append('\xff\xff\xff' + chr(int(255 * max(1 - distance, 0))))
    texture = CTexture2D()
    texture.InitWithData(''.join(pixels), SIDE, SIDE, RGBA8888)
    return texture


class Swarm:
    """A scene of sprites that circle around their places."""

    def __init__(self, count, texture):
        self.scene = CScene()
        self.movers = []
        for i in xrange(count):
            sprite = CSprite.CreateWithTexture(texture)
            self.scene.AddChild(sprite)
            self.movers.append((sprite, 20 + i * 389 % 920, 20 + i * 241 % 600))
        self.frames = 0
        self.start = 0
        director.RunWithScene(self.scene)

    def Update(self, seconds):
        """The milliseconds of a frame once they are known."""
        dx, dy = 20 * math.cos(seconds * 3), 20 * math.sin(seconds * 3)
        for sprite, x, y in self.movers:
            sprite.SetPos(x + dx, y + dy)
        self.frames += 1
        if self.frames == WARM_UP:
            self.start = time.time()
        if self.frames == WARM_UP + MEASURED:
            return (time.time() - self.start) * 1000 / MEASURED


def Start():
    global texture, swarm, counts
    director.SetAnimationInterval(0)
    texture = SoftDisc()
    counts = iter(COUNTS)
    swarm = Swarm(next(counts), texture)


def Loop(seconds):
    global swarm
    milliseconds = swarm.Update(seconds)
    if milliseconds is None:
        return 0
    print '%6d moved sprites: %.1f ms a frame' % (len(swarm.movers), milliseconds)
    count = next(counts, 0)
    if count:
        swarm = Swarm(count, texture)
    return not count
