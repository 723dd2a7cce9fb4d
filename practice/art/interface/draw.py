"""A drawing surface with short names: cairo for shapes, Pango for text. Positions are pixels from the top-left corner.

A paint is a colour ('#rrggbb'), a colour with opacity (('#rrggbb', 0.5)) or a gradient made by down() or across()."""
import math
import os
import subprocess

import cairo
import gi
import numpy as np
from PIL import Image, ImageFilter

gi.require_version('Pango', '1.0')
gi.require_version('PangoCairo', '1.0')
from gi.repository import Pango, PangoCairo                    # noqa: E402


def rgba(paint):
    colour, opacity = paint if isinstance(paint, tuple) else (paint, 1.0)
    return tuple(int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)) + (opacity,)


def mix(a, b, t):
    """The colour that lies t of the way from a to b."""
    return '#' + ''.join(f'{round(255 * (p + (q - p) * t)):02x}' for p, q in zip(rgba(a)[:3], rgba(b)[:3]))


def down(top, bottom, *paints):
    """Gradient from top to bottom; the paints are spread evenly, or given as (position, paint)."""
    return _gradient(cairo.LinearGradient(0, top, 0, bottom), paints)


def across(left, right, *paints):
    return _gradient(cairo.LinearGradient(left, 0, right, 0), paints)


def round_glow(x, y, radius, *paints):
    return _gradient(cairo.RadialGradient(x, y, 0, x, y, radius), paints)


def _gradient(pattern, paints):
    for i, paint in enumerate(paints):
        placed = isinstance(paint, tuple) and not isinstance(paint[0], str)
        position, paint = paint if placed else (i / (len(paints) - 1), paint)
        pattern.add_color_stop_rgba(position, *rgba(paint))
    return pattern


