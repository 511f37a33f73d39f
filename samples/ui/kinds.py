"""The short words for windows in outlines."""

GOLD, MUTED = "FFE3C07B", "FFA9B2C0"
CENTRED = {"HorzFormatting": "CentreAligned"}

# Each kind's window type, usual size and properties.
KINDS = {
    "pane": ("DefaultWindow", (400, None), {}),
    "panel": ("TaharezLook/Panel", (400, None), {}),
    "frame": ("TaharezLook/FrameWindow", (400, None), {}),
    "image": ("TaharezLook/StaticImage", (64, 64), {}),
    "rule": ("TaharezLook/StaticImage", (256, 13), {"Image": "component/Rule"}),
    "seal": ("TaharezLook/Seal", (46, 46), {"Font": "simhei-16"}),
    "label": ("TaharezLook/StaticText", (160, 32), {}),
    "note": ("TaharezLook/StaticText", (160, 26), {"Font": "simhei-10", "TextColours": MUTED}),
    "prose": ("TaharezLook/StaticText", (320, 64), {"HorzFormatting": "WordWrapCentreAligned"}),
    "heading": ("TaharezLook/StaticText", ("*", 44), {"Font": "simhei-16", "TextColours": GOLD, **CENTRED}),
    "glyphs": ("TaharezLook/StaticText", ("*", 160), {"Font": "simhei-64", **CENTRED}),
    "button": ("TaharezLook/Button", (160, 54), {}),
    "quiet": ("TaharezLook/QuietButton", (160, 54), {}),
    "check": ("TaharezLook/Checkbox", (200, 36), {"Font": "simhei-10"}),
    "card": ("TaharezLook/RadioButton", (400, 72), {}),
    "edit": ("TaharezLook/Editbox", (240, 48), {}),
    "rich": ("TaharezLook/RichEditbox", (320, 120), {"ReadOnly": "True", "BackGroundEnable": "False"}),
    "richedit": ("TaharezLook/RichEditbox", (320, 40), {"WordWrap": "False"}),
    "combo": ("TaharezLook/Combobox", (240, 200), {}),
}
PRESSABLE = {"button", "quiet", "card"}
