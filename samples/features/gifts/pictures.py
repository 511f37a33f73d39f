"""The reward cards, and the plate under a gift."""

from art import GOLD, glow, ink, picture, plaque, rounded, shade, words


@picture("Card/back", 340, 500)
def card(pen):
    rounded(pen, 2, 2, 336, 496, 20)
    shade(pen, "8e2a20", "3a0e0c", 0, 500)
    pen.fill_preserve()
    rounded(pen, 14, 14, 312, 472, 12)
    ink(pen, GOLD)
    pen.stroke()


plaque("Card/smith", "匠", 120, 120, "3a4458", "161c28")
plaque("Card/healer", "医", 120, 120, "4a9a5a", "1e5428")
for name, glyph, light in (("sword", "剑", "7cc4ff"), ("elixir", "丹", "ffe08a")):
    picture(f"Card/{name}", 200, 200)(lambda pen: (glow(pen, 100, 100, 100, light, 0.8), words(pen, glyph, 100, 100, 110)))
plaque("gifts/plate", " ", 84, 84, "3a4458", "161c28")
