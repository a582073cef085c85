"""The map: its tiles, its walls and the places of its trees. Everything is measured in the layer's pixels, y upwards."""
import math
import random
import struct

from paint import Colour, ellipse, halo, inside, rim, save, write

COLUMNS, ROWS, TILE, CELL = 5, 4, 256, 14
WIDTH, HEIGHT = COLUMNS * TILE, ROWS * TILE
CELLS = WIDTH // CELL, HEIGHT // CELL
FIRE = 42, 37  # a cell
PONDS = (800, 385, 112, 58, 12), (330, 700, 130, 74, -20), (1010, 790, 84, 52, 5)


def centre(cell):
    return [(index + .5) * CELL for index in cell]


def water(x, y):
    return min(ellipse(x, y, *pond) for pond in PONDS) + 5 * math.sin(x * .045) * math.cos(y * .06)


def path(x, y):
    return abs(y - 480 - 60 * math.sin(x * .006 - 3.4) - (x - 600) * .12) - 15 - 3 * math.sin(x * .07)


def ground(x, y):
    patches = math.sin(x * .019 + 2 * math.sin(y * .013)) * math.sin(y * .024 + 2 * math.sin(x * .011))
    colour = Colour().over((30 + 5 * patches, 66 + 9 * patches, 66 + 3 * patches), 1)
    fire = centre(FIRE)
    colour.over((84, 80, 84), .75 * inside(min(path(x, y), ellipse(x, y, *fire, 62, 42)), 9))
    shore = water(x, y)
    if shore < 20:
        colour.over((74, 86, 92), inside(shore - 8, 6)).over((44, 80, 132), inside(shore, 1.5))
        colour.over((18, 32, 82), inside(shore + 26, 50) * inside(shore)).over((150, 190, 235), .45 * rim(shore + 2, 1.2))
        moon = sum(halo(x + 5 * math.sin(y * .9), y * 1.6, pond[0] + 30, pond[1] * 1.6, 24) for pond in PONDS)
        colour.over((226, 232, 240), .7 * moon * inside(shore))
    return colour.over((8, 14, 34), .8 * inside(min(x, y, WIDTH - x, HEIGHT - y) - 30, 150))


def plant(count, gap, fits):
    """Cells that keep a distance from each other."""
    chance, cells = random.Random(count), []
    while len(cells) < count:
        cell = chance.randrange(2, CELLS[0] - 2), chance.randrange(1, CELLS[1] - 2)
        x, y = centre(cell)
        if water(x, y) > 22 and path(x, y) > 8 and fits(cell) and all(math.dist(cell, other) >= gap for other in cells):
            cells.append(cell)
    return cells


def grid(is_set):
    return struct.pack('<HH', *CELLS) + bytes(is_set(x, y) for y in range(CELLS[1]) for x in range(CELLS[0]))


def make():
    tiles = ''
    for row in range(ROWS):
        for column in range(COLUMNS):
            name, left, top = 'm%02d%02d.png' % (row, column), column * TILE, HEIGHT - row * TILE
            save('map/imgs/' + name, TILE, TILE, lambda x, y: ground(left + x, top - y))
            tiles += '%d %d 0 %s\n' % (left + TILE // 2, top - TILE // 2, name)

    pines = plant(64, 6, lambda cell: math.dist(cell, (FIRE[0] + 5, FIRE[1] - 4)) > 13)
    things = [('fire', FIRE)] + [('pine', cell) for cell in pines]
    walls = {(x + side, y) for _, (x, y) in things for side in (-1, 0, 1)}
    for name, count in ('tuft', 260), ('flower', 110):
        things += [(name, cell) for cell in plant(count, 2, lambda cell: math.dist(cell, FIRE) > 5)]

    write('map/meadow.map', 'meadow.lay meadow.blk meadow.jmp none meadow.shl\n')
    write('map/meadow.lay', '%d %d\n%s' % (WIDTH, HEIGHT, tiles))
    write('map/meadow.blk', grid(lambda *cell: cell in walls or water(*centre(cell)) < 6))
    write('map/meadow.shl', grid(lambda *cell: False))
    write('map/meadow.jmp', '0\n')
    write('map/meadow.things', ''.join('%s %d %d\n' % (name, *cell) for name, cell in things))
