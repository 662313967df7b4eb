#!/usr/bin/env python3
"""Draws the pictures in art. Those that are white are dyed with setColor."""
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

Picture(36, 36).fill(box(0, 0, 36, 36, 11), '#ffffff').save('art/plate.png')
Picture(36, 36).fill(box(0, 0, 36, 36, 11), gradient('#ff9a62', 0, '#f0603f', 36)).save('art/button.png')
Picture(36, 36).fill(box(0, 0, 36, 36, 11), '#c94a30').save('art/pressed.png')
Picture(30, 10).fill(box(0, 0, 30, 10, 3), '#151b30').save('art/track.png')
Picture(30, 10).fill(box(0, 0, 30, 10, 3), '#4fd1b5').save('art/bar.png')
Picture(32, 32).fill(circle(16, 17, 12), '#00000080', blur=5).fill(circle(16, 16, 11), '#ffffff').save('art/knob.png')
Picture(30, 30).fill(box(0, 0, 30, 30, 8), '#151b30').save('art/box.png')
tick = union(line(8, 15.5, 13, 21, 1.8), line(13, 21, 22, 10, 1.8))
Picture(30, 30).fill(box(0, 0, 30, 30, 8), '#4fd1b5').fill(tick, '#151b30').save('art/tick.png')

star = polygon(*((14 + (5.5 if i % 2 else 11) * math.sin(i * math.pi / 5),
                  15 - (5.5 if i % 2 else 11) * math.cos(i * math.pi / 5)) for i in range(10)), radius=1)
Picture(28, 28).fill(star, '#ffd166').save('art/star.png')

ball = circle(100, 70, 54)
ring = cut(outline(ellipse(100, 76, 92, 20), 7), overlap(ball, box(0, 0, 200, 76)))
planet = Picture(200, 140).fill(ball, gradient('#ffffff', 16, '#8f8fa8', 124))
for y, width in (42, 4), (58, 2), (110, 3):
    planet.fill(overlap(ball, line(0, y, 200, y, width)), '#00000020')
planet.fill(ring, '#ffffff').save('art/planet.png')
