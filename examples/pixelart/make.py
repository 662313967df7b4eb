#!/usr/bin/env python3
"""Draws the pictures and the letters pixel by pixel, and writes art/garden.tmx as a map editor saves it."""
import os
import random
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

SIDE, COLUMNS, ROWS = 16, 30, 20
GRASS, TUFT, PATH, WATER, BUSH, FLOWER = range(1, 7)
COLOURS = {'k': '#2b1d2e', 'h': '#d9573b', 's': '#f6c79a', 'b': '#3c6fd1', 'd': '#25356b', 'r': '#e8475f', 'w': '#ffe9d2',
           'y': '#ffd25e', 'g': '#2f7d47', 'l': '#79c267', 'm': '#5aa653', 'n': '#f2f2e6'}


def drawing(text, width=None, height=None):
    """A letter is a pixel of that colour, a dot is none. The drawing stands in the middle of the picture."""
    lines = text.split()
    picture = Picture(width or len(lines[0]), height or len(lines))
    left, top = (picture.width - len(lines[0])) // 2, (picture.height - len(lines)) // 2
    for y, line in enumerate(lines):
        for x, letter in enumerate(line):
            if letter != '.':
                picture.rows[top + y][left + x] = channels(COLOURS[letter])
    return picture


def ground(colour, speck, specks):
    picture = Picture(SIDE, SIDE).fill(box(-1, -1, SIDE + 2, SIDE + 2), colour)
    for _ in range(specks):
        picture.rows[random.randrange(SIDE)][random.randrange(SIDE)] = channels(speck)
    return picture


random.seed(5)
tuft = ground('#8fce6b', '#7fbf5f', 8)
for x, y in ((4, 9), (5, 10), (6, 8), (10, 5), (11, 6), (12, 4)):
    tuft.rows[y][x] = channels(COLOURS['m'])
tiles = [
    ground('#8fce6b', '#7fbf5f', 8), tuft, ground('#ecd9a0', '#d6bd7c', 14), ground('#4a90c8', '#6fb4e0', 9),
    drawing('''
        .....gggggg.....
        ...gglllllmgg...
        ..gllllllmmmmg..
        .gllmlllllmmmmg.
        .glllllmllmmmmg.
        gllllllllmmmmmmg
        glmlllllmmmmmmmg
        gllllmlllmmmgmmg
        gmllllllmmmmmmmg
        gmmllllmmmgmmmmg
        gmmmmmmmmmmmmmgg
        .gmmmgmmmmmmmgg.
        .ggmmmmmmmmmggg.
        ..gggmmmmgggggg.
        ....gggggggg....''', SIDE, SIDE),
    drawing('''
        ..rrr..
        .rryrr.
        .ryyyr.
        .rryrr.
        ..rrr..
        ...g...
        .g.g.g.
        ..ggg..
        ...g...''', SIDE, SIDE),
]
sheet = Picture(SIDE * len(tiles), SIDE)
for i, each in enumerate(tiles):
    sheet.paste(each, i * SIDE, 0)
sheet.save('art/tiles.png')

drawing('''
    ....kkkk....
    ...khhhhk...
    ..khhhhhhk..
    .khhhhhhhhk.
    ..kssssssk..
    ..ksskskkk..
    ..kssssssk..
    ...kssssk...
    ..kbbbbbbk..
    .ksbbbbbbsk.
    .ksbbbbbbsk.
    ..kddddddk..
    ..kddkkddk..
    ..kkk..kkk..''').save('art/gardener.png')

for name, colour, shade in (('button', '#f2b63c', '#b9772a'), ('pressed', '#d99a2e', '#f2b63c')):
    button = Picture(34, 13).fill(box(1, 0, 32, 13), '#2b1d2e', 0.01).fill(box(0, 1, 34, 11), '#2b1d2e', 0.01)
    button.fill(box(1, 1, 32, 11), colour, 0.01).fill(box(1, 10, 32, 2), shade, 0.01).save(f'art/{name}.png')

# Letters of 3 x 5 pixels: a digit for each row, whose bits 4, 2 and 1 are its pixels. Each has a cell of 4 x 6.
LETTERS = {
    '!': '22202', '+': '02720', '-': '00700', '.': '00002', ':': '02020', '0': '75557', '1': '26227', '2': '71747',
    '3': '71317', '4': '55711', '5': '74717', '6': '74757', '7': '71122', '8': '75757', '9': '75717', 'A': '25755',
    'B': '65656', 'C': '34443', 'D': '65556', 'E': '74647', 'F': '74644', 'G': '34553', 'H': '55755', 'I': '72227',
    'J': '11152', 'K': '55655', 'L': '44447', 'M': '57755', 'N': '65555', 'O': '25552', 'P': '65644', 'Q': '25563',
    'R': '65655', 'S': '34216', 'T': '72222', 'U': '55557', 'V': '55552', 'W': '55775', 'X': '55255', 'Y': '55222',
    'Z': '71247'}
letters = Picture(4 * 16, 6 * 4)  # from the blank, which has the code 32, to the underscore
for letter, rows in LETTERS.items():
    column, row = (ord(letter) - 32) % 16, (ord(letter) - 32) // 16
    for y, bits in enumerate(rows):
        for x in range(3):
            if int(bits) >> 2 - x & 1:
                letters.rows[row * 6 + y][column * 4 + x] = channels('#ffffff')
letters.save('art/letters.png')


def ground_at(x, y):
    if math.hypot((x - 22) / 5, (y - 6) / 3) < 1:
        return WATER
    return PATH if y in (11, 12) or x in (9, 10) and y > 3 else random.choice((GRASS, GRASS, GRASS, TUFT))


def plant_at(x, y):
    if x in (0, COLUMNS - 1) or y in (0, ROWS - 1):
        return BUSH
    return 0 if ground_at(x, y) in (PATH, WATER) else random.choice((0,) * 12 + (BUSH, BUSH, FLOWER))


def layer(number, name, gid):
    rows = (','.join(str(gid(x, y)) for x in range(COLUMNS)) for y in range(ROWS))
    return (f' <layer id="{number}" name="{name}" width="{COLUMNS}" height="{ROWS}">\n  <data encoding="csv">\n' +
            ',\n'.join(rows) + '\n</data>\n </layer>')


Path('art/garden.tmx').write_text(f'''<?xml version="1.0" encoding="UTF-8"?>
<map version="1.10" orientation="orthogonal" renderorder="right-down" width="{COLUMNS}" height="{ROWS}" tilewidth="{SIDE}" tileheight="{SIDE}" infinite="0" nextlayerid="3" nextobjectid="1">
 <tileset firstgid="1" name="tiles" tilewidth="{SIDE}" tileheight="{SIDE}" tilecount="{len(tiles)}" columns="{len(tiles)}">
  <image source="tiles.png" width="{sheet.width}" height="{SIDE}"/>
 </tileset>
{layer(1, 'ground', ground_at)}
{layer(2, 'plants', plant_at)}
</map>
''')
