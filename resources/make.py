#!/usr/bin/env python3
"""Draws the sheet of the colour picker, which ships with the engine. The picker's code counts on these measures."""
import colorsys
import os
import plistlib
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('../examples')
from paint import *

NAME = 'CCControlColourPickerSpriteSheet'
SIDE = 64
SQUARE = box(35, 129 - 35 - SIDE, SIDE, SIDE, 2)  # 35 from the left and from the bottom of its layers


def hue(x, y):  # red at the left, then counter-clockwise
    return [*colorsys.hsv_to_rgb((math.atan2(84.5 - y, x - 84.5) / math.tau + 0.5) % 1, 1, 1), 1]


def paler(x, y):
    return [1, 1, 1, max(0, min(1, (x - 35) / SIDE))]


panel = Picture(205, 185).fill(box(0, 0, 205, 185, 14), gradient('#2c3350', 0, '#242a43', 185))
ring = Picture(169, 169).fill(outline(circle(84.5, 85.5, 69.5), 23), '#00000070', blur=4)
ring.fill(cut(circle(84.5, 84.5, 80), circle(84.5, 84.5, 59)), hue)
marker = Picture(24, 24).fill(outline(circle(12, 12.5, 7), 5), '#00000090', blur=3)
marker.fill(outline(circle(12, 12, 7), 3), '#ffffff')
square = Picture(129, 129).fill(SQUARE, '#ffffff')  # the picker dyes it
overlay = Picture(129, 129).fill(SQUARE, paler).fill(SQUARE, gradient('#00000000', 30, '#000000', 30 + SIDE))
shadow = Picture(129, 129).fill(cut(box(33, 29, SIDE + 4, SIDE + 4, 4), SQUARE), '#00000070', blur=2)

sheet, frames = Picture(404, 320), {}
for name, part, x, y in [('menuColourPanelBackground', panel, 1, 1), ('huePickerBackground', ring, 208, 1),
                         ('colourPicker', marker, 379, 1), ('colourPickerBackground', square, 1, 190),
                         ('colourPickerOverlay', overlay, 132, 190), ('colourPickerShadow', shadow, 263, 190)]:
    sheet.paste(part, x, y)
    size = f'{{{part.width},{part.height}}}'
    frames[name + '.png'] = {'frame': f'{{{{{x},{y}}},{size}}}', 'offset': '{0,0}', 'rotated': False,
                             'sourceSize': size}
sheet.save(f'extensions/{NAME}.png')
with open(f'extensions/{NAME}.plist', 'wb') as file:
    plistlib.dump({'frames': frames, 'metadata': {'format': 2, 'textureFileName': NAME + '.png'}}, file)
