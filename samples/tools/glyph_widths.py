"""How wide the client draws a text: FreeType is asked as the client asks it."""

import ctypes
from ctypes import byref, c_int32, c_long, c_uint, c_ulong, c_void_p
from functools import cache

FILE = b"/usr/share/fonts/truetype/wqy/wqy-microhei.ttc"
DESIGN_DPI, DPI = 132, 96
FORCE_AUTOHINT = 1 << 5

freetype = ctypes.CDLL("libfreetype.so.6")
freetype.FT_New_Face.argtypes = c_void_p, ctypes.c_char_p, c_long, c_void_p
freetype.FT_Set_Char_Size.argtypes = c_void_p, c_long, c_long, c_uint, c_uint
freetype.FT_Get_Char_Index.argtypes = c_void_p, c_ulong
freetype.FT_Get_Advance.argtypes = c_void_p, c_uint, c_int32, c_void_p


@cache
def open_face(points):
    library, face = c_void_p(), c_void_p()
    size = 64 * points * DESIGN_DPI // DPI
    if (freetype.FT_Init_FreeType(byref(library)) or freetype.FT_New_Face(library, FILE, 0, byref(face))
            or freetype.FT_Set_Char_Size(face, size, size, DPI, DPI)):
        raise OSError(f"{FILE.decode()} cannot be read")
    return face


@cache
def width_of(character, points):
    character = "0" if character.isdigit() else character  # figures stand in columns
    advance, face = c_long(), open_face(points)
    freetype.FT_Get_Advance(face, freetype.FT_Get_Char_Index(face, ord(character)), FORCE_AUTOHINT, byref(advance))
    return advance.value / 0x10000


def text_width(text, points):
    return sum(width_of(character, points) for character in text)
