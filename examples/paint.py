"""Draws the examples' art: smooth shapes in PNG files, with nothing but Python's standard library.

    picture = Picture(64, 64)                       # 0, 0 is the upper left corner
    picture.fill(circle(32, 36, 24), '#00000060', blur=6)
    picture.fill(circle(32, 32, 24), gradient('#ffd166', 8, '#f4813f', 56))
    picture.save('art/ball.png')

A shape is a function that tells how far a point lies outside it. A paint is '#rrggbb', '#rrggbbaa', or a function that
answers red, green, blue and alpha (0 to 1) for a point.
"""
import math
import struct
import zlib
from pathlib import Path


def circle(cx, cy, radius):
    return lambda x, y: math.hypot(x - cx, y - cy) - radius


def ellipse(cx, cy, rx, ry):
    def distance(x, y):
        u, v = (x - cx) / rx, (y - cy) / ry
        scale = math.hypot(u, v)
        return scale * (scale - 1) / math.hypot(u / rx, v / ry) if scale else -min(rx, ry)
    return distance


def box(left, top, width, height, radius=0):
    def distance(x, y):
        dx = abs(x - left - width / 2) - width / 2 + radius
        dy = abs(y - top - height / 2) - height / 2 + radius
        return math.hypot(max(dx, 0), max(dy, 0)) + min(max(dx, dy), 0) - radius
    return distance


def line(x0, y0, x1, y1, radius):
    """With round ends."""
    def distance(x, y):
        dx, dy = x1 - x0, y1 - y0
        along = max(0, min(1, ((x - x0) * dx + (y - y0) * dy) / (dx * dx + dy * dy or 1)))
        return math.hypot(x - x0 - along * dx, y - y0 - along * dy) - radius
    return distance


def polygon(*points, radius=0):
    """The radius grows it and rounds its corners."""
    sides = list(zip(points, points[1:] + points[:1]))
    edges = union(*(line(*a, *b, 0) for a, b in sides))

    def distance(x, y):
        crossings = sum((ay > y) != (by > y) and x < ax + (y - ay) / (by - ay) * (bx - ax)
                        for (ax, ay), (bx, by) in sides)
        return edges(x, y) * (-1 if crossings % 2 else 1) - radius
    return distance


def union(*shapes):
    return lambda x, y: min(shape(x, y) for shape in shapes)


def overlap(*shapes):
    return lambda x, y: max(shape(x, y) for shape in shapes)


def cut(shape, hole):
    return lambda x, y: max(shape(x, y), -hole(x, y))


def outline(shape, width):
    return lambda x, y: abs(shape(x, y)) - width / 2


def channels(color):
    return [level / 255 for level in bytes.fromhex((color[1:] + 'ff')[:8])]


def gradient(upper, top, lower, bottom):
    """From one colour at the height `top` to another at `bottom`."""
    pairs = list(zip(channels(upper), channels(lower)))
    return lambda x, y: [a + (b - a) * max(0, min(1, (y - top) / (bottom - top))) for a, b in pairs]


class Picture:
    def __init__(self, width, height):
        self.width, self.height = width, height
        self.rows = [[(0, 0, 0, 0)] * width for _ in range(height)]  # premultiplied

    def fill(self, shape, paint, blur=1):
        plain = channels(paint) if isinstance(paint, str) else None
        for y, row in enumerate(self.rows):
            for x, below in enumerate(row):
                cover = min(1, 0.5 - shape(x + 0.5, y + 0.5) / blur)
                if cover > 0:
                    *color, alpha = plain or paint(x + 0.5, y + 0.5)
                    alpha *= cover
                    row[x] = [new * alpha + old * (1 - alpha) for new, old in zip(color + [1], below)]
        return self

    def paste(self, other, left, top):
        """In place of what was there: for sheets."""
        for y, row in enumerate(other.rows):
            self.rows[top + y][left:left + other.width] = row
        return self

    def save(self, path):
        def straight(pixel):
            *color, alpha = pixel
            return [round(255 * level / (alpha or 1)) for level in color] + [round(255 * alpha)]

        def chunk(kind, data):
            return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

        data = b''.join(b'\0' + bytes(level for pixel in row for level in straight(pixel)) for row in self.rows)
        header = struct.pack('>IIBBBBB', self.width, self.height, 8, 6, 0, 0, 0)
        Path(path).parent.mkdir(parents=True, exist_ok=True)
        Path(path).write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', header) + chunk(b'IDAT', zlib.compress(data, 9)) +
                               chunk(b'IEND', b''))
