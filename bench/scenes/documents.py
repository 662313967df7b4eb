"""documents.py FILE COUNT [moving]: writes a document of so many sprites, in groups of a hundred."""
import os
import sys

sys.path.append(os.path.join(os.path.dirname(__file__), '../../examples/scenebuilder'))
from ccbi import *

file, count, moving = sys.argv[1], int(sys.argv[2]), len(sys.argv) > 3


def sprite(i):  # the same way as in moves.lua
    start, end = position(i * 47 % 960, i * 7 % 640), position(i * 13 % 960, i * 29 % 640)
    return node('CCSprite', start, scale(1), rotation(0), color('#ffffff'), outlet=f'sprite{i}' if i % 10 == 0 else None,
                tracks={0: [track((0, start), (3600, end))]} if moving or i % 10 == 0 else {})


groups = [node('CCNode', children=[sprite(first + i) for i in range(100)]) for first in range(0, count, 100)]
save(file, node('CCNode', children=groups), [timeline(0, 'move', 3600)])
