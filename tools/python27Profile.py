"""The kind of work that a game's scripts do in each frame. tools/build-python27 has the compiler optimise Python 2.7 for
what runs here most. It runs before any module written in C is there."""
import marshal
import re


class Node(list):
    """Stands for a type of the engine: scripts derive from it, and call its native methods."""

    def __init__(self, name, x, y):
        list.__init__(self)
        self.name, self.x, self.y = name, x, y
        self.speed = 1.5
        self.target = None

    def SetPos(self, x, y):
        self.x = x
        self.y = y
        self.insert(0, x)
        self.insert(1, y)
        self.pop()
        self.pop()

    def Distance(self, other):
        dx, dy = self.x - other.x, self.y - other.y
        return (dx * dx + dy * dy) ** 0.5


class Scene:
    """Of the old kind, as many scripts write classes."""

    def __init__(self, count):
        self.nodes = [Node('node%d' % i, 20 + i * 389 % 920, 20 + i * 241 % 600) for i in xrange(count)]
        self.byName = dict((node.name, node) for node in self.nodes)
        self.log = []

    def Move(self, dx, dy):
        for node in self.nodes:
            node.SetPos(node.x + dx * node.speed, node.y + dy)
            if node.x < 0 or node.x > 960:
                node.speed = -node.speed

    def Think(self, frame):
        for i, node in enumerate(self.nodes):
            if node.target is None:
                node.target = self.byName.get('node%d' % ((i * 7 + frame) % len(self.nodes)))
            elif node.Distance(node.target) < 50:
                self.log.append('%s meets %s at (%.1f, %.1f)' % (node.name, node.target.name, node.x, node.y))
                node.target = None
        self.nodes.sort(key=lambda node: node.y)


def Talk(frame):
    """A message to the server and its answer."""
    text = u'\u4f60\u597d %d' % frame
    packet = marshal.dumps({'kind': 7, 'text': text.encode('utf-8'), 'items': range(10), 'value': frame / 3.0})
    answer = marshal.loads(packet.ljust(200, '\0'))
    words = re.split(r'\s+', answer['text'].decode('utf-8'))
    return len(words) + sum(item for item in answer['items'] if isinstance(item, int))


def Run():
    scene = Scene(500)
    for frame in xrange(600):
        scene.Move(frame % 20 - 9.5, 0.25)
        if frame % 5 == 0:
            scene.Think(frame)
        for unused in xrange(5):
            Talk(frame)
        try:
            scene.byName['nobody']
        except KeyError:
            del scene.log[:-100]


Run()
