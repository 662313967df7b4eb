#!/usr/bin/env python3
"""Draws the tiles and the walker, and writes art/island.tmx as a map editor would."""
import base64
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

SIDE, COLUMNS, ROWS = 64, 26, 18
WATER, SAND, GRASS, TREE, BERRIES = range(1, 6)


def tile(ground=None):
    return Picture(SIDE, SIDE).fill(box(-1, -1, SIDE + 2, SIDE + 2), ground) if ground else Picture(SIDE, SIDE)


tiles = [
    tile('#3f9fd0').fill(union(line(10, 18, 26, 18, 2), line(36, 46, 54, 46, 2)), '#6fc0e4'),
    tile('#ecd9a0').fill(union(circle(16, 20, 2), circle(46, 30, 2), circle(26, 50, 2)), '#d6bd7c'),
    tile('#7cbf5a').fill(union(line(16, 22, 14, 15, 1.5), line(19, 22, 22, 15, 1.5), line(46, 50, 47, 43, 1.5)), '#5fa548'),
    tile().fill(ellipse(32, 57, 18, 5), '#00000030').fill(box(28, 38, 8, 20, 2), '#7a5230')
    .fill(union(circle(32, 20, 17), circle(19, 31, 13), circle(45, 31, 13)), gradient('#3f9a55', 4, '#22704a', 44)),
    tile().fill(ellipse(32, 36, 20, 14), '#3f9a55').fill(union(circle(22, 36, 5), circle(33, 29, 5), circle(42, 39, 5)), '#e8475f'),
]
sheet = Picture(SIDE * len(tiles), SIDE)
for i, each in enumerate(tiles):
    sheet.paste(each, i * SIDE, 0)
sheet.save('art/tiles.png')

walker = tile().fill(ellipse(32, 56, 17, 5), '#00000040').fill(circle(32, 34, 21), gradient('#ffb347', 14, '#f4813f', 56))
walker.fill(union(circle(25, 31, 3.5), circle(39, 31, 3.5)), '#3a2416').save('art/walker.png')


def ground(x, y):
    away = math.hypot((x - 12.5) / 10, (y - 8.5) / 6.5) + 0.13 * math.sin(x * 0.9) * math.cos(y * 0.8)
    lake = math.hypot(x - 17, y - 7)
    return WATER if away > 1 or lake < 1.5 else SAND if away > 0.8 or lake < 2.3 else GRASS


def thing(x, y):
    lot = (x * x * 7 + y * y * 13 + x * y) % 17
    return 0 if ground(x, y) != GRASS or (x, y) == (12, 8) else TREE if lot < 3 else BERRIES if lot < 5 else 0


def layer(name, gid, columns=COLUMNS, rows=ROWS):
    data = b''.join(struct.pack('<I', gid(x, y)) for y in range(rows) for x in range(columns))
    return (f' <layer name="{name}" width="{columns}" height="{rows}">\n'
            f'  <data encoding="base64" compression="zlib">{base64.b64encode(zlib.compress(data)).decode()}</data>\n'
            ' </layer>')


Path('art/island.tmx').write_text(f'''<?xml version="1.0" encoding="UTF-8"?>
<map version="1.0" orientation="orthogonal" width="{COLUMNS}" height="{ROWS}" tilewidth="{SIDE}" tileheight="{SIDE}">
 <tileset firstgid="1" name="tiles" tilewidth="{SIDE}" tileheight="{SIDE}">
  <image source="tiles.png" width="{sheet.width}" height="{SIDE}"/>
  <tile id="{WATER - 1}"><properties><property name="kind" value="blocked"/></properties></tile>
  <tile id="{TREE - 1}"><properties><property name="kind" value="blocked"/></properties></tile>
  <tile id="{BERRIES - 1}"><properties><property name="kind" value="food"/></properties></tile>
 </tileset>
{layer('ground', ground)}
{layer('things', thing)}
 <objectgroup name="places">
  <object name="start" x="{12 * SIDE}" y="{8 * SIDE}" width="{SIDE}" height="{SIDE}"/>
 </objectgroup>
</map>
''')

# The small maps of the manual: diamonds, and trees that are higher than their cells.
sheet = Picture(128, 32)
for left, color in (0, '#7cbf5a'), (64, '#74b653'):
    sheet.fill(polygon((left, 16), (left + 32, 0), (left + 64, 16), (left + 32, 32)), color, blur=0.01)  # no seams
sheet.save('art/diamonds.png')
tree = Picture(64, 96).fill(ellipse(32, 80, 20, 7), '#00000030').fill(box(28, 58, 8, 23, 2), '#7a5230')
tree.fill(union(circle(32, 26, 18), circle(19, 42, 14), circle(45, 42, 14)), gradient('#3f9a55', 8, '#22704a', 56))
tree.save('art/tree.png')

for name, orientation, columns, rows in ('valley', 'isometric', 12, 12), ('coast', 'staggered', 10, 21):
    Path(f'art/{name}.tmx').write_text(f'''<?xml version="1.0" encoding="UTF-8"?>
<map version="1.0" orientation="{orientation}" width="{columns}" height="{rows}" tilewidth="64" tileheight="32">
 <tileset firstgid="1" name="diamonds" tilewidth="64" tileheight="32"><image source="diamonds.png"/></tileset>
 <tileset firstgid="3" name="tree" tilewidth="64" tileheight="96"><image source="tree.png"/></tileset>
{layer('ground', lambda x, y: 1 + (x + y) % 2, columns, rows)}
{layer('trees', lambda x, y: 3 if (x * x * 7 + y * y * 13 + x * y) % 17 < 3 else 0, columns, rows)}
 <objectgroup name="places">
  <object name="start" x="160" y="192" width="32" height="32"/>
 </objectgroup>
</map>
''')
