#!/usr/bin/env python3
"""Draws the pictures in art, and writes the documents there: title.ccbi, which nests balloon.ccbi and cloud.ccbi."""
import math
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from ccbi import *
from paint import *

CORAL, CREAM, GOLD, PLUM, FONT = '#f2695c', '#fff3dd', '#ffc857', '#35285a', 'Quicksand-Medium'

# ---- Pictures ----

hull = union(circle(90, 88, 84), polygon((30, 146), (150, 146), (108, 196), (72, 196)))
balloon = Picture(180, 256).fill(union(line(74, 194, 76, 226, 1), line(106, 194, 104, 226, 1)), PLUM)
for half, paint in (90, CORAL), (66, CREAM), (40, CORAL), (14, CREAM):
    balloon.fill(hull if half == 90 else overlap(hull, ellipse(90, 103, half, 100)), paint)
balloon.fill(cut(hull, circle(66, 72, 96)), '#35285a30').fill(box(68, 190, 44, 9, 4), PLUM)
balloon.fill(box(70, 222, 40, 30, 7), '#b9773f').fill(box(67, 220, 46, 8, 4), '#8c5530')

pictures = {
    'balloon': balloon,
    'flame': Picture(16, 24).fill(ellipse(8, 12, 6, 11), GOLD),
    'letter': Picture(44, 32).fill(box(1, 1, 42, 30, 4), CREAM).fill(union(line(4, 4, 22, 18, 1), line(40, 4, 22, 18, 1)), CORAL),
    'cloud': Picture(180, 76).fill(union(line(24, 54, 156, 54, 20), circle(72, 38, 34), circle(116, 44, 26)), '#ffffff70'),
    'hills': Picture(960, 170).fill(lambda x, y: 50 + 30 * math.sin(x / 110) + 14 * math.sin(x / 47) - y, '#8a5488')
                              .fill(lambda x, y: 112 + 24 * math.sin(x / 150 + 2.4) - y, PLUM),
    'plate': Picture(240, 56).fill(box(0, 0, 240, 56, 18), GOLD),
    'pressed': Picture(240, 56).fill(box(0, 0, 240, 56, 18), CREAM),
}
for name, picture in pictures.items():
    picture.save(f'art/{name}.png')

# ---- Documents ----


def sprite(name, *properties, **more):
    return node('CCSprite', frame('displayFrame', name + '.png'), *properties, **more)


def label(words, points, x, y, paint=CREAM, **more):
    return node('CCLabelTTF', position(x, y), anchor(0.5, 0.5), font('fontName', FONT), font_size('fontSize', points),
                text(words), color(paint), **more)


def item(words, y, callback):
    return node('CCMenuItemImage', position(0, y), frame('normalSpriteFrame', 'plate.png'),
                frame('selectedSpriteFrame', 'pressed.png'), tapped(callback), children=[label(words, 24, 120, 28, PLUM)])


def swing(seconds, one, other):
    return track((0, one), (seconds / 2, other), (seconds, one), easing=SMOOTH)


def part(file, x, y, factor, **more):
    return node('CCBFile', position(x, y), scale(factor), nested(file), **more)


def in_flight(*properties):  # what the second timeline holds still; the first has the base values
    return {1: [track((0, each)) for each in properties]}


flame = sprite('flame', position(90, 46), tracks={0: [track(*((i / 4, scale(0.8 + i % 2 * 0.4)) for i in range(17)))]})
sway = [swing(4, position(0, -8), position(0, 8)), swing(4, rotation(-4), rotation(4))]
save('art/balloon.ccbi', node('CCNode', children=[sprite('balloon', tracks={0: sway}, children=[flame])]),
     [timeline(0, 'float', 4, then=0)])
save('art/cloud.ccbi', node('CCNode', children=[sprite('cloud', tracks={0: [swing(14, position(-40, 0), position(40, 0))]})]),
     [timeline(0, 'drift', 14, then=0)])

fall = [track((0, position(480, 200)), (1.5, position(520, -20)), easing=(2, 2.0)),
        track((0, rotation(0)), (1.5, rotation(200))), track((0, opacity(0)), (0.2, opacity(255)))]
save('art/title.ccbi', node('CCLayer', size('contentSize', 100, 100, unit=1), children=[
    node('CCLayerGradient', color('#4a4590', 'startColor'), color('#ffb38a', 'endColor'),
         opacity(255, 'startOpacity'), opacity(255, 'endOpacity')),
    node('CCLayerColor', color('#14123a'), opacity(0), tracks=in_flight(opacity(170))),
    part('cloud', 150, 580, 0.7), part('cloud', 850, 520, 0.9), part('cloud', 600, 220, 1.1),
    node('CCNode', outlet='sky', children=[part('balloon', 860, 270, 0.35)]),
    sprite('letter', opacity(0), position(480, 200), tracks={1: fall}),
    sprite('hills', anchor(0, 0)),
    part('balloon', 700, 370, 1.2, tracks=in_flight(position(480, 330), scale(1))),
    node('CCNode', position(290, 460), tracks=in_flight(position(290, 760)), children=[
        label('Balloon Post', 68, 0, 0), label('Click Fly to change the timeline', 20, 0, -62)]),
    node('CCMenu', position(290, 310), tracks=in_flight(position(-160, 310)), children=[
        item('Fly', 0, 'fly'), item('One more balloon', -72, 'more')]),
    node('CCNode', position(480, 720), tracks=in_flight(position(480, 560)), children=[
        label('No letters yet', 34, 0, 0, outlet='score')]),
    node('CCControlButton', position(1100, 60), size('preferedSize', 150, 56), string('title|1', 'Land'),
         font('titleTTF|1', FONT), font_size('titleTTFSize|1', 24), color(PLUM, 'titleColor|1'),
         frame('backgroundSpriteFrame|1', 'plate.png'), control('land', 32), tracks=in_flight(position(850, 60))),
]), [timeline(0, 'title', 0), timeline(1, 'flight', 1.5, then=1, callbacks={1.5: 'delivered'})])
