#!/usr/bin/env python3
"""Draws art/spark.png and writes art/fire.plist, as an editor of particle effects would."""
import os
import plistlib
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

Picture(32, 32).fill(circle(16, 16, 7), '#ffffff', blur=18).save('art/spark.png')

fire = {'textureFileName': 'spark.png', 'maxParticles': 260, 'duration': -1, 'emitterType': 0,
        'blendFuncSource': 770, 'blendFuncDestination': 1, 'particleLifespan': 1.2, 'particleLifespanVariance': 0.4,
        'angle': 90, 'angleVariance': 12, 'speed': 70, 'speedVariance': 25, 'gravityy': 70, 'radialAcceleration': -20,
        'sourcePositionVariancex': 36, 'sourcePositionVariancey': 6,
        'startParticleSize': 72, 'startParticleSizeVariance': 16, 'finishParticleSize': 14,
        'startColorRed': 1, 'startColorGreen': 0.42, 'startColorBlue': 0.1, 'startColorAlpha': 0.7,
        'finishColorRed': 0.8, 'finishColorGreen': 0.1, 'finishColorBlue': 0.05, 'finishColorAlpha': 0}
Path('art/fire.plist').write_bytes(plistlib.dumps(fire))
