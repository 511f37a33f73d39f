"""The map on a card, the spade, the antiques and their grades."""

from art import ink, picture, plaque, rounded, shade, words


@picture("antiques/map", 96, 96)
def old_map(pen):
    rounded(pen, 2, 2, 92, 92, 6)
    shade(pen, "f0e0b8", "c0a468", 0, 96)
    pen.fill()
    ink(pen, "6a5028")
    for point in ((10, 44), (26, 18), (38, 36), (50, 14), (70, 42)):
        pen.line_to(*point)
    pen.stroke()
    pen.set_dash([4, 4])
    pen.move_to(12, 84)
    pen.curve_to(30, 50, 46, 92, 64, 70)
    pen.stroke()
    pen.set_dash([])
    words(pen, "×", 73, 65, 34, "c02818", "f0e0b8")


for number, (glyph, *colours) in enumerate((("铲", "8a929c", "3a4048"), ("瓶", "8ac8b8", "2e6858"),
                                            ("镜", "c8963a", "64420e"), ("璧", "6ac87a", "1e6430")), 1123):
    plaque(f"itemicon7/{number}", glyph, 64, 64, *colours)
for grade, glyph in enumerate("凡良珍", 1):
    plaque(f"MainControl5/{grade}", glyph, 36, 36)
