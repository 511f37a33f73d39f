"""The race's chests and marks."""

from art import GOLD, INK, ink, picture, plaque, rounded, shade

for number, (top, bottom) in enumerate((("c8823a", "64300e"), ("dfe5ec", "76808e"), ("ffe08a", "b87818")), 1120):
    @picture(f"itemicon7/{number}", 64, 64)
    def chest(pen):
        for y, height, radius in ((12, 22, 10), (30, 24, 3)):
            rounded(pen, 7, y, 50, height, radius)
            shade(pen, top, bottom, y, y + height)
            pen.fill_preserve()
            ink(pen, INK)
            pen.stroke()
        rounded(pen, 27, 25, 10, 14, 2)
        pen.stroke_preserve()
        ink(pen, GOLD)
        pen.fill()

plaque("contests/opened", "开", 34, 34, "4a9a5a", "1e5428")
plaque("contests/unknown", "?", 80, 80, "3a4458", "161c28")
