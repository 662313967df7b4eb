#!/usr/bin/env python3
"""Draws the pictures and the movie in art. Those that are white are dyed with setColor."""
import os
import random
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from film import film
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

# A ship that flies past stars; the last picture leads to the first.
WIDTH, HEIGHT, COUNT = 252, 144, 72
sky = Picture(WIDTH, HEIGHT).fill(box(0, 0, WIDTH, HEIGHT), gradient('#141a3c', 0, '#4a2f73', HEIGHT))
sky.fill(circle(196, 250, 140), '#6ee2c860', blur=16).fill(circle(196, 250, 136), gradient('#6ee2c8', 114, '#2b7f8f', 144))
ship = Picture(84, 52).fill(polygon((12, 5), (38, 26), (12, 47), (18, 26), radius=2), '#f0603f')
ship.fill(overlap(ellipse(42, 26, 38, 13), box(14, 0, 70, 52)), gradient('#ffffff', 16, '#b8c0e0', 40))
ship.fill(circle(54, 25, 6.5), '#151b30').fill(circle(54, 25, 4.5), '#4fd1b5')
random.seed(4)
stars = [(random.randrange(WIDTH), random.randrange(108), random.choice((1, 1, 2, 3))) for _ in range(28)]
streaks = {speed: Picture(16, 4).fill(line(2, 2, 4 * speed - 2, 2, 0.5 + speed / 6), '#dfe6ffd0') for speed in (1, 2, 3)}


def stamp(picture, part, left, top):
    for y, row in enumerate(part.rows):
        for x, pixel in enumerate(row):
            below = picture.rows[top + y][(left + x) % WIDTH]
            picture.rows[top + y][(left + x) % WIDTH] = [new + old * (1 - pixel[3]) for new, old in zip(pixel, below)]


def flight(index):
    picture = Picture(WIDTH, HEIGHT).paste(sky, 0, 0)
    for x, y, speed in stars:
        stamp(picture, streaks[speed], x - index * speed * WIDTH // COUNT, y)
    top = 34 + round(7 * math.sin(2 * math.pi * index / COUNT))
    reach = 30 + 7 * math.sin(index * math.pi / 2)
    flame = Picture(44, 20).fill(ellipse(44, 10, reach, 7), '#ff9a62', blur=3).fill(ellipse(44, 10, reach / 2, 4), '#ffe9a8')
    stamp(picture, flame, 62, top + 16)
    stamp(picture, ship, 90, top)
    return picture


film('art/flight.webm', [flight(index) for index in range(COUNT)], rate=24, bitrate=120000)