class Canvas:
    def __init__(self, width, height):
        self.width, self.height = width, height
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, width, height)
        self.pen = cairo.Context(self.surface)

    # ---- shapes: set a path, then fill or line it
    def box(self, x, y, width, height, radius=0):
        if not radius:
            self.pen.rectangle(x, y, width, height)
            return self
        for i, (cx, cy) in enumerate(((x + width - radius, y + radius), (x + width - radius, y + height - radius),
                                      (x + radius, y + height - radius), (x + radius, y + radius))):
            self.pen.arc(cx, cy, radius, (i - 1) * math.pi / 2, i * math.pi / 2)
        self.pen.close_path()
        return self

    def notched_box(self, x, y, width, height, notch):
        """A rectangle whose corners are bitten out by quarter circles."""
        for i, (cx, cy) in enumerate(((x + width, y), (x + width, y + height), (x, y + height), (x, y))):
            start = math.pi + i * math.pi / 2
            self.pen.arc_negative(cx, cy, notch, start, start - math.pi / 2)
        self.pen.close_path()
        return self

    def ball(self, x, y, radius):
        self.pen.new_sub_path()
        self.pen.arc(x, y, radius, 0, math.tau)
        return self

    def arc(self, x, y, radius, start, end):
        """Part of a circle; angles in degrees, clockwise from the right."""
        self.pen.new_sub_path()
        self.pen.arc(x, y, radius, math.radians(start), math.radians(end))
        return self

    def lines(self, *points, closed=True):
        self.pen.move_to(*points[0])
        for point in points[1:]:
            self.pen.line_to(*point)
        if closed:
            self.pen.close_path()
        return self

    def diamond(self, x, y, size):
        return self.lines((x, y - size), (x + size, y), (x, y + size), (x - size, y))

    def choose(self, paint):
        if isinstance(paint, cairo.Pattern):
            self.pen.set_source(paint)
        else:
            self.pen.set_source_rgba(*rgba(paint))

    def fill(self, paint, keep=False):
        self.choose(paint)
        self.pen.fill_preserve() if keep else self.pen.fill()
        return self

    def line(self, paint, width=1.0):
        self.choose(paint)
        self.pen.set_line_width(width)
        self.pen.set_line_join(cairo.LINE_JOIN_ROUND)
        self.pen.set_line_cap(cairo.LINE_CAP_ROUND)
        self.pen.stroke()
        return self

    def edge(self, x, y, width, height, radius, paint, thickness=1):
        """A frame that lies wholly inside the given box, sharp on whole pixels."""
        t = thickness / 2
        return self.box(x + t, y + t, width - thickness, height - thickness, max(0, radius - t)).line(paint, thickness)

    # ---- pictures
    def paste(self, picture, x=0, y=0, width=None, height=None, opacity=1.0):
        """Another canvas, stretched to width x height."""
        self.pen.save()
        self.pen.translate(x, y)
        self.pen.scale((width or picture.width) / picture.width, (height or picture.height) / picture.height)
        self.pen.set_source_surface(picture.surface)
        pattern = self.pen.get_source()
        pattern.set_extend(cairo.EXTEND_PAD)
        shrinks = (width or picture.width) < picture.width
        pattern.set_filter(cairo.FILTER_BEST if shrinks else cairo.FILTER_BILINEAR)
        self.pen.rectangle(0, 0, picture.width, picture.height)
        self.pen.clip()
        self.pen.paint_with_alpha(opacity)
        self.pen.restore()
        return self

    def tile(self, picture, x, y, width, height):
        """Another canvas, repeated to fill width x height."""
        self.pen.save()
        self.pen.translate(x, y)
        self.pen.set_source_surface(picture.surface)
        self.pen.get_source().set_extend(cairo.EXTEND_REPEAT)
        self.pen.get_source().set_filter(cairo.FILTER_NEAREST)
        self.pen.rectangle(0, 0, width, height)
        self.pen.fill()
        self.pen.restore()
        return self

    def nine(self, picture, x, y, width, height, left, top=None, right=None, bottom=None):
        """Nine-patch: corners keep their size, edges stretch one way, the middle both ways."""
        top = left if top is None else top
        right, bottom = left if right is None else right, top if bottom is None else bottom
        def strips(size, wanted, low, high):
            """From where to where each third goes, in the picture and on the canvas."""
            return (0, low, 0, low), (low, size - high, low, wanted - high), (size - high, size, wanted - high, wanted)
        columns, rows = strips(picture.width, width, left, right), strips(picture.height, height, top, bottom)
        for u0, u1, x0, x1 in columns:
            for v0, v1, y0, y1 in rows:
                if x1 > x0 and y1 > y0:
                    self.paste(picture.part(u0, v0, u1 - u0, v1 - v0), x + x0, y + y0, x1 - x0, y1 - y0)
        return self

    def part(self, x, y, width, height):
        piece = Canvas(int(width), int(height))
        piece.pen.set_source_surface(self.surface, -x, -y)
        piece.pen.paint()
        return piece

    # ---- text
    def text(self, words, x, y, width, height=None, size=16, paint='#ffffff', face='Noto Sans', bold=False, italic=False,
             align='left', outline=None, shadow=None, wrap=False, spacing=0, markup=False, cut=False):
        """Text in a box, centred vertically when height is given. outline = (paint, width); returns its height."""
        layout = PangoCairo.create_layout(self.pen)
        font = Pango.FontDescription(face)
        font.set_absolute_size(size * Pango.SCALE)
        font.set_weight(Pango.Weight.BOLD if bold else Pango.Weight.NORMAL)
        font.set_style(Pango.Style.ITALIC if italic else Pango.Style.NORMAL)
        layout.set_font_description(font)
        layout.set_markup(words, -1) if markup else layout.set_text(words, -1)
        if spacing:
            attributes = Pango.AttrList()
            attributes.insert(Pango.attr_letter_spacing_new(int(spacing * Pango.SCALE)))
            layout.set_attributes(attributes)
        layout.set_width(int(width * Pango.SCALE))
        layout.set_alignment({'left': Pango.Alignment.LEFT, 'centre': Pango.Alignment.CENTER,
                              'right': Pango.Alignment.RIGHT}[align])
        if wrap:
            layout.set_wrap(Pango.WrapMode.WORD)
        elif cut:
            layout.set_ellipsize(Pango.EllipsizeMode.END)
        tall = layout.get_pixel_size()[1]
        top = y + ((height - tall) / 2 if height else 0)
        if shadow:
            self.pen.move_to(x + 1, top + 1)
            self.choose(shadow)
            PangoCairo.show_layout(self.pen, layout)
        self.pen.move_to(x, top)
        if outline:
            PangoCairo.layout_path(self.pen, layout)
            self.line(outline[0], outline[1])
            self.pen.move_to(x, top)
        if isinstance(paint, cairo.Pattern):
            PangoCairo.layout_path(self.pen, layout)
            self.fill(paint)
        else:
            self.choose(paint)
            PangoCairo.show_layout(self.pen, layout)
        self.pen.new_path()
        return tall

    # ---- pixels
    def pixels(self):
        """Red, green, blue (not multiplied by opacity) and opacity, as numbers from 0 to 1."""
        self.surface.flush()
        raw = np.frombuffer(self.surface.get_data(), np.uint8).reshape(self.height, self.surface.get_stride() // 4, 4)
        raw = raw[:, :self.width, [2, 1, 0, 3]].astype(np.float32) / 255
        raw[..., :3] /= np.maximum(raw[..., 3:], 1 / 255)
        return np.clip(raw, 0, 1)

    def blurred(self, radius):
        return from_image(to_image(self).filter(ImageFilter.GaussianBlur(radius)))

    def tinted(self, red, green, blue, opacity=1.0):
        """What the toolkit's colour multiplier does: factors above 1 brighten and clip."""
        return from_pixels(self.pixels() * np.array([red, green, blue, opacity], np.float32))

    def before_tint(self, red, green, blue):
        """The picture to store so that it looks like this one AFTER the client's colour multiplier."""
        return self.tinted(1 / red, 1 / green, 1 / blue)

    def smaller(self, factor):
        return from_image(to_image(self).resize((self.width // factor, self.height // factor), Image.BOX))

    def save(self, path):
        os.makedirs(os.path.dirname(path), exist_ok=True)
        picture = to_image(self)
        if path.endswith('.jpg'):
            picture.convert('RGB').save(path, quality=55, progressive=True)                    # many pixels, each less exact
        else:
            picture.save(path, lossless=True, quality=100, method=6)                           # the latter is for WebP


def to_image(canvas):
    return Image.fromarray((canvas.pixels() * 255 + 0.5).astype(np.uint8), 'RGBA')


def from_image(image):
    return from_pixels(np.asarray(image.convert('RGBA'), np.float32) / 255)


def from_pixels(pixels):
    pixels = np.clip(pixels, 0, 1).copy()
    pixels[..., :3] *= pixels[..., 3:]
    height, width = pixels.shape[:2]
    canvas = Canvas(width, height)
    raw = np.ndarray((height, canvas.surface.get_stride() // 4, 4), np.uint8, canvas.surface.get_data())
    raw[:, :width] = (pixels[..., [2, 1, 0, 3]] * 255 + 0.5).astype(np.uint8)
    canvas.surface.mark_dirty()
    return canvas


def load(path):
    return from_image(Image.open(path))


def drawn_by_client(path):
    """A figure as build/play/model_sheet has drawn it on a ground of one colour, which is cut away."""
    pixels = np.asarray(Image.open(path).convert('RGB'), np.float32)
    ground = np.abs(pixels - pixels[0, 0]).max(axis=2) < 3
    outside = ground.copy()                                    # also where it shines through between hair and neck
    for _ in range(4):
        for axis in (0, 1):
            outside &= np.roll(outside, 1, axis) & np.roll(outside, -1, axis)
    outside[0] = ground[0]
    outside[:, 0], outside[:, -1] = ground[:, 0], ground[:, -1]
    while True:                                                # and all that hangs together with it
        wider = outside.copy()
        for axis in (0, 1):
            for step in (1, -1):
                wider |= np.roll(wider, step, axis)
        wider &= ground
        if (wider == outside).all():
            break
        outside = wider
    return from_image(Image.fromarray(np.dstack([pixels, 255.0 * ~outside]).astype(np.uint8), 'RGBA'))


# How many colours are enough, by a part of the name; the largest pictures get by with 256, too
FEW_COLOURS = {'icon/item': 96, 'board_9slice': 48, 'board_base': 16, 'gameoption/sky': 96, 'track/avatar': 128, 'questboard': 256,
               'empire/atlas': 160, 'empire/area_': 128, 'character_signs': 160, 'berry_bush': 256, 'dry_grass': 256, 'palm_leaves': 256,
               'EffettiKalvo/dragon': 256}


def pack(paths):
    """The same pixels in fewer bytes."""
    pictures = [path for path in paths if path.endswith('.png')]
    for path in pictures:
        enough = 256 if os.path.getsize(path) > 150_000 else 0
        colours = next((count for word, count in FEW_COLOURS.items() if word in path), enough)
        if colours:
            subprocess.run(['pngquant', '--force', '--floyd=0.3', '--speed', '1', '--output', path, str(colours), path], check=True)
    for first in range(0, len(pictures), 100):
        subprocess.run(['optipng', '-quiet', '-o2', '-strip', 'all', *pictures[first:first + 100]], check=True)
