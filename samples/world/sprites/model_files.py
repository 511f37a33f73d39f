"""Writes what describes a sprite model: its layers, components and actions."""

import struct
from dataclasses import dataclass
from xml.etree import ElementTree

from xap import ints, text

MOUNT, GLOW = 1, 2  # The types of layers.

# Every action that the game asks for, and what a model without it plays instead.
STAND_INS = {
    "stand1": "stand2 stand3 run jump1 hstand hello happy rest attack1 attacked death",
    "stand3": "standby standby1 defend",
    "run": "fightrun fightdush run1 run2 hrun",
    "attack1": "attack2 criticalatk1 criticalatk2 magic1 anger",
    "magic1": "magic2 magic3 exmagic",
    "attacked": "attacked2 attacked3 surprise cry",
    "death": "death2",
    "jump1": "exjump fightjump",
    "hello": "thank",
    "happy": "dance",
    "rest": "rest1",
}
# A model in a window asks for its actions by the name of its weapon's kind.
WEAPON_PREFIXES = ("dao_", "jiguan_", "san_")


@dataclass
class Action:
    milliseconds: int
    frames: int
    orders: list  # For each direction, the layers from back to front.
    layers: list  # Those that take part.
    box: tuple
    links: list = ()  # (animation, frame) for each frame, unless it has an animation of its own name.


def write(path, content):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(content)


def element(tag, children=(), **attributes):
    made = ElementTree.Element(tag, {name: str(value) for name, value in attributes.items()})
    made.extend(children)
    return made


def write_list(path, elements):
    root = element("data", elements)
    ElementTree.indent(root)
    write(path, ElementTree.tostring(root, encoding="utf-8", xml_declaration=True))


def action_file(action):
    data = ints(8, action.milliseconds, 0, 0, 0xFF, sum(1 << layer for layer in action.layers), 0, action.frames)
    words = [sum(layer << 4 * place for place, layer in enumerate(order)) for order in action.orders]
    for frame in range(action.frames):
        data += struct.pack("<if8I", action.milliseconds // action.frames, frame / action.frames, *words)
    data += ints(len(action.links) > 0) + b"".join(text(name) + ints(frame) for name, frame in action.links)
    return data + ints(*action.box) * 8


def write_actions(folder, actions):
    stand_in = {name: other for other, names in STAND_INS.items() for name in names.split()}

    def defined_as(name):
        return name if name in actions else defined_as(stand_in[name])

    for name, action in actions.items():
        write(folder / "action" / f"{name}.act", action_file(action))
    write_list(folder / "action/action.lmx",
               [element("action", name=name) for name in actions]
               + [element("action", name=name, ref=defined_as(name)) for name in stand_in if name not in actions]
               + [element("action", name=prefix + name, ref=defined_as(name))
                  for prefix in WEAPON_PREFIXES for name in {**actions, **stand_in}])


def write_layers(folder, layers, types, links, mount_heights):
    """`layers` names the components of each layer; `links` those that show another's pictures."""
    write_list(folder / "layerdef.lmx", [element("layer", id=number, name=layer, des=layer, type=types.get(layer, 0))
                                         for number, layer in enumerate(layers, 1)])
    for layer, components in layers.items():
        write_list(folder / layer / f"{layer}.lmx",
                   [element(layer, name=name, linkname=links.get(name, "")) for name in components])
    if mount_heights:
        write_list(folder / "horseheight.lmx",
                   [element("horse", name=name, height=height) for name, height in mount_heights.items()])


def announcement(name, description, height, half_width):
    return element("model", name=name, des=description, titlepos=height, efctPosY=-height // 2, blx=-half_width,
                   brx=half_width)
