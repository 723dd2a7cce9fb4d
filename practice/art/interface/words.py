"""Large words as pictures."""
from draw import Canvas, down, mix
from frames import fading_line
from style import *


def word_mark(words, size, width, height, italic=False, paints=('#fff1cc', GOLD_LIGHT, mix(GOLD, GOLD_DIM, 0.5))):
    """Gold from cream to bronze, a dark edge and a low shadow."""
    c = Canvas(width, height)
    place = dict(x=0, y=0, width=width, height=height, size=size, face=DISPLAY_FACE, bold=True, align='centre', italic=italic,
                 spacing=0 if italic else size * 0.06)
    shade = Canvas(width, height)
    shade.text(words, **place, paint=INK, outline=(INK, size * 0.10))
    c.paste(shade.blurred(size * 0.07), 0, size * 0.04, opacity=0.8)
    c.text(words, **place, paint='#2a1a0a', outline=('#2a1a0a', max(2, size * 0.045)))
    return c.text(words, **place, paint=down(height / 2 - size * 0.42, height / 2 + size * 0.42, *paints)) and c


def class_name(words):
    """The name of a class beside its portrait."""
    c = Canvas(232, 72)
    c.paste(word_mark(words, 36, 232, 60, italic=True), 0, 0)
    return c.paste(fading_line(200, 11), 16, 58)
