#!/usr/bin/env python3
"""Draws the pictures in art. What is white is dyed by the game."""
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

ACCENT, TRACK = '#4fd1b5', '#3b4468'


def disc(size):
    picture = Picture(size, size).fill(circle(size / 2, size / 2 + 1, size / 2 - 3), '#00000070', blur=4)
    return picture.fill(circle(size / 2, size / 2, size / 2 - 4), gradient('#ffffff', 0, '#d5dbee', size))


pictures = {
    'panel': Picture(48, 48).fill(box(0, 0, 48, 48, 12), '#ffffff'),
    'thumb': disc(40),
    'track': Picture(220, 10).fill(box(0, 0, 220, 10, 5), TRACK),
    'bar': Picture(220, 10).fill(box(0, 0, 220, 10, 5), ACCENT),
    'minus': Picture(60, 42).fill(box(0, 0, 80, 42, 12), '#e6eaf6').fill(box(59, 0, 1, 42), '#aab2cc'),
    'plus': Picture(60, 42).fill(box(-20, 0, 80, 42, 12), '#e6eaf6'),
    'mask': Picture(76, 40).fill(box(0, 0, 76, 40, 20), TRACK),
    'on': Picture(56, 40).fill(box(-2, -2, 60, 44), ACCENT),
    'off': Picture(56, 40).fill(box(-2, -2, 60, 44), TRACK),
    'dial': Picture(104, 104).fill(outline(circle(52, 52, 46), 9), TRACK),
    'arc': Picture(104, 104).fill(outline(circle(52, 52, 46), 9), ACCENT),
    'knob': disc(74).fill(line(37, 12, 37, 26, 2.5), TRACK),
    'petal': Picture(84, 184).fill(ellipse(42, 92, 40, 90), gradient('#ffffffe8', 10, '#8c8c9cc0', 184)),
    'heart': Picture(84, 84).fill(circle(42, 42, 40), gradient('#ffe08a', 0, '#f5a742', 84)),
}
for name, picture in pictures.items():
    picture.save(f'art/{name}.png')
