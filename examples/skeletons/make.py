#!/usr/bin/env python3
"""Draws the flamingo's parts into art/flamingo.png and art/flamingo.atlas, and writes its bones, skins and animations
into art/flamingo.json, as the tool would export them."""
import json
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

PINK, ROSE, DEEP, CREAM, DARK, GOLD = '#ff8fa8', '#f7688c', '#d9466f', '#fff1e6', '#2b2440', '#ffcf5c'

# ---- Pictures: a bone points to the right ----


def drawn(width, height, *layers):
    picture = Picture(width, height)
    for shape, paint in layers:
        picture.fill(shape, paint)
    return picture


pictures = {
    'body': drawn(160, 104, (union(ellipse(86, 52, 70, 46), polygon((8, 34), (60, 14), (50, 86), radius=3)),
                             gradient(PINK, 50, ROSE, 110))),
    'neck': drawn(176, 32, (line(16, 16, 160, 16, 12), PINK)),
    'wing': drawn(128, 72, (line(24, 50, 84, 46, 12), DEEP), (line(14, 34, 84, 36, 12), ROSE),
                  (union(line(26, 20, 84, 22, 12), ellipse(84, 35, 38, 27)), gradient('#ffd0d8', 8, '#ffb0c0', 60))),
    'plume': drawn(72, 28, (ellipse(36, 14, 33, 11), ROSE)),
    'head': drawn(60, 56, (ellipse(30, 28, 27, 24), PINK)),
    'beak': drawn(60, 52, (union(line(14, 15, 32, 18, 11), polygon((28, 12), (45, 22), (46, 44), (28, 26), radius=4)),
                           gradient(CREAM, 27, DARK, 29))),
    'cheek': drawn(20, 16, (ellipse(10, 8, 7, 5), ROSE)),
    'eye': drawn(24, 24, (circle(12, 12, 9), CREAM), (circle(14, 12, 5), DARK), (circle(15, 10, 1.6), CREAM)),
    'eye shut': drawn(24, 24, (overlap(outline(circle(12, 9, 7), 3), box(0, 11, 24, 13)), DARK)),
    'leg': drawn(108, 16, (line(8, 8, 100, 8, 4), CREAM)),
    'knee': drawn(20, 20, (circle(10, 10, 7), CREAM)),
    'foot': drawn(48, 20, (polygon((8, 6), (42, 15), (6, 15), radius=3), CREAM)),
    'shadow': drawn(160, 28, (ellipse(80, 14, 76, 11), '#12304a50')),
    'straw hat': drawn(84, 40, (box(22, 4, 40, 30, 10), GOLD), (box(22, 21, 40, 8), '#2fa7a0'),
                       (line(7, 32, 77, 32, 4), GOLD)),
    'crown': drawn(52, 40, (polygon((6, 8), (17, 20), (26, 5), (35, 20), (46, 8), (42, 35), (10, 35), radius=2), GOLD),
                   (circle(26, 27, 4), DEEP)),
}

page = Picture(512, 256)
atlas = 'flamingo.png\nsize: 512,256\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n'
left = top = bottom = 0
for name, picture in pictures.items():
    if left + picture.width > page.width:
        left, top = 0, bottom + 2
    page.paste(picture, left, top)
    atlas += f'{name}\n  rotate: false\n  xy: {left}, {top}\n  size: {picture.width}, {picture.height}\n'
    left, bottom = left + picture.width + 2, max(bottom, top + picture.height)
page.save('art/flamingo.png')
Path('art/flamingo.atlas').write_text(atlas)
drawn(120, 32, (outline(ellipse(60, 16, 56, 12), 3), '#ffffffc0')).save('art/ripple.png')

# ---- Bones and slots ----

bones, slots, skins = [{'name': 'root'}], [], {'default': {}}
LINK, LEG = 36, 92  # the lengths of the neck's bones and of the legs'


def bone(name, parent, x, y, **more):
    bones.append({'name': name, 'parent': parent, 'x': x, 'y': y, **more})


def region(picture, x=0, y=0, **more):
    return {'path': picture, 'x': x, 'y': y, 'width': pictures[picture].width, 'height': pictures[picture].height,
            **more}


def slot(name, owner, attachment, color='ffffffff'):
    slots.append({'name': name, 'bone': owner, 'attachment': name, 'color': color})
    if attachment:
        skins['default'][name] = {name: attachment}


def strip(picture, kind, columns, vertex):
    """A mesh of two rows; vertex(x, y) tells the numbers for a point that counts from the picture's left middle."""
    width, height = pictures[picture].width, pictures[picture].height
    uvs = [(column / columns, v) for column in range(columns + 1) for v in (0, 1)]
    return {'type': kind, 'uvs': [round(number, 4) for pair in uvs for number in pair],
            'vertices': [round(number, 3) for u, v in uvs for number in vertex(u * width, (0.5 - v) * height)],
            'triangles': [2 * column + i for column in range(columns) for i in (0, 1, 2, 2, 1, 3)]}


def on_neck(x, y):
    """Each vertex follows the two bones whose middles lie next to it."""
    along = max(0, min(3, (x - 16) / LINK - 0.5))
    link = min(2, int(along))
    first = [each['name'] for each in bones].index('neck0')
    return [2, first + link, x - 16 - link * LINK, y, link + 1 - along,
            first + link + 1, x - 16 - (link + 1) * LINK, y, along - link]


