"""The sprite sheet, and the one picture of effects and 3D particles."""
import math

from paint import Colour, box, ellipse, halo, inside, rim, save, write


def glow(x, y):
    distance = math.hypot(x - 64, y - 64) / 64
    return Colour().over((255, 255, 255), max(1 - distance, 0) ** 2)


def moon(x, y):
    colour = Colour().over((248, 243, 222), inside(math.hypot(x - 64, y - 64) - 60, 1.5))
    disc = colour.alpha
    for cx, cy, rx, ry, depth in ((44, 44, 17, 14, .5), (80, 38, 9, 8, .4), (76, 78, 20, 17, .45), (38, 84, 8, 7, .4),
                                  (100, 62, 7, 8, .3), (56, 106, 8, 5, .3), (28, 62, 5, 6, .3)):
        colour.over((203, 196, 180), disc * depth * inside(ellipse(x, y, cx, cy, rx, ry), 4))
    return colour.over((130, 130, 170), disc * .6 * max(math.hypot(x - 46, y - 46) / 78 - .3, 0) ** 2)


def star(x, y):
    dx, dy = abs(x - 16) / 16, abs(y - 16) / 16
    rays = max(1 - dx - dy * 9, 0) + max(1 - dy - dx * 9, 0)
    return Colour().over((255, 255, 255), min(rays + halo(x, y, 16, 16, 4), 1))


def firefly(spread):
    """It flies to the right; its tail shines."""
    def paint(x, y):
        colour = Colour().over((214, 255, 90), .7 * halo(x, y, 17, 24, 8))
        for side in (-1, 1):
            wing = ellipse(x, y, 23, 24 + side * (5 + spread * 6), 12, 4.5, -side * (18 + spread * 40))
            colour.over((205, 225, 255), .5 * inside(wing)).over((235, 245, 255), .5 * rim(wing, .8))
            feeler = ellipse(x, y, 40, 24 + side * 3, 5, .7, side * 30)
            colour.over((70, 45, 40), inside(feeler))
        colour.over((222, 255, 110), inside(ellipse(x, y, 17, 24, 9, 5)))
        colour.over((255, 255, 225), inside(ellipse(x, y, 15, 24, 6, 3), 3))
        colour.over((84, 52, 44), inside(ellipse(x, y, 28, 24, 6.5, 4.5)))
        return colour.over((190, 74, 50), inside(ellipse(x, y, 35, 24, 4, 3.6)))
    return paint


def jar(x, y):
    glass = box(x, y, 48, 72, 38, 50, 18)
    colour = Colour().over((150, 195, 230), .16 * inside(glass)).over((215, 238, 255), .75 * rim(glass + 1.5, 2.5))
    colour.over((190, 220, 245), .2 * inside(ellipse(x, y, 48, 112, 28, 6), 3))
    colour.over((255, 255, 255), .55 * inside(box(x, y, 20, 70, 3, 24, 3), 2))
    colour.over((255, 255, 255), .3 * inside(box(x, y, 28, 60, 1.5, 14, 1.5), 2))
    mouth = ellipse(x, y, 48, 20, 34, 8)
    colour.over((40, 60, 90), .35 * inside(mouth))
    return colour.over((232, 246, 255), .95 * rim(mouth, 3))


def log(x, y):
    wood = box(x, y, 56, 12, 54, 10, 8)
    bark = .5 + .5 * math.sin(y * 1.9 + 1.6 * math.sin(x * .11))
    colour = Colour().over((96 - 30 * bark, 62 - 20 * bark, 42 - 12 * bark), inside(wood))
    end = ellipse(x, y, 103, 12, 6, 9)
    colour.over((196, 150, 100), inside(end))
    return colour.over((140, 98, 62), .8 * rim(ellipse(x, y, 103, 12, 3.5, 5.5), 1))


def pine(x, y):
    """The moon shines on it from the right."""
    colour = Colour().over((4, 10, 20), .45 * inside(ellipse(x, y, 54, 164, 46, 10), 8))
    colour.over((62, 44, 42), inside(box(x, y, 60, 150, 7, 16, 3)))
    for top, bottom, half in ((66, 144, 56), (34, 106, 45), (3, 66, 32)):
        down = (y - top) / (bottom - top)
        hem = bottom - abs(x - 60) * .16 - 5 * abs(math.sin((x - 60) * .2))
        bough = inside(max(abs(x - 60) - half * down, y - hem), 1.3)
        lit = min(max((x - 60) / (half * max(down, .1)) * .5 + .5, 0), 1)
        colour.over((14, 44, 50), bough).over((62, 132, 112), bough * lit * lit * max(down, 0) * .9)
    return colour


