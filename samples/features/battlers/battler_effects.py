"""What plays on and around a battler. An effect's origin lies at its feet."""

import math

from art import GOLD, INK, IVORY, animation, files, glow, ink, rounded, words

CHEST = -45


def effect(name, width, height, above=0, frames=8, milliseconds=480, also=None):
    """draw(pen, time) draws around a point that far above the feet. `also` is a second name, which the game knows."""
    def add(draw):
        animation(f"ani/battler/{name}", width, height, frames, milliseconds, (width // 2, height // 2 - above))(
            lambda pen, time: (pen.translate(0, above), draw(pen, time)))
        if also:
            files[f"/effect/{also}.efct.lmx"] = (
                f'<effect total_frames="{milliseconds // 40}" fps="25" hasaudio="0" bbox_left="-100" bbox_top="-200" '
                f'bbox_right="100" bbox_bottom="60"><clip res_file="ani/battler/{name}" layer="1"/></effect>').encode()

    return add


def around(count, radius, turn=0):
    return [(radius * math.cos(angle), radius * math.sin(angle))
            for angle in (2 * math.pi * (step + turn) / count for step in range(count))]


def rays(pen, count, inner, outer, code, opacity, width=3):
    for start, end in zip(around(count, inner, 0.3), around(count, outer, 0.3)):
        pen.move_to(*start)
        pen.line_to(*end)
    ink(pen, code, opacity)
    pen.set_line_width(width)
    pen.stroke()


def ring(pen, radius, squeeze, code, opacity=1, width=3):
    pen.save()
    pen.scale(1, squeeze)
    pen.arc(0, 0, radius, 0, 2 * math.pi)
    pen.restore()
    ink(pen, code, opacity)
    pen.set_line_width(width)
    pen.stroke()


@effect("hit", 96, 96, CHEST, 6, 240, also="geffect/skill/beiji/beiji")
def hit(pen, time):
    glow(pen, 0, 0, 20 + 24 * time, "fff0b0", 0.9 * (1 - time))
    rays(pen, 7, 6 + 26 * time, 24 + 22 * time, "ffffff", 1 - time)


@effect("smoke", 112, 112, CHEST, also="geffect/skill/siwang/siwang")
def smoke(pen, time):
    for x, y in around(6, 10 + 20 * time):
        glow(pen, x, y - 8 * time, 18, "c8ccd8", 0.7 * (1 - time))


@effect("burst", 144, 144, CHEST)
def burst(pen, time):
    glow(pen, 0, 0, 30 + 40 * time, "ff6a1e", 1 - time * time)
    glow(pen, 0, 0, 20 + 16 * time, "fff0a0", 1 - time)
    rays(pen, 10, 20 + 36 * time, 32 + 38 * time, "ffc040", 1 - time)


@effect("fireball", 64, 64, CHEST, 4, 240)
def fireball(pen, time):
    glow(pen, 0, 0, 28 + 3 * math.sin(2 * math.pi * time), "ff6a1e")
    glow(pen, 0, 0, 15, "fff0a0")


@effect("critical", 128, 128, milliseconds=400)
def critical(pen, time):
    glow(pen, 0, 0, 40 + 20 * time, "d8402f", 0.8 * (1 - time))
    rays(pen, 12, 26 + 20 * time, 42 + 20 * time, "ffd23f", 1 - time)


@effect("glow", 96, 144, CHEST, milliseconds=640)
def rising_light(pen, time):
    glow(pen, 0, 0, 46, "d8ffe0", 0.7 * math.sin(math.pi * time))
    for spark in range(7):
        glow(pen, 11 * spark - 33, 45 - 100 * ((time + spark * 0.37) % 1), 6, "ffffff", 1 - time)


@effect("ward", 104, 128, CHEST, milliseconds=1200)
def ward(pen, time):
    ring(pen, 46, 1.25, "8fd8ff", 0.5 + 0.25 * math.sin(2 * math.pi * time))


@effect("net", 112, 112, CHEST, milliseconds=800)
def net(pen, time):
    radius = 52 - 22 * time
    rays(pen, 8, 0, radius, GOLD, 1, 2)
    for share in (0.4, 0.7, 1):
        ring(pen, radius * share, 1, GOLD, width=2)


@effect("target", 104, 56, frames=6, also="geffect/sprite/targetring")
def target_ring(pen, time):
    ring(pen, 46 - 10 * time, 0.5, "ff5a48", 1 - 0.5 * time)


@effect("arrow", 32, 44, -48, 6, 720, also="geffect/function/targetarrow")
def arrow(pen, time):
    pen.translate(5, 4 * math.sin(2 * math.pi * time))
    for point in ((-9, -8), (9, -8), (0, 9)):
        pen.line_to(*point)
    pen.close_path()
    ink(pen, INK)
    pen.stroke_preserve()
    ink(pen, "ffd23f")
    pen.fill()


@effect("leaves", 480, 320, frames=6, milliseconds=900)
def leaves(pen, time):
    for leaf in range(14):
        pen.arc(leaf * 131 % 440 - 220 + 10 * math.sin(leaf + 6.28 * time), (leaf * 83 + 50 * time) % 300 - 150, 4, 0, 4.5)
        ink(pen, "e0903a", math.sin(math.pi * (time + 0.08)))
        pen.fill()


for name, text, code in (("choosing", "Choosing", IVORY), ("off_line", "Away", "ff8a7a"), ("watching_still", "...", IVORY)):
    @effect(name, 64, 22, -122, frames=1)
    def mark(pen, time):
        rounded(pen, -31, -10, 62, 20, 8)
        ink(pen, INK, 0.6)
        pen.fill()
        words(pen, text, 0, 0, 13, code)
