#!/usr/bin/env python3
"""Films colors.webm: a second each of red, green and blue under a white band, 64 x 32, with a silent sound track."""
import os
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('../../../examples')
from film import film
from paint import *

seconds = [Picture(64, 32).fill(box(0, 0, 64, 32), color).fill(box(0, 0, 64, 8), '#ffffff')
           for color in ('#ff0000', '#00ff00', '#0000ff')]
film('colors.webm', [picture for picture in seconds for _ in range(10)], rate=10, sound='silence')
