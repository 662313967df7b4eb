#!/usr/bin/env python3
"""Draws art/reef.png, a sheet of all pictures, and writes art/reef.plist, which says where each lies."""
import os
import plistlib
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *


def fish(tail):  # white, so that setColor can dye it
    picture = Picture(128, 80)
    picture.fill(polygon((40, 40), (10, 18 + tail), (18, 40 + tail), (10, 62 + tail), radius=4), '#d5d9e0')
    picture.fill(polygon((52, 22), (66, 7), (90, 20), radius=3), '#d5d9e0')
    body = ellipse(78, 42, 44, 27)
    picture.fill(body, gradient('#ffffff', 36, '#d9dde4', 70))
    for x in (92, 110):
        picture.fill(overlap(body, outline(circle(x, 42, 36), 7), box(0, 0, 85, 80)), '#00000024')
    return picture.fill(circle(103, 36, 5), '#1b2a41').fill(circle(105, 34, 1.6), '#ffffff')


def weed():
    picture = Picture(64, 240)
    stem = [(32 + 10 * math.sin(y / 28), y) for y in range(10, 251, 10)]
    return picture.fill(union(*(line(*a, *b, 3 + a[1] / 24) for a, b in zip(stem, stem[1:]))),
                        gradient('#58d6a0', 0, '#17726b', 240))


bubble = Picture(40, 40).fill(circle(20, 20, 17), '#ffffff20').fill(outline(circle(20, 20, 17), 2), '#ffffffa0')
parts = [(f'fish{i + 1}', fish(tail), 2, 2 + 84 * i) for i, tail in enumerate((0, 7, -7))]
parts += [('weed', weed(), 134, 2), ('bubble', bubble.fill(circle(14, 13, 3), '#ffffffd0'), 204, 2)]

sheet, frames = Picture(256, 256), {}
for name, part, x, y in parts:
    sheet.paste(part, x, y)
    size = f'{{{part.width},{part.height}}}'
    frames[name] = {'frame': f'{{{{{x},{y}}},{size}}}', 'offset': '{0,0}', 'rotated': False, 'sourceSize': size}
sheet.save('art/reef.png')
with open('art/reef.plist', 'wb') as file:
    plistlib.dump({'frames': frames, 'metadata': {'format': 2, 'textureFileName': 'reef.png'}}, file)
