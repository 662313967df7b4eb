#!/usr/bin/env python3
"""Draws the robot's parts into art/robot.png and art/robot.plist, and writes its bones and movements into
art/robot.ExportJson, as the editor would."""
import json
import os
import plistlib
import sys

os.chdir(os.path.dirname(os.path.abspath(__file__)))
sys.path.append('..')
from paint import *

ORANGE, CREAM, STEEL, DARK, GLOW = '#f2884b', '#fff4e0', '#5d6b8c', '#252c4a', '#7df0e0'

# ---- Parts: the picture, and the point of it that sits on the bone ----


def limb(length, radius, color):
    picture = Picture(32, length + 32).fill(line(16, 16, 16, 16 + length, radius), color)
    return picture.fill(circle(16, 16, radius + 2), DARK).fill(circle(16, 16, 3), CREAM), 16, 16


def plain(width, height, x, y, *layers):
    picture = Picture(width, height)
    for shape, paint in layers:
        picture.fill(shape, paint)
    return picture, x, y


def arch(x):
    return overlap(outline(circle(x, 17, 8), 5), box(0, 0, 64, 19))


parts = {
    'head': plain(116, 88, 54, 84, (box(4, 4, 108, 80, 28), gradient(CREAM, 30, '#e6cfb4', 84)),
                  (box(34, 20, 72, 46, 18), DARK), (circle(19, 44, 10), ORANGE)),
    'eyes': plain(56, 28, 28, 14, (box(9, 3, 11, 22, 5), GLOW), (box(36, 3, 11, 22, 5), GLOW)),
    'smile': plain(56, 28, 28, 14, (arch(14), GLOW), (arch(42), GLOW)),
    'body': plain(88, 96, 44, 88, (box(4, 4, 80, 88, 24), gradient('#ffa765', 4, '#e56b3c', 92)),
                  (box(46, 30, 30, 34, 9), CREAM), (circle(61, 47, 7), '#35bdb2')),
    'hips': plain(60, 36, 30, 16, (box(3, 3, 54, 30, 13), DARK)),
    'neck': plain(24, 24, 12, 18, (box(2, 2, 20, 20, 4), STEEL)),
    'rod': plain(12, 36, 6, 32, (line(6, 4, 6, 32, 2.5), STEEL)),
    'bulb': plain(24, 24, 12, 12, (circle(12, 12, 9), '#ff5d73'), (circle(9, 9, 3), '#ffffffa0')),
    'upper': limb(36, 8, STEEL),
    'lower': limb(34, 10, CREAM),
    'hand': plain(30, 30, 15, 11, (circle(15, 15, 12), ORANGE)),
    'foot': plain(56, 28, 17, 8, (overlap(box(3, 3, 50, 44, 17), box(0, 0, 56, 25)), ORANGE),
                  (box(2, 20, 52, 6, 3), DARK)),
    'flag': plain(104, 64, 14, 8, (polygon((64, 8), (98, 8), (81, 58), radius=2), '#35bdb2'),
                  (line(4, 8, 100, 8, 2.5), CREAM)),
    'flower': plain(104, 52, 14, 26, (line(4, 26, 78, 26, 2.5), '#4fae6a'),
                    (union(*(circle(78 + 13 * math.cos(i * math.tau / 6), 26 + 13 * math.sin(i * math.tau / 6), 9)
                             for i in range(6))), '#ffffff'), (circle(78, 26, 8), '#ffc93c')),
    'wrench': plain(96, 44, 16, 22,
                    (cut(union(line(8, 22, 66, 22, 5), circle(74, 22, 18)), box(72, 15, 30, 14, 3)), '#c9d2e6')),
    'dust': plain(32, 32, 16, 16, (circle(16, 16, 14), CREAM)),
}

sheet, frames, textures = Picture(512, 256), {}, []
left = top = 2
for name, (part, x, y) in parts.items():
    if left + part.width > 510:
        left, top = 2, top + 100
    sheet.paste(part, left, top)
    size = f'{{{part.width},{part.height}}}'
    frames[name + '.png'] = {'frame': f'{{{{{left},{top}}},{size}}}', 'offset': '{0,0}', 'sourceSize': size}
    textures.append({'name': name, 'pX': round(x / part.width, 3), 'pY': round(1 - y / part.height, 3)})
    left += part.width + 2
sheet.save('art/robot.png')
with open('art/robot.plist', 'wb') as file:
    plistlib.dump({'frames': frames, 'metadata': {'format': 2, 'textureFileName': 'robot.png'}}, file)

# ---- Bones: name, parent, place on the parent, order, displays ----

