"""Rewrites the GUI files below a folder in the form of the library's version 0.7."""

import sys
import xml.etree.ElementTree as XML
from pathlib import Path

OLD_VALUES = {
    "Area": "UnifiedAreaRect",
    "MinSize": "UnifiedMinSize",
    "MaxSize": "UnifiedMaxSize",
    "Position": "UnifiedPosition",
    "Size": "UnifiedSize",
    "MouseAutoRepeatEnabled": "MouseButtonDownAutoRepeat",
    "Caret": "Carat",
    "CEGUI/ToggleButton": "CEGUI/Checkbox",
    "CEGUICoreWindowRendererSet": "CEGUIFalagardWRBase",
    "true": "True",
    "false": "False",
}
OLD_FORMATTING = {
    ("HorzFormatting", "CentreAligned"): "HorzCentred",
    ("HorzFormatting", "Justified"): "HorzJustified",
    ("HorzFormatting", "WordWrapCentreAligned"): "WordWrapCentred",
    ("VertFormatting", "CentreAligned"): "VertCentred",
}
SET = "TaharezLook"


def nest_operator(element):
    """OperatorDim { X, Y } was X { DimOperator { Y } }, which can't say everything."""
    if element.tag != "OperatorDim" or element[0].tag == "OperatorDim":
        return element
    left, right = element
    XML.SubElement(left, "DimOperator", element.attrib).append(right)
    return left


def rewrite(element, is_look):
    element[:] = [nest_operator(child) for child in element]
    for child in element:
        rewrite(child, is_look)

    values = element.attrib
    if is_look and element.tag in ("Image", "ImageDim") and "name" in values:
        values["imageset"], values["image"] = values.pop("name").split("/")
    for new, old in (("component", "type"), ("namePath", "nameSuffix")):
        if new in values:
            values[old] = values.pop(new).replace("/", "")
    if formatting := OLD_FORMATTING.get((values.get("name"), values.get("value"))):
        values["value"] = formatting
    names_a_type = values.get("name", "").endswith("Type")
    for name, value in values.items():
        if name in ("value", "initialValue") and value.startswith(SET + "/") and not names_a_type:
            value = f"set:{SET} image:{value.split('/')[1]}"
        values[name] = OLD_VALUES.get(value, value).replace("Core/", "Falagard/")
    if not is_look:
        element.attrib = {name[0].upper() + name[1:]: value for name, value in values.items()}


for path in Path(sys.argv[1]).rglob("*"):
    if path.suffix in (".scheme", ".imageset", ".font", ".looknfeel", ".layout"):
        tree = XML.parse(path)
        tree.getroot().attrib.pop("version", None)
        rewrite(tree.getroot(), path.suffix == ".looknfeel")
        tree.write(path, encoding="UTF-8")