def tuft(x, y):
    colour = Colour()
    for lean, length in ((-.7, 14), (-.3, 21), (.05, 25), (.4, 19), (.8, 13)):
        up = 28 - y
        blade = abs(x - 16 - lean * 5 - lean * up * up / 26) - 1.5 * (1 - up / length)
        colour.over((70 + up * 2, 124 + up * 2, 100), inside(blade) * (0 < up < length))
    return colour


def flower(x, y):
    colour = Colour().over((70, 124, 100), inside(box(x, y, 10, 19, .7, 8, .5)))
    for petal in range(5):
        angle = petal * math.tau / 5
        colour.over((255, 255, 255), inside(math.hypot(x - 10 - 4 * math.sin(angle), y - 9 + 3.4 * math.cos(angle)) - 2.7))
    return colour.over((255, 214, 90), inside(math.hypot(x - 10, y - 9) - 1.8))


def cloak(x, y):
    """Pale, since each player tints it."""
    shape = min(math.hypot(x - 24, y - 16) - 14, max(abs(x - 23) - 6 - (y - 20) * .4, 20 - y, ellipse(x, y, 23, 30, 26, 25)),
                ellipse(x, y, 13, 8, 10, 4, 25))
    shade = 170 + 85 * min(x / 38, 1)
    colour = Colour().over((shade, shade, shade), inside(shape))
    return colour.over((90, 90, 110), .5 * inside(shape) * rim(ellipse(x, y, 24, 18, 15, 13), 1.2) * (y > 25))


def face(x, y):
    colour = Colour().over((255, 216, 178), inside(ellipse(x, y, 12, 12, 9, 9)))
    colour.over((96, 58, 40), colour.alpha * inside(ellipse(x, y, 10, 3, 12, 5, -10)))
    for eye in 11, 17:
        colour.over((40, 30, 40), inside(ellipse(x, y, eye, 12, 1.2, 1.9)))
    return colour.over((250, 140, 130), .5 * halo(x, y, 8, 16, 2.5) * colour.alpha)


def boot(x, y):
    return Colour().over((84, 58, 48), inside(min(box(x, y, 7, 8, 3, 7, 2), box(x, y, 9, 13, 5, 2.5, 2))))


def panel(x, y):
    shape = box(x, y, 24, 24, 23, 23, 13)
    return Colour().over((14, 18, 46), .84 * inside(shape)).over((150, 164, 230), .55 * rim(shape + 1, 1.5))


def button(x, y):
    return Colour().over((255, 226 - y, 140 - 1.6 * y), inside(box(x, y, 24, 22, 23, 21, 14)))


# Name, size, painter; in rows that fill the sheet from the top.
ROWS = (
    (('pine', 120, 176, pine), ('glow', 128, 128, glow), ('moon', 128, 128, moon), ('jar', 96, 128, jar)),
    (('firefly1', 48, 48, firefly(0)), ('firefly2', 48, 48, firefly(1)), ('star', 32, 32, star), ('log', 112, 24, log),
     ('cloak', 48, 56, cloak), ('face', 24, 24, face), ('boot', 16, 16, boot), ('tuft', 32, 28, tuft),
     ('flower', 20, 28, flower)),
)
GAP = 2
WIDTH, HEIGHT = 512, 256

FRAME = ('<key>{}</key><dict><key>frame</key><string>{{{{{},{}}},{{{},{}}}}}</string><key>offset</key>'
         '<string>{{0,0}}</string><key>rotated</key><false/><key>sourceSize</key><string>{{{},{}}}</string></dict>\n')
PLIST = '''<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple Computer//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
<key>frames</key><dict>
{}</dict>
<key>metadata</key><dict><key>format</key><integer>2</integer><key>size</key><string>{{{},{}}}</string>
<key>textureFileName</key><string>night.png</string></dict>
</dict></plist>
'''


def make():
    frames = []
    top = GAP
    for row in ROWS:
        left = GAP
        for name, width, height, paint in row:
            frames.append((name, left, top, width, height, paint))
            left += width + GAP
        top += max(height for _, _, height, _ in row) + GAP

    def sheet(x, y):
        for _, left, top, width, height, paint in frames:
            if 0 < x - left < width and 0 < y - top < height:
                return paint(x - left, y - top)
        return Colour()

    save('night.png', WIDTH, HEIGHT, sheet)
    entries = ''.join(FRAME.format(*frame[:5], *frame[3:5]) for frame in frames)
    write('night.plist', PLIST.format(entries, WIDTH, HEIGHT))
    save('icon.png', 96, 96, lambda x, y: firefly(1)(x / 2, y / 2))
    save('panel.png', 48, 48, panel)
    save('button.png', 48, 44, button)
    save('fx/tex/spark.png', 64, 64, lambda x, y: glow(2 * x, 2 * y).over((255, 255, 255), star(x / 2, y / 2).alpha))
