#!/usr/bin/env python3
"""Models the robot with its bones and animations (art/robot.c3t) and the island (art/island.obj), and draws the pictures."""
import json
import os
import sys
from math import cos, sin, pi

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *


def short(numbers):
    return [int(n) if n == int(n) else n for n in (round(number, 3) for number in numbers)]


def grid(first, rows, columns):
    """The triangles between rows of vertices that run from top to bottom, each counter-clockwise as seen from above."""
    corners = (first + row * columns + column for row in range(rows - 1) for column in range(columns - 1))
    return [i for a in corners for i in (a, a + columns, a + columns + 1, a, a + columns + 1, a + 1)]


# ---- The robot: it stands at the origin, about 100 high, and looks along z ----

BONES = {'body': (None, (0, 40, 0)), 'head': ('body', (0, 68, 0))}  # the parent, and where the joint is in the model
for name, side in ('left', 1), ('right', -1):
    BONES |= {f'{name} arm': ('body', (side * 20, 63, 0)), f'{name} forearm': (f'{name} arm', (side * 20, 50, 0)),
              f'{name} hand': (f'{name} forearm', (side * 20, 36, 0)),
              f'{name} leg': ('body', (side * 8, 36, 0)), f'{name} shin': (f'{name} leg', (side * 8, 20, 0))}
PAINTS = ['#f4f1ea', '#ff8a5c', '#56628a', '#ffd166']  # stripes below the face in robot.png
WHITE, ORANGE, STEEL, YELLOW = range(4)
vertices, indices = [], []


