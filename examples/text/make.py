#!/usr/bin/env python3
"""Draws a bitmap font of digits, art/digits.png, and describes it in art/digits.fnt."""
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

WIDTH, HEIGHT = 48, 80
SEGMENTS = {'a': (16, 8, 32, 8), 'b': (39, 15, 39, 33), 'c': (39, 47, 39, 65), 'd': (16, 72, 32, 72),
            'e': (9, 47, 9, 65), 'f': (9, 15, 9, 33), 'g': (16, 40, 32, 40)}
DIGITS = 'abcdef bc abdeg abcdg bcfg acdfg acdefg abc abcdefg abcdfg'.split()

sheet = Picture(10 * WIDTH, HEIGHT)
lines = [f'info face="Digits" size={HEIGHT} padding=0,0,0,0',
         f'common lineHeight={HEIGHT} base={HEIGHT} scaleW={sheet.width} scaleH={HEIGHT} pages=1',
         'page id=0 file="digits.png"', 'chars count=10']
for digit, lit in enumerate(DIGITS):
    picture = Picture(WIDTH, HEIGHT)
    for name, ends in SEGMENTS.items():
        picture.fill(line(*ends, 4), '#5df2b0' if name in lit else '#5df2b018')
    sheet.paste(picture, digit * WIDTH, 0)
    lines.append(f'char id={48 + digit} x={digit * WIDTH} y=0 width={WIDTH} height={HEIGHT} xoffset=0 yoffset=0 '
                 f'xadvance={WIDTH + 4}')
sheet.save('art/digits.png')
Path('art/digits.fnt').write_text('\n'.join(lines) + '\n')
