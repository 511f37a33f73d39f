"""The looks of the rich boxes and of the small text windows, and the pictures that rich text draws by itself."""

import math

from art import GOLD, INK, IVORY, ink, picture, rounded, shade
from looks import LOOKS, Look, area, child, frame, inset, named_area, section, states, still, text
from looks import picture as component_picture


def rich_box(background):
    # The game sizes bubbles and tips as their text and 14 by 6 pixels.
    return Look("CEGUI/RichEditbox", "RichEditbox", [
        named_area("TextArea", inset(7, 3)),
        named_area("TextAreaVScroll", area((0, 7), (0, 3), (1, -20), (1, -3))),
        child("vscrollbar", "VerticalScrollbar", area(left=(1, -16))),
        section("box", frame(background)),
        section("Carat", component_picture("Caret", area(right=(0, 2)), "Stretched")),
        *states("Enabled ReadOnly Disabled", "box")])


LOOKS.update({
    "RichEditbox": rich_box("Field"),
    "POPORichEditbox": rich_box("Bubble"),
    "MessageTip": Look("CEGUI/MessageTip", "Default",
                       [child("richeditbox", "RichEditbox", area()), *still(frame("Bubble"))]),
    "CompnentTip": Look("CEGUI/CompnentTip", "CompnentTip",
                        [named_area("TextArea", inset(10, 6)), *still(frame("Bubble"), text(area()))]),
    "LinkText": Look("CEGUI/LinkText", "LinkText", [named_area("LinkTextRenderingArea", area())]),
})


def plate(pen, x, width, height, top, bottom, edge):
    rounded(pen, x + 0.5, 0.5, width - 1, height - 1, 8)
    shade(pen, top, bottom, 0, height)
    pen.fill_preserve()
    ink(pen, edge, 0.8)
    pen.set_line_width(1)
    pen.stroke()


def bar(name, cap, height, *colours):
    """A plate in three pictures, of which the middle one stretches."""
    for number, left in enumerate((0, -cap, -2 * cap), 1):
        picture(f"{name}{number}", cap, height)(lambda pen: plate(pen, left, 3 * cap, height, *colours))


@picture("component/Bubble", 32, 32, border=9)
def bubble(pen):
    pen.push_group()
    plate(pen, 0, 32, 32, "1b2333", INK, GOLD)
    pen.pop_group_to_source()
    pen.paint_with_alpha(0.88)


@picture("component/Caret", 4, 4)
def caret(pen):
    ink(pen, IVORY)
    pen.paint()


bar("MainControl16/chatbule_", 10, 36, "364257", "1d2534", GOLD)
bar("MainControl16/chatyellow_", 10, 36, "8a6a35", "4a3520", GOLD)
bar("component15/voice_", 18, 28, "4a6a94", "2b4266", IVORY)
bar("component15/voiceg_", 18, 28, "4f9460", "2b6038", IVORY)

for number in (1, 2, 3):
    @picture(f"MainControl56/huxian{number}", 6, 28)
    def sound_wave(pen):
        pen.arc(4 - 4 * number, 14, 4 * number, -math.pi / 4.5, math.pi / 4.5)
        ink(pen, IVORY)
        pen.set_line_width(2)
        pen.stroke()