def blob(middle, size, paint, bone, lower=None, roundness=0.5, rows=7, columns=13):
    """Between a box (roundness 0) and a ball (1). Below the joint of the bone `lower` it bends with that one."""
    def power(value, exponent):
        return math.copysign(abs(round(value, 6)) ** exponent, value)

    indices.extend(grid(len(vertices) // 16, rows, columns))
    for down, around in ((pi * r / (rows - 1), 2 * pi * c / (columns - 1)) for r in range(rows) for c in range(columns)):
        ball = sin(down) * sin(around), cos(down), sin(down) * cos(around)
        x, y, z = (power(value, roundness) for value in ball)
        normal = [power(value, 2 - roundness) / half for value, half in zip(ball, size)]
        place = [m + value * half for m, value, half in zip(middle, (x, y, z), size)]
        texture = (0.5 + x / 2.1, 0.625 + y / 2.8) if paint is None else ((paint + 0.5) / 4, 0.1)
        bend = max(0, min(1, 0.5 + (BONES[lower][1][1] - place[1]) / 8)) if lower else 0
        vertices.extend(short([*place, *(n / math.hypot(*normal) for n in normal), *texture, 1 - bend, bend, 0, 0,
                               list(BONES).index(bone), list(BONES).index(lower or bone), 0, 0]))


blob((0, 51, 0), (16, 17, 12), ORANGE, 'body')
blob((0, 53, 11), (8, 7, 2.5), WHITE, 'body', rows=5, columns=9)
blob((0, 84, 0), (21, 16, 16), WHITE, 'head', rows=9, columns=17)
blob((0, 84, 13), (16, 11, 5), None, 'head')
blob((0, 103, 0), (1, 5, 1), STEEL, 'head', rows=4, columns=5)
blob((0, 110, 0), (3.5, 3.5, 3.5), YELLOW, 'head', roundness=1, rows=5, columns=9)
for name, side in ('left', 1), ('right', -1):
    blob((side * 20, 52, 0), (3.5, 15, 3.5), STEEL, f'{name} arm', f'{name} forearm', 0.8, 9, 7)
    blob((side * 20, 36, 0), (5.5, 5.5, 5.5), WHITE, f'{name} hand', roundness=1, rows=5, columns=9)
    blob((side * 8, 21, 0), (4.5, 19, 4.5), STEEL, f'{name} leg', f'{name} shin', 0.8, 9, 7)
    blob((side * 8, 4, 3), (6.5, 4.5, 10), ORANGE, f'{name} shin', rows=5, columns=9)


def moved(place):
    return [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *place, 1]


def offset(bone):
    parent, place = BONES[bone]
    return [a - b for a, b in zip(place, BONES[parent][1])] if parent else list(place)


def tree(bone):
    return {'id': bone, 'skeleton': True, 'transform': moved(offset(bone)),
            'children': [tree(child) for child, (parent, _) in BONES.items() if parent == bone]}


def animation(name, seconds, pose, steps=12):
    """pose(angle of the cycle) answers the body's rise, and for each bone an axis and the degrees about it."""
    def key(bone, step):
        rise, turns = pose(2 * pi * step / steps)
        axis, degrees = turns.get(bone, ('x', 0))
        half = math.radians(degrees) / 2
        x, y, z = offset(bone)  # every key has it: without, the bone would slide to its parent's joint
        return {'keytime': round(step / steps, 4), 'translation': short((x, y + rise * (bone == 'body'), z)),
                'rotation': short([sin(half) * (axis == other) for other in 'xyz'] + [cos(half)])}

    return {'id': name, 'length': seconds,
            'bones': [{'boneId': bone, 'keyframes': [key(bone, step) for step in range(steps + 1)]} for bone in BONES]}


def walk(a):
    return 1.5 * cos(2 * a) - 1, {
        'body': ('y', 5 * sin(a)), 'head': ('z', 4 * sin(a)),
        'left leg': ('x', -32 * sin(a)), 'left shin': ('x', 45 * max(0, cos(a))),
        'right leg': ('x', 32 * sin(a)), 'right shin': ('x', 45 * max(0, -cos(a))),
        'left arm': ('x', 35 * sin(a)), 'left forearm': ('x', -25),
        'right arm': ('x', -55 - 6 * sin(a)), 'right forearm': ('x', -45)}


def wave(a):
    return 5 * abs(sin(a)), {
        'body': ('z', 5 * sin(a)), 'head': ('z', -9 * sin(a)), 'left leg': ('z', 8), 'right leg': ('z', -8),
        'left arm': ('z', 112), 'left forearm': ('z', 25 + 30 * sin(2 * a)),
        'right arm': ('z', -85), 'right forearm': ('z', -25)}


LAYOUT = ('POSITION', 3), ('NORMAL', 3), ('TEX_COORD', 2), ('BLEND_WEIGHT', 4), ('BLEND_INDEX', 4)
skin = [{'node': bone, 'transform': moved(-value for value in place)} for bone, (_, place) in BONES.items()]
Path('art/robot.c3t').write_text(json.dumps({
    'version': '0.6',
    'meshes': [{'attributes': [{'size': size, 'type': 'GL_FLOAT', 'attribute': f'VERTEX_ATTRIB_{usage}'} for usage, size in LAYOUT],
                'vertices': vertices, 'parts': [{'id': 'all', 'indices': indices}]}],
    'materials': [{'id': 'paint', 'textures': [{'filename': 'robot.png', 'type': 'DIFFUSE'}]}],
    'nodes': [{'id': 'robot', 'parts': [{'meshpartid': 'all', 'materialid': 'paint', 'bones': skin}]}, tree('body')],
    'animations': [animation('walk', 0.9, walk), animation('wave', 1.1, wave, 16)]}, separators=(',', ':')) + '\n')

face = Picture(128, 128).fill(box(0, 0, 128, 96), '#1b2a41')
face.fill(union(ellipse(40, 40, 9, 14), ellipse(88, 40, 9, 14)), '#9ff3ff')
face.fill(overlap(outline(circle(64, 52, 22), 6), box(0, 66, 128, 20)), '#9ff3ff')
for i, color in enumerate(PAINTS):
    face.fill(box(32 * i, 96, 32, 32), color)
face.save('art/robot.png')

# ---- The island: a profile of radius, height, place in the texture and normal, turned about y ----

PROFILE = [(0, 0, 0, 0, 1), (255, 0, 0.4, 0, 1), (268, -7, 0.42, 0.8, 0.6), (266, -22, 0.44, 1, 0),
           (235, -62, 0.47, 1, -0.3), (110, -120, 0.495, 0.7, -0.7)]
lines = ['mtllib island.mtl', 'usemtl ground']
for radius, y, out, outward, upward in PROFILE:
    for x, z in ((sin(i * pi / 20), cos(i * pi / 20)) for i in range(41)):
        for word, numbers in (('v', (radius * x, y, radius * z)), ('vt', (0.5 + out * x, 0.5 - out * z)),
                              ('vn', (outward * x, upward, outward * z))):
            lines.append(' '.join(map(str, [word] + short(numbers))))
corners = [f'{i}/{i}/{i}' for i in grid(1, len(PROFILE), 41)]
lines += ['f ' + ' '.join(corners[i:i + 3]) for i in range(0, len(corners), 3)]
Path('art/island.obj').write_text('\n'.join(lines) + '\n')
Path('art/island.mtl').write_text('newmtl ground\nmap_Kd island.png\n')

ground = Picture(384, 384).fill(box(0, 0, 384, 384), '#7d5450').fill(circle(192, 192, 179), '#9c6b55', blur=3)
ground.fill(circle(192, 192, 167), '#5fb878').fill(outline(circle(192, 192, 90), 40), '#e8cf9f')
stones = (circle(192 + (82 + i % 2 * 16) * sin(i * pi / 15), 192 + (82 + i % 2 * 16) * cos(i * pi / 15), 5) for i in range(30))
ground.fill(union(*stones), '#d2b482').save('art/island.png')

# ---- Billboards ----

fir = Picture(96, 160).fill(box(42, 120, 12, 40, 3), '#5b3f44')
for top, half, color in (58, 42, '#1f6b63'), (30, 33, '#27816d'), (6, 23, '#35997a'):
    fir.fill(polygon((48, top), (48 + half, top + 28 + half), (48 - half, top + 28 + half), radius=4), color)
fir.save('art/fir.png')

lantern = Picture(96, 96).fill(circle(48, 54, 20), '#ffc95e70', blur=42).fill(outline(circle(48, 29, 9), 3), '#40324f')
lantern.fill(ellipse(48, 54, 17, 19), gradient('#fffbe0', 44, '#ffb347', 74))
lantern.fill(union(box(39, 32, 18, 6, 2), box(40, 70, 16, 5, 2)), '#40324f').save('art/lantern.png')
