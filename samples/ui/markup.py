"""Writes the GUI's XML files."""

from xml.etree import ElementTree


def tag(name, /, *children, **attributes):
    element = ElementTree.Element(name, {key: str(value) for key, value in attributes.items()})
    element.extend(children)
    return element


def write_xml(path, root):
    ElementTree.indent(root)
    path.parent.mkdir(parents=True, exist_ok=True)
    ElementTree.ElementTree(root).write(path, encoding="UTF-8", xml_declaration=True)
