"""The digits and words that float over battlers: still pictures, moved by a timeline."""

import cairo

from art import FONT, INK, animation, files, ink

# Each key is (frame, y, scale, alpha), at 20 frames a second.
RISE = [(0, 0, 1.3, 1), (2, -6, 1, 1), (14, -26, 1, 1), (20, -38, 1, 0)]
FLASH = [(0, 0, 2.2, 0.8), (4, -8, 1.1, 0)]


def bold(pen, text, size, code):
    pen.select_font_face(FONT)
    pen.set_font_size(size)
    box = pen.text_extents(text)
    pen.move_to(-box.x_bearing - box.width / 2, -box.y_bearing - box.height / 2)
    pen.text_path(text)
    pen.set_line_join(cairo.LINE_JOIN_ROUND)
    for own, width in ((INK, size / 14 + 3), (code, size / 14)):
        ink(pen, own)
        pen.set_line_width(width)
        pen.stroke_preserve()
    pen.fill()


def floating(name, text, size, code, keys=RISE, lift=0):
    still = f"ani/number/{name}"
    animation(still, max(len(text) * size * 2 // 3, size), size + 8, frames=1, milliseconds=2000)(
        lambda pen, time: bold(pen, text, size, code))

    def track(tag, attributes):
        return f"<{tag}>" + "".join(f'<key frame="{key[0]}" {attributes(*key[1:])}/>' for key in keys) + f"</{tag}>"

    files[f"/effect/geffect/number/{name}.efct.lmx"] = (
        f'<effect total_frames="{keys[-1][0]}" fps="20" hasaudio="0" bbox_left="-80" bbox_top="-200" bbox_right="80" '
        f'bbox_bottom="40"><clip res_file="{still}" layer="1">'
        + track("pos_keys", lambda y, scale, alpha: f'x="0" y="{y - lift}"')
        + track("scale_keys", lambda y, scale, alpha: f'x="{scale}" y="{scale}"')
        + track("alpha_keys", lambda y, scale, alpha: f'a="{alpha}"') + "</clip></effect>").encode()


# Damage is shown twice at once: a flash, and the digits that stay.
for folder, size, code, keys in (("addhp", 32, "7dff8a", RISE), ("subhp", 32, "fff3d0", FLASH),
                                 ("addmp", 28, "7cc8ff", RISE), ("submp", 28, "b79cff", RISE),
                                 ("baojiaddhp", 46, "7dff8a", RISE), ("baojisubhp", 46, "ffd23f", RISE),
                                 ("addexp", 28, "ffe9a0", RISE), ("countsubhp", 32, "ff5a48", RISE)):
    for digit in "0123456789":
        floating(f"{folder}/{digit}", digit, size, code, keys, lift=12)

for name, text, code in (("baoji", "Critical!", "ffd23f"), ("shanbi", "Dodge", "bfe8ff"), ("missed", "Miss", "d8dce4"),
                         ("immune", "Immune", "e6c8ff"), ("baby", "Young one!", "ffc8e0")):
    floating(name, text, 24, code, lift=70)
