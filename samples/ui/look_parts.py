"""What looks are put together from, in the older file form that the game uses."""

from typing import NamedTuple

from markup import tag

IVORY, GOLD, GREYED, PRESSED = "FFF2E8D0", "FFE3C07B", "FF8A8A8A", "FFC0C0C0"
FRAME_PARTS = [["TopLeftCorner", "TopEdge", "TopRightCorner"],
               ["LeftEdge", "Background", "RightEdge"],
               ["BottomLeftCorner", "BottomEdge", "BottomRightCorner"]]


class Look(NamedTuple):
    target: str
    renderer: str
    parts: list


def area(left=(0, 0), top=(0, 0), right=(1, 0), bottom=(1, 0)):
    """Each edge is a share of the window's size and an offset in pixels."""
    edges = {"LeftEdge": left, "TopEdge": top, "RightEdge": right, "BottomEdge": bottom}
    return tag("Area", *(tag("Dim", tag("UnifiedDim", scale=scale, offset=offset, type=edge), type=edge)
                         for edge, (scale, offset) in edges.items()))


def inset(across, down):
    return area((0, across), (0, down), (1, -across), (1, -down))


NOWHERE = area(right=(0, 0), bottom=(0, 0))


def colours(argb):
    return tag("Colours", topLeft=argb, topRight=argb, bottomLeft=argb, bottomRight=argb)


def frame(name, where=None):
    images = (tag("Image", type=part, imageset="component", image=name + part) for row in FRAME_PARTS for part in row)
    return tag("FrameComponent", where or area(), *images)


def picture(name, where, form="CentreAligned"):
    return tag("ImageryComponent", where, tag("Image", imageset="component", image=name),
               tag("VertFormat", type=form), tag("HorzFormat", type=form))


def picture_in(property_name, *tint):
    """The picture that a property of the window names, stretched over it."""
    return tag("ImageryComponent", area(), tag("ImageProperty", name=property_name), *tint,
               tag("VertFormat", type="Stretched"), tag("HorzFormat", type="Stretched"))


def tinted(name, colour, where=None):
    """A stretched picture in a colour: eight digits, or the name of the property that holds them."""
    tint = colours(colour) if colour.isupper() else tag("ColourProperty", name=colour)
    return tag("ImageryComponent", where or area(), tag("Image", imageset="component", image=name), tint,
               tag("VertFormat", type="Stretched"), tag("HorzFormat", type="Stretched"))


def text(where, argb=IVORY, form="CentreAligned"):
    return tag("TextComponent", where, colours(argb), tag("VertFormat", type="CentreAligned"),
               tag("HorzFormat", type=form))


def section(name, *components):
    return tag("ImagerySection", *components, name=name)


def states(names, *sections, tint=None):
    layer = [tag("Section", *([colours(tint)] if tint else []), section=name) for name in sections]
    return [tag("StateImagery", tag("Layer", *layer), name=name) for name in names.split()]


def drawn(names, *components):
    """States that have a section of their own."""
    own = names.split()[0].lower()
    return [section(own, *components), *states(names, own)]


def named_area(name, where):
    return tag("NamedArea", where, name=name)


def child(suffix, look, where, *presets, closed=True):
    """The names of a few automatic children don't end in underscores."""
    return tag("Child", where, *presets, type=f"TaharezLook/{look}", nameSuffix=f"__auto_{suffix}" + "__" * closed)


def own_properties(**initial):
    return [tag("PropertyDefinition", name=name, initialValue=value, redrawOnWrite="true")
            for name, value in initial.items()]


def preset(name, value):
    return tag("Property", name=name, value=value)


def still(*components):
    return [section("all", *components), *states("Enabled Disabled", "all")]


def pressable(section_name, prefix=""):
    return [*states(f"{prefix}Normal", section_name), *states(f"{prefix}Pushed", section_name, tint=PRESSED),
            *states(f"{prefix}Disabled", section_name, tint=GREYED)]


def button(*components, target="CEGUI/PushButton"):
    return Look(target, "Button", [section("all", *components), *pressable("all")])


def toggle(target, off, on):
    return Look(target, "ToggleButton",
                [section("off", *off), section("on", *on), *pressable("off"), *pressable("on", "Selected")])