bones = [('hips', '', 0, 96, 5, 'hips'), ('body', 'hips', 0, 4, 8, 'body'), ('neck', 'body', 2, 82, 7, 'neck'),
         ('head', 'neck', 0, 8, 9, 'head'), ('eyes', 'head', 17, 41, 10, 'eyes smile'),
         ('rod', 'head', -10, 76, 7, 'rod'), ('bulb', 'rod', 0, 32, 10, 'bulb')]
for side, x, order in (('far', 12, 1), ('near', -12, 12)):
    bones += [(side + 'Arm', 'body', x * 1.4, 62, order, 'upper'),
              (side + 'Forearm', side + 'Arm', 0, -36, order + 1, 'lower'),
              (side + 'Hand', side + 'Forearm', 0, -36, order + 3, 'hand'),
              (side + 'Thigh', 'hips', x, -6, min(order, 6), 'upper'),
              (side + 'Shin', side + 'Thigh', 0, -37, min(order, 6), 'lower'),
              (side + 'Foot', side + 'Shin', 0, -36, min(order, 6), 'foot')]
bones.append(('tool', 'nearHand', 0, -4, 14, 'flag flower wrench'))

# ---- Movements: for each bone, values spread evenly over the time. Angles are degrees, counter-clockwise ----


def movement(name, duration, loop, easing, angles, **others):
    tracks = []
    for bone, *_ in bones:
        values = {'kY': [round(math.radians(angle), 3) for angle in angles.get(bone, [0, 0])], **others.get(bone, {})}
        values['kX'] = [-angle for angle in values['kY']]
        count = len(values['kY'])
        keys = [{'fi': duration * i // (count - 1), **{key: each[i] for key, each in values.items() if each[i]}}
                for i in range(count)]
        tracks.append({'name': bone, 'frame_data': keys})
    return {'name': name, 'dr': duration + 1, 'drTW': duration, 'to': 10, 'lp': loop, 'twE': easing,
            'mov_bone_data': tracks}


def stride(**near):  # the far side does the same half a pass later
    return {side + bone: angles[shift:] + angles[:shift + 1]
            for bone, angles in near.items() for side, shift in (('near', 0), ('far', len(angles) // 2))}


LINEAR, SMOOTH = 0, 3
movements = [
    movement('idle', 120, True, SMOOTH,
             {'hips': [0, 0, 0], 'head': [-2, 4, -2], 'rod': [8, -8, 8], 'nearArm': [-8, -2, -8],
              'nearForearm': [50, 60, 50], 'farArm': [14, 20, 14], 'farForearm': [20, 30, 20], 'body': [0, 0, 0]},
             body={'y': [0, -4, 0]}),
    movement('walk', 48, True, LINEAR,
             {'hips': [0] * 9, 'body': [-5, -5], 'head': [4, 0, 4, 0, 4], 'rod': [24, 4, 24, 4, 24],
              **stride(Thigh=[32, 24, 4, -18, -28, -8, 22, 38], Shin=[-4, -16, -6, -6, -18, -62, -66, -34],
                       Foot=[-8, -8, 2, 20, 20, 30, 30, 4], Arm=[-36, -26, 0, 26, 36, 26, 0, -26],
                       Forearm=[44, 46, 52, 60, 64, 60, 52, 46])},
             hips={'y': [-7, -4, 0, -2, -7, -4, 0, -2, -7]},
             nearFoot={'evt': ['step'] + [''] * 8}, farFoot={'evt': [''] * 4 + ['step'] + [''] * 4}),
    movement('cheer', 48, False, SMOOTH,
             {'hips': [0] * 5, 'head': [-8, 10, 14, 6, 0], 'rod': [0, 30, -10, -30, 0],
              'nearArm': [-30, -110, -130, -90, -10], 'nearForearm': [30, -20, -30, 0, 50],
              'farArm': [-20, 110, 130, 90, 14], 'farForearm': [30, 20, 30, 20, 20],
              **{side + bone: angles for side in ('near', 'far') for bone, angles in
                 {'Thigh': [45, 0, 40, 0, 0], 'Shin': [-90, 0, -80, 0, 0], 'Foot': [45, -30, 10, -10, 0]}.items()}},
             hips={'y': [-21, 60, 100, 50, 0]}, eyes={'dI': [1, 1]}),
]

with open('art/robot.ExportJson', 'w') as file:
    json.dump({'armature_data': [{'name': 'robot', 'version': 1.6, 'bone_data': [
                   {'name': name, 'parent': parent, 'x': round(x), 'y': y, 'z': order,
                    'display_data': [{'name': display + '.png', 'displayType': 0} for display in displays.split()]}
                   for name, parent, x, y, order, displays in bones]}],
               'animation_data': [{'name': 'robot', 'mov_data': movements}],
               'texture_data': textures, 'config_file_path': ['robot.plist']}, file, separators=(',', ':'))
    file.write('\n')
