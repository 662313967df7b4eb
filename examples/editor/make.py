#!/usr/bin/env python3
"""Stands in for the editor: writes treasure.csb, a screen with its animation, and has art.py draw the pictures."""
import os
import struct
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
import art

# ---- Flat buffers. A table is a dict by the numbers that its fields have in engine/editor/studio/formats/csb.fbs ----


def write(out, value):
    """Appends a table, a list or a text, and behind it all that it points to. Answers where it stands."""
    out += bytes(-len(out) % 4)
    if isinstance(value, str):
        out += struct.pack('<I', len(value.encode())) + value.encode() + b'\0'
        return len(out) - len(value.encode()) - 5
    if isinstance(value, list):
        fields, head = value, struct.pack('<I', len(value))
    else:
        fields = list(value.values())
        places, size = {}, 4
        for number, field in value.items():
            places[number] = size
            size += len(field) if isinstance(field, bytes) else 4
        index = [places.get(number, 0) for number in range((max(value) + 2) // 2 * 2)]
        out += struct.pack(f'<{len(index) + 2}H', 4 + 2 * len(index), size, *index)
        head = struct.pack('<i', 4 + 2 * len(index))
    start, pointers = len(out), []
    out += head
    for field in fields:
        if isinstance(field, (str, list, dict)):
            pointers.append((len(out), field))
            field = 0
        out += field if isinstance(field, bytes) else struct.pack('<i', field)
    for place, field in pointers:
        struct.pack_into('<I', out, place, write(out, field) - place)
    return start


def floats(*numbers):
    return struct.pack(f'<{len(numbers)}f', *numbers)


def color(text, alpha=255):
    return bytes([alpha]) + bytes.fromhex(text)


def file(name):
    return {0: 'art/' + name}


# ---- Nodes ----

FONT = {0: 'font/Quicksand-Medium.ttf'}
CARD, WELL, PALE, WHITE = '3a2a5c', '1c1230', 'c0b0e0', 'ffffff'
tags = {}  # by these the timelines find their nodes


def node(kind, name, x, y, own=None, children=(), size=(0, 0), anchor=(0.5, 0.5), tint=WHITE, touch=False):
    common = {0: name, 1: tags.setdefault(name, len(tags) + 1), 7: floats(x, y), 8: floats(1, 1), 9: floats(*anchor),
              10: color(tint), 11: floats(*size), 15: touch}
    return {0: kind, 1: list(children), 2: {0: {0: common, **(own or {})}}}


def text(words, x, y, size, tint=WHITE, name='', anchor=(0, 0.5)):
    return node('Text', name, x, y, {1: FONT, 3: size, 4: words}, tint=tint, anchor=anchor)


def image(name, picture, x, y, **more):
    return node('ImageView', name, x, y, {1: file(picture)}, **more)


def plate(x, y, width, height, tint):
    return node('ImageView', '', x, y, {1: file('plate.png'), 3: floats(width, height), 4: True}, anchor=(0, 0), tint=tint)


def panel(name, x, y, width, height, children, own=None, kind='Panel', touch=False):
    return node(kind, name, x, y, own, children, size=(width, height), anchor=(0, 0), touch=touch)


def page(title, line):
    return panel('', 0, 0, 290, 96, [text(title, 20, 62, 20), text(line, 20, 32, 16, PALE)], touch=True)


COINS = [(-190, 150), (-115, 205), (-10, 205), (65, 215), (130, 165), (195, 205)]
stage = node('SingleNode', 'stage', 310, 290, children=[
    image('rays', 'rays.png', 0, 20),
    *(image(f'coin{i}', 'coin.png', 0, 0) for i in range(len(COINS))),
    node('SingleNode', 'chest', 0, -110, children=[image('lid', 'lid.png', -108, 108, anchor=(0, 0)),
                                                   image('', 'chest.png', 0, 0, anchor=(0.5, 0))]),
    node('TextBMFont', 'prize', 0, 0, {1: file('digits.fnt'), 2: '+30'}),
])
side = panel('side', 640, 30, 290, 580, [
    plate(0, 464, 290, 116, CARD),
    image('purse', 'coin.png', 42, 536),
    node('TextAtlas', 'coins', 72, 536, {1: file('digits.png'), 2: '0', 3: '0', 4: 30, 5: 44}, anchor=(0, 0.5)),
    text('of 300', 270, 532, 18, PALE, anchor=(1, 0.5)),
    image('', 'track.png', 145, 490),
    node('LoadingBar', 'progress', 145, 490, {1: file('bar.png'), 2: 0}),

    plate(0, 112, 290, 336, CARD),
    plate(20, 386, 250, 44, WELL),
    node('TextField', 'name', 145, 408, {1: FONT, 3: 18, 5: 'Who is digging?', 8: True, 9: 12}, size=(220, 24), touch=True),
    text('Speed', 20, 360, 16, PALE),
    node('Slider', 'speed', 145, 332, {1: file('track.png'), 2: file('knob.png'), 3: file('knob.png'), 5: file('bar.png')},
         touch=True),
    node('CheckBox', 'again', 35, 288, {1: file('box.png'), 2: file('box.png'), 3: file('tick.png'), 6: False}, touch=True),
    text('Open by itself', 62, 288, 18),
    plate(20, 130, 250, 126, WELL),
    panel('log', 34, 138, 222, 110, [], {2: True, 14: True, 16: 'Vertical'}, 'ListView', touch=True),

    plate(0, 0, 290, 96, CARD),
    panel('tips', 0, 0, 290, 96, [page('One file  \u203a', 'holds widgets and animation.'),
                                  page('\u2039  Four clips  \u203a', 'Each end starts the next one.'),
                                  page('\u2039  Events', 'on the timeline count the coins.')], {2: True}, 'PageView', True),
])
screen = panel('screen', 0, 0, 960, 640, [
    side,
    stage,
    text('Made in the editor', 310, 592, 36, anchor=(0.5, 0.5)),
    text('Open the chest, and change the speed of its timeline', 310, 554, 20, PALE, anchor=(0.5, 0.5)),
    node('Button', 'open', 310, 84, {1: file('button.png'), 2: file('pressed.png'), 4: FONT, 5: 'Open', 7: 26,
                                     8: color('4a2418'), 10: floats(220, 60), 11: True}, touch=True),
], {4: color('34205a'), 5: color('140c24'), 6: 2, 8: floats(0, -1)})

# ---- The animation. Its clips: enter 0-30, wait 40-160, open 170-260, close 270-300 ----

KINDS = {'Position': (5, lambda value: floats(*value)), 'Scale': (6, lambda value: floats(value, value)),
         'RotationSkew': (2, lambda value: floats(value, value)), 'Color': (7, lambda alpha: color(WHITE, alpha)),
         'Event': (3, str)}


def timeline(name, kind, keys):
    field, stored = KINDS[kind]
    return {0: kind + 'Frame', 1: tags[name], 2: [{field: {0: frame, 2: stored(keys[frame])}} for frame in sorted(keys)]}


timelines = [
    timeline('side', 'Position', {0: (960, 30), 14: (690, 30), 22: (634, 30), 28: (640, 30)}),
    timeline('chest', 'Scale', {0: 0, 18: 1.12, 28: 1, 40: 1, 100: 1.04, 160: 1, 170: 1, 192: 0.9, 198: 1.1, 206: 1}),
    timeline('chest', 'RotationSkew', {0: 0, 170: 0, 174: -5, 179: 5, 184: -7, 189: 7, 194: 0}),
    timeline('lid', 'RotationSkew', {0: 0, 193: 0, 201: -62, 208: -48, 270: -48, 284: 0, 289: -5, 294: 0}),
    timeline('rays', 'RotationSkew', {0: -7, 40: 0, 160: 30, 170: 0, 260: 60, 270: 60, 300: 90}),
    timeline('rays', 'Scale', {0: 0, 28: 1.7, 193: 1.7, 205: 2.5, 270: 2.5, 298: 1.7}),
    timeline('prize', 'Position', {0: (0, 30), 200: (0, 30), 220: (60, 90), 260: (70, 104)}),
    timeline('prize', 'Color', {0: 0, 200: 0, 210: 255, 250: 255, 259: 0}),
    timeline('purse', 'Scale', {0: 1, 240: 1, 246: 1.3, 259: 1}),
    timeline('stage', 'Event', {195: 'unlocked', **{244 + 3 * i: 'coin' for i in range(len(COINS))}, 285: 'shut'}),
]
for i, (x, y) in enumerate(COINS):
    home = 244 + 3 * i
    timelines += [
        timeline(f'coin{i}', 'Position', {0: (0, -50), 195: (0, -50), 206: (x * 0.75, y * 0.85), 216: (x * 0.95, y),
                                          home - 14: (x, y), home: (372, 276)}),
        timeline(f'coin{i}', 'Color', {0: 0, 194: 0, 195: 255, home - 3: 255, home: 0}),
    ]

art.draw()
out = bytearray(4)
struct.pack_into('<I', out, 0, write(out, {2: screen, 3: {0: 300, 1: floats(1), 2: timelines}}))
with open('treasure.csb', 'wb') as saved:
    saved.write(out)
