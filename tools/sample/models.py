"""A firefly that beats its wings, and the stump that it hovers over, as binary glTF."""
import json
import math
import struct

from paint import write

AROUND = 40


def light(shown):
    """glTF wants colours as amounts of light."""
    return shown / 12.92 if shown <= .04045 else ((shown + .055) / 1.055) ** 2.4


def lathe(outline, stretch=(1, 1, 1)):
    """An outline of (radius, height, colour), from the bottom up, turned about the y axis."""
    points, normals, colours = [], [], []
    for index, (radius, height, colour) in enumerate(outline):
        below, above = outline[max(index - 1, 0)], outline[min(index + 1, len(outline) - 1)]
        outwards, upwards = above[1] - below[1], below[0] - above[0]
        for step in range(AROUND + 1):
            x, z = math.sin(math.tau * step / AROUND), math.cos(math.tau * step / AROUND)
            points.append([part * factor for part, factor in zip((radius * x, height, radius * z), stretch)])
            normal = [part / factor for part, factor in zip((outwards * x, upwards, outwards * z), stretch)]
            normals.append([part / math.hypot(*normal) for part in normal])
            colours.append([light(part) for part in colour])
    row = AROUND + 1
    corners = [[ring * row + step + corner] for ring in range(len(outline) - 1) for step in range(AROUND)
               for corner in (0, 1, row, 1, row + 1, row)]
    return points, normals, colours, corners


def ball(colour, *radii):
    return lathe([(math.sin(math.pi * ring / 14), -math.cos(math.pi * ring / 14), colour) for ring in range(15)], radii)


class Model:
    def __init__(self):
        self.bytes = b''
        self.parts = {name: [] for name in ('bufferViews', 'accessors', 'meshes', 'materials', 'nodes')}
        self.animation = {'name': 'fly', 'samplers': [], 'channels': []}

    def add(self, kind, **entry):
        self.parts[kind].append(entry)
        return len(self.parts[kind]) - 1

    def numbers(self, rows, code='f'):
        data = b''.join(struct.pack('<%d%s' % (len(row), code), *row) for row in rows)
        view = self.add('bufferViews', buffer=0, byteOffset=len(self.bytes), byteLength=len(data))
        self.bytes += data
        return self.add('accessors', bufferView=view, count=len(rows), componentType={'f': 5126, 'I': 5125}[code],
                        type=('SCALAR', 'VEC2', 'VEC3', 'VEC4')[len(rows[0]) - 1],
                        min=[min(column) for column in zip(*rows)], max=[max(column) for column in zip(*rows)])

    def node(self, name, shape, place=(0, 0, 0), opacity=1):
        points, normals, colours, corners = shape
        material = self.add('materials', pbrMetallicRoughness={'baseColorFactor': (1, 1, 1, opacity)},
                            alphaMode='OPAQUE' if opacity == 1 else 'BLEND')
        attributes = {'POSITION': self.numbers(points), 'NORMAL': self.numbers(normals), 'COLOR_0': self.numbers(colours)}
        mesh = self.add('meshes', primitives=[{'attributes': attributes, 'indices': self.numbers(corners, 'I'),
                                               'material': material}])
        return self.add('nodes', name=name, mesh=mesh, translation=place)

    def animate(self, node, what, seconds, value):
        """`value` takes an angle that goes round once."""
        keys = range(49)
        self.animation['channels'].append({'sampler': len(self.animation['samplers']), 'target': {'node': node, 'path': what}})
        self.animation['samplers'].append({'input': self.numbers([[seconds * key / 48] for key in keys]),
                                           'output': self.numbers([value(math.tau * key / 48) for key in keys])})

    def save(self, name, root):
        tree = dict(self.parts, asset={'version': '2.0'}, buffers=[{'byteLength': len(self.bytes)}], scenes=[{'nodes': [root]}])
        if self.animation['channels']:
            tree['animations'] = [self.animation]
        text = json.dumps(tree, separators=(',', ':')).encode()
        text += b' ' * (-len(text) % 4)
        chunks = struct.pack('<I4s', len(text), b'JSON') + text + struct.pack('<I4s', len(self.bytes), b'BIN') + self.bytes
        write(name, struct.pack('<4sII', b'glTF', 2, 12 + len(chunks)) + chunks)


def firefly():
    """It flies towards +x."""
    model = Model()
    parts = [model.node('tail', ball((.85, 1, .35), 42, 25, 25), (-34, -6, 0)),
             model.node('chest', ball((.42, .25, .2), 30, 24, 24), (12, 0, 0)),
             model.node('head', ball((.85, .33, .22), 19, 18, 19), (47, 6, 0))]
    for side, name in (1, 'Right'), (-1, 'Left'):
        parts.append(model.node('eye' + name, ball((.05, .04, .08), 6.5, 7.5, 6.5), (58, 11, side * 10)))
        parts.append(model.node('feeler' + name, ball((.3, .2, .18), 1.4, 17, 1.4), (52, 34, side * 8)))
        wing = model.node('wing' + name, ball((.8, .88, 1), 19, 1.5, 44), (-8, 0, side * 44), opacity=.6)
        parts.append(model.add('nodes', name='shoulder' + name, translation=(10, 20, side * 8), children=[wing]))

        def beat(angle, side=side):
            half = -side * (.45 + .5 * math.sin(6 * angle)) / 2
            return math.sin(half), 0, 0, math.cos(half)
        model.animate(parts[-1], 'rotation', 1.6, beat)
    body = model.add('nodes', name='body', children=parts)
    model.animate(body, 'translation', 1.6, lambda angle: (0, 9 * math.sin(angle), 0))
    model.save('models/firefly.glb', body)


def stump():
    night, grass, bark = (.03, .05, .12), (.12, .27, .25), (.36, .25, .2)
    outline = [(620, 0, night), (330, 0, grass), (175, 0, grass), (172, 0, bark), (146, 18, bark), (138, 58, bark)]
    outline += [(136 - ring * 17, 60, (.74, .6, .42) if ring % 2 else (.62, .47, .32)) for ring in range(9)]
    model = Model()
    model.save('models/stump.glb', model.node('stump', lathe(outline)))


def make():
    firefly()
    stump()
