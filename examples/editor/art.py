"""Draws the pictures and the two fonts of digits in art. Those that are white are dyed in the screen's file."""
from paint import *

GOLD = gradient('#ffe08a', 4, '#f0a030', 40)
WELL, MINT = '#1c1230', '#5fe0c0'


def stroke(*points):
    return union(*(line(*a, *b, 2.8) for a, b in zip(points, points[1:])))


def arc(x, y, radius, start, end):
    return [(x + radius * math.cos(math.radians(a)), y + radius * math.sin(math.radians(a)))
            for a in range(start, end + 1, 10)]


def draw_widgets():
    Picture(48, 48).fill(box(0, 0, 48, 48, 15), '#ffffff').save('art/plate.png')
    Picture(48, 48).fill(box(0, 0, 48, 48, 15), gradient('#ffd873', 0, '#f59e2e', 48)).save('art/button.png')
    Picture(48, 48).fill(box(0, 0, 48, 48, 15), '#d98420').save('art/pressed.png')
    Picture(250, 10).fill(box(0, 0, 250, 10, 5), WELL).save('art/track.png')
    Picture(250, 10).fill(box(0, 0, 250, 10, 5), MINT).save('art/bar.png')
    Picture(32, 32).fill(circle(16, 17, 12), '#00000080', blur=5).fill(circle(16, 16, 11), '#ffffff').save('art/knob.png')
    Picture(30, 30).fill(box(0, 0, 30, 30, 8), WELL).save('art/box.png')
    tick = union(line(8, 15.5, 13, 21, 1.8), line(13, 21, 22, 10, 1.8))
    Picture(30, 30).fill(box(0, 0, 30, 30, 8), MINT).fill(tick, WELL).save('art/tick.png')


def draw_treasure():
    coin = Picture(44, 44).fill(circle(22, 22, 20), GOLD).fill(outline(circle(22, 22, 14), 2), '#c97a1a')
    coin.fill(polygon((22, 14), (27, 22), (22, 30), (17, 22), radius=1), '#c97a1a').save('art/coin.png')

    def wood(shape, height, seams):
        part = Picture(220, height).fill(shape, gradient('#b8643c', 0, '#7a3b2a', height))
        for y in seams:
            part.fill(overlap(shape, line(0, y, 220, y, 1)), '#00000030')
        bands = union(box(34, 0, 20, height), box(166, 0, 20, height), outline(shape, 18))
        return part.fill(overlap(shape, bands), gradient('#ffe08a', 0, '#e08f28', height))

    chest = wood(box(2, 1, 216, 108, 12), 110, (38, 70)).fill(box(88, -10, 44, 56, 12), GOLD)
    chest.fill(union(circle(110, 18, 7), line(110, 20, 110, 32, 3)), '#4a2418').save('art/chest.png')
    wood(overlap(box(2, 1, 216, 160, 52), box(0, 0, 220, 73)), 74, (28, 50)).save('art/lid.png')

    def fading(x, y):
        return 1, 0.85, 0.5, 0.55 * max(0, 1 - math.hypot(x - 128, y - 128) / 128)

    def beams(x, y):
        return math.sin(12 * math.atan2(y - 128, x - 128)) * math.hypot(x - 128, y - 128) / 12

    Picture(256, 256).fill(beams, fading, blur=2).save('art/rays.png')


def draw_digits():
    shapes = {
        '0': outline(box(7, 8, 16, 28, 8), 5.6),
        '1': stroke((10, 13), (17, 8), (17, 36)),
        '2': stroke(*arc(15, 16, 8, 190, 400), (7, 36), (23, 36)),
        '3': stroke(*arc(15, 14.5, 6.5, 200, 450), *arc(15, 28.5, 7.5, 270, 520)),
        '4': stroke((19, 36), (19, 8), (6, 28), (24, 28)),
        '5': stroke((22, 8), (10, 8), *arc(14.5, 27, 8.7, 230, 510)),
        '6': union(stroke(*arc(15, 28, 8, 0, 360)), stroke((18, 8), (8.3, 23.5))),
        '7': stroke((7, 8), (23, 8), (12, 36)),
        '8': union(stroke(*arc(15, 14.5, 6.5, 0, 360)), stroke(*arc(15, 28.5, 7.5, 0, 360))),
        '9': union(stroke(*arc(15, 16, 8, 0, 360)), stroke((21.7, 20.5), (12, 36))),
        '+': union(stroke((7, 22), (23, 22)), stroke((15, 14), (15, 30))),
    }
    sheet = Picture(30 * len(shapes), 44)
    lines = ['info face="digits" size=44 padding=0,0,0,0 spacing=0,0',
             f'common lineHeight=44 base=36 scaleW={sheet.width} scaleH=44 pages=1', 'page id=0 file="digits.png"',
             f'chars count={len(shapes)}']
    for cell, (character, shape) in enumerate(shapes.items()):
        sheet.paste(Picture(30, 44).fill(shape, GOLD), 30 * cell, 0)
        lines.append(f'char id={ord(character)} x={30 * cell} y=0 width=30 height=44 xoffset=0 yoffset=0 xadvance=26 page=0')
    sheet.save('art/digits.png')
    Path('art/digits.fnt').write_text('\n'.join(lines) + '\n')


def draw():
    draw_widgets()
    draw_treasure()
    draw_digits()
