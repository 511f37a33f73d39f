"""Progress bars. The property "BarColour" tints what is filled."""

from look_parts import *

AMBER, RED, PALE, SPENT = "FFF0BE58", "FFE8483A", "FFF2E8D0", "FF3A1616"


def progress_bar():
    return Look("CEGUI/ProgressBar", "ProgressBar", [
        *own_properties(BarColour=AMBER), preset("FrameEnable", "True"), preset("Font", "simhei-10"),
        named_area("ProgressAreaFrameEnable", inset(2, 2)), *drawn("FrameBack", frame("Track")),
        *drawn("Enabled", tinted("Gloss", "BarColour")), *drawn("LabelText", *label())])


def two_value_bar():
    return Look("CEGUI/ProgressBarTwoValue", "ProgressBarTwoValue", [
        *own_properties(BarColour=RED), preset("FrameEnable", "True"), preset("Font", "simhei-10"),
        named_area("ProgressAreaFrameEnable", inset(2, 2)), named_area("ProgressAreaFrameDisable", area()),
        *drawn("Frame", frame("Track")), *drawn("DisabledRedProgress", tinted("Gloss", SPENT)),
        *drawn("EnabledRedProgress_WithFrame EnabledRedProgress_NoFrame", tinted("Gloss", "BarColour")),
        *drawn("EnabledWhiteProgress EnabledWhiteProgress_NoFrame", tinted("Gloss", PALE)),
        *drawn("LabelText", *label())])


def label():
    """With a shadow, since it stands on both the full and the empty part."""
    return text(area((0, 1), (0, -7), (1, 1), (1, 9)), "FF000000"), text(inset(0, -8), "FFFFFFFF")


BAR_LOOKS = {
    "ProgressBar": progress_bar(),
    "ProgressBarTwoValue": two_value_bar(),
    "BattleProgressBar": two_value_bar(),
}
