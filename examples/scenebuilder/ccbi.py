"""Writes ".ccbi" documents as the scene builder would, for the example and the bench.

    save('title.ccbi', node('CCSprite', position(10, 20), frame('displayFrame', 'ball.png'), outlet='ball'))

A value's Python type says how it is written: float, int (unsigned), Signed, bytes, or str (through the table).
"""
import struct

ROOT, OWNER = 1, 2
LINEAR, SMOOTH = (1,), (4, 2.0)  # easings


class Signed(int):
    pass


# ---- Properties: type, name and the fields of the value ----

def position(x, y, unit=0): return 0, 'position', [float(x), float(y), unit]
def size(name, width, height, unit=0): return 1, name, [float(width), float(height), unit]
def anchor(x, y): return 2, 'anchorPoint', [float(x), float(y)]
def scale(factor): return 4, 'scale', [float(factor), float(factor), 0]
def rotation(degrees): return 5, 'rotation', [float(degrees)]
def frame(name, file): return 10, name, ['', file]
def opacity(level, name='opacity'): return 12, name, [bytes([level])]
def color(value, name='color'): return 13, name, [bytes.fromhex(value[1:])]
def text(words): return 18, 'string', [words]
def font(name, value): return 19, name, [value]
def tapped(callback, target=ROOT): return 21, 'block', [callback, target]
def nested(file): return 23, 'ccbFile', [file]
def string(name, value): return 24, name, [value]
def control(callback, events, target=ROOT): return 25, 'ccControl', [callback, target, events]
def font_size(name, points): return 26, name, [float(points), 0]


def counted(items):
    return [len(items), *items]


def track(*keyframes, easing=LINEAR):
    """Of pairs: a time, and a property. A keyframe has no unit."""
    kind, name, _ = keyframes[0][1]
    return [name, kind, counted([[float(time), *easing, value[2][:2]] for time, value in keyframes])]


def node(kind, *properties, outlet=None, tracks={}, children=()):
    """`tracks` has a list for the id of each timeline."""
    return [kind, '', [ROOT, outlet] if outlet else 0, counted([[id, counted(each)] for id, each in tracks.items()]),
            len(properties), 0, [[type, name, b'\0', value] for type, name, value in properties], counted(children)]


def timeline(id, name, seconds, then=-1, callbacks={}):
    return [float(seconds), name, id, Signed(then), counted([[float(at), call, ROOT] for at, call in callbacks.items()]), 0]


def save(path, root, timelines=()):
    """A script-controlled document that plays its first timeline by itself."""
    strings = {}

    def code(number):
        digits = f'{number:b}'
        bits = '0' * (len(digits) - 1) + digits
        return int(bits[::-1], 2).to_bytes((len(bits) + 7) // 8, 'little')

    def write(value):
        if isinstance(value, list):
            return b''.join(map(write, value))
        if isinstance(value, str):
            return write(strings.setdefault(value, len(strings)))
        if isinstance(value, float):
            return b'\5' + struct.pack('<f', value)
        if isinstance(value, Signed):
            return code(2 * value + 1 if value >= 0 else -2 * value)
        return value if isinstance(value, bytes) else code(value + 1)

    body = write([counted(timelines), Signed(0 if timelines else -1), root])
    table = [struct.pack('>H', len(each.encode())) + each.encode() for each in strings]
    with open(path, 'wb') as file:
        file.write(write([b'ibcc', 5, b'\1', counted(table), body]))