bone('body', 'root', 0, 198)
for link, rotation in enumerate((42, 48, 26, -28)):
    bone(f'neck{link}', f'neck{link - 1}' if link else 'body', LINK if link else 44, 0 if link else 6,
         rotation=rotation, length=LINK)
bone('head', 'neck3', LINK, 0, length=24, inheritRotation=False)
bone('wing', 'body', 26, 6)
bone('tail', 'body', -56, 14, rotation=170, length=50)

slot('shadow', 'root', region('shadow'))
for side, x, color in (('far', 10, 'c9587cff'), ('near', -6, 'ff9f8cff')):
    bone(f'{side} target', 'root', x * 2, 9)
    bone(f'{side} thigh', 'body', x, -26, length=LEG)
    bone(f'{side} shin', f'{side} thigh', LEG, 0, length=LEG)
    bone(f'{side} foot', f'{side} shin', LEG, 0, length=30, inheritRotation=False)
    slot(f'{side} thigh', f'{side} thigh', region('leg', LEG / 2), color)
    slot(f'{side} shin', f'{side} shin', region('leg', LEG / 2), color)
    slot(f'{side} knee', f'{side} shin', region('knee'), color)
    slot(f'{side} foot', f'{side} foot', region('foot', 15, -2), color)
for i in (-1, 0, 1):
    slot(f'plume{i + 1}', 'tail', region('plume', 22, i * 9, rotation=i * 22))
slot('body', 'body', region('body', -6))
slot('neck', 'body', strip('neck', 'skinnedmesh', 16, on_neck))
slot('wing', 'wing', strip('wing', 'mesh', 6, lambda x, y: (x - 104, y)))
slot('beak', 'head', region('beak', 44, -10))
slot('head', 'head', region('head', 8, 4))
slot('cheek', 'head', region('cheek', 6, -7))
slot('eye', 'head', region('eye', 15, 9))
slot('hat', 'head', None)
skins['default']['eye']['shut'] = region('eye shut', 15, 9)
skins['holiday'] = {'hat': {'hat': region('straw hat', 1, 36, rotation=12)}}
skins['royal'] = {'hat': {'hat': region('crown', 1, 40, rotation=12)}}

# ---- Animations: all but the blink move the same values, so that each fades into the others ----

EASE = [0.4, 0, 0.6, 1]


def keys(seconds, values, curve=EASE):
    """At even steps, and back to the first."""
    return [{'time': round(seconds * i / len(values), 4), **value, 'curve': curve}
            for i, value in enumerate(values + values[:1])]


def animation(seconds, body, near, far, neck, wing, flutter, events=(), feet=EASE):
    def moves(points, curve=EASE):
        return {'translate': keys(seconds, [{'x': x, 'y': y} for x, y in points], curve)}

    def turns(angles, factor=1):
        return {'rotate': keys(seconds, [{'angle': angle * factor} for angle in angles])}

    def bent(height):  # the tips of the wing, at its left
        return {'vertices': [n for column in range(5) for n in (0, round(height * (1 - column / 5) ** 2, 2)) * 2]}

    return {'bones': {'body': moves(body), 'near target': moves(near, feet), 'far target': moves(far, feet),
                      'neck0': turns(neck, -1), 'neck1': turns(neck, -0.4), 'neck2': turns(neck, 0.8),
                      'neck3': turns(neck), 'head': turns(neck, -0.4), 'wing': turns(wing), 'tail': turns(neck)},
            'ffd': {'default': {'wing': {'wing': keys(seconds, [bent(height) for height in flutter])}}},
            'events': [{'time': time, 'name': name, 'int': x} for time, name, x in events]}


stride = [(45, 0), (22.5, 0), (0, 0), (-22.5, 0), (-45, 0), (-38, 44), (2, 66), (44, 38)]
animations = {
    'idle': animation(2.4, [(0, 6), (0, 0)], [(8, 84), (8, 78)], [(-14, 0)], [-5, 5], [0, -4], [-4, 8]),
    'walk': animation(1, [(0, -6), (0, 6)] * 2, stride, stride[4:] + stride[:4], [12, -6] * 2, [2, -6] * 2,
                      [12, -8] * 2, [(0.02, 'step', 45), (0.52, 'step', 70)], 'linear'),
    'jump': animation(1.2, [(0, 0), (0, -56), (0, 60), (0, 84), (0, 0), (0, -40)],
                      [(0, 0), (0, 0), (-20, 52), (-50, 130), (0, 0), (0, 0)],
                      [(0, 0), (0, 0), (10, 52), (50, 120), (0, 0), (0, 0)], [0, 22, -14, -8, 0, 16],
                      [0, -20, -80, 10, -70, 6], [0, -20, -30, 34, -30, 20], [(0.8, 'splash', 10)]),
    'blink': {'slots': {'eye': {'attachment': [{'time': 2.8, 'name': 'shut'}, {'time': 2.95, 'name': 'eye'}]}}},
}

Path('art/flamingo.json').write_text(json.dumps({
    'skeleton': {'spine': '2.1.27'}, 'bones': bones, 'slots': slots, 'skins': skins,
    'ik': [{'name': side, 'bones': [f'{side} thigh', f'{side} shin'], 'target': f'{side} target'}
           for side in ('far', 'near')],
    'events': {'step': {}, 'splash': {}}, 'animations': animations}, separators=(',', ':')) + '\n')
