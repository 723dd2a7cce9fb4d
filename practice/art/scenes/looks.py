"""What things are made of, and the air between them and the eye.

Every material is named here once; material('stone') makes it when it is first used. Those of a landscape fade into the
haze of the air that breathe() chose: haze in the material costs nothing and has no noise, a real volume has both."""
from dataclasses import dataclass, field

import bpy

CANDLE = (1.0, 0.52, 0.18)


@dataclass
class Air:
    """Time of day and season. The camera looks along y; colours are linear light."""
    haze: list                            # its colour towards the sun, beside it and away from it, as (share, colour)
    sky: list                             # from the horizon up, as (height, colour)
    clouds: list                          # the same for their lit sides
    lights: list = field(default_factory=list)                 # sun, moon or open sky: (direction, strength, colour, softness)
    sun_at: float = 0.16                  # where the sun stands, -1 left .. 1 right
    reach: float = 640.0                  # metres until the haze has taken two thirds
    mist: float = 0.6                     # how thick it lies over water
    cover: float = 0.75                   # how much the clouds hide
    window_light: float = 6.5
    grass: tuple = ((0.050, 0.066, 0.028), (0.085, 0.105, 0.040))
    rock: tuple = (0.085, 0.075, 0.072)
    needles: tuple = (0.020, 0.034, 0.021)
    leaves: tuple = ((0.055, 0.11, 0.018), (0.10, 0.17, 0.03), (0.15, 0.21, 0.04))           # every leaf has its own
    spires: tuple = ((0.085, 0.125, 0.185), (0.050, 0.075, 0.120))
    cloth: tuple = (0.62, 0.045, 0.030)   # of the banners, and what is laid into the terrace
    flames: float = 3.2                   # how brightly fire burns
    paint: float = 0.62                   # how bright the game's models are
    snow: float = 0.0                     # on their roofs


air = None


def breathe(chosen):
    global air
    air = chosen


def forget():
    """A new scene has none of the old materials."""
    made.clear()


# ---------------------------------------------------------------- shader trees

class Nodes:
    """A short way to write shader trees: nodes.add('Math', {0: a, 1: 2.0}, operation='ADD')."""

    def __init__(self, tree):
        self.tree = tree
        tree.nodes.clear()

    def add(self, kind, inputs=None, **settings):
        node = self.tree.nodes.new('ShaderNode' + kind)
        for name, value in settings.items():
            setattr(node, name, value)
        for key, value in (inputs or {}).items():
            if isinstance(value, bpy.types.NodeSocket):
                self.tree.links.new(value, node.inputs[key])
            else:
                node.inputs[key].default_value = value
        return node

    def math(self, operation, a, b=0.0, clamp=False):
        return self.add('Math', {0: a, 1: b}, operation=operation, use_clamp=clamp).outputs[0]

    def ramp(self, value, stops):
        """A colour by a number; stops = [(number, colour)]."""
        node = self.add('ValToRGB', {0: value})
        elements = node.color_ramp.elements
        while len(elements) < len(stops):
            elements.new(0.5)
        for element, (position, colour) in zip(elements, stops):
            element.position, element.color = position, (*colour, 1)
        return node.outputs[0]

    def times(self, a, b):
        return self.add('MixRGB', {0: 1.0, 1: a, 2: b}, blend_type='MULTIPLY').outputs[0]

    def noise(self, place, scale, detail=5.0):
        return self.add('TexNoise', {0: place, 'Scale': scale, 'Detail': detail}).outputs[0]

    def axis(self, vector, number):
        return self.add('SeparateXYZ', {0: vector}).outputs[number]

    def position(self):
        return self.add('NewGeometry').outputs['Position']


def with_haze(n, shader, mist):
    """Mixes a surface with haze by its distance from the camera, and with mist that lies low over the water."""
    distance = n.add('CameraData').outputs['View Distance']
    clear = n.math('MAXIMUM', n.math('SUBTRACT', distance, 25.0), 0.0)                        # the foreground keeps its darks
    far = n.math('SUBTRACT', 1.0, n.math('EXPONENT', n.math('DIVIDE', clear, -air.reach)))
    low = n.math('EXPONENT', n.math('DIVIDE', n.math('MAXIMUM', n.axis(n.position(), 2), 0.0), -3.2))
    near = n.math('SUBTRACT', 1.0, n.math('EXPONENT', n.math('DIVIDE', distance, -130.0)))
    veil = n.math('MULTIPLY', n.math('MULTIPLY', low, near), mist)
    aside = n.math('ABSOLUTE', n.math('ADD', n.axis(n.add('NewGeometry').outputs['Incoming'], 0), air.sun_at))
    haze = n.add('Emission', {0: n.ramp(aside, air.haze)}).outputs[0]
    return n.add('MixShader', {0: n.math('MAXIMUM', far, veil, clamp=True), 1: shader, 2: haze}).outputs[0]


# ---------------------------------------------------------------- surfaces

def plain(colour):
    return lambda n: n.add('BsdfDiffuse', {0: (*colour, 1)}).outputs[0]


def courses(light, dark, joint, length, height, offset=0.5, gap=0.02, depth=0.03):
    """Bricks, stones, tiles or planks, measured in metres."""
    def build(n):
        place = n.add('UVMap').outputs[0]
        pieces = n.add('TexBrick', {0: place, 1: (*light, 1), 2: (*dark, 1), 3: (*joint, 1), 4: 1.0, 5: gap, 6: 0.4, 7: 0.0,
                                    8: length, 9: height}, offset=offset)
        grain = n.ramp(n.noise(n.position(), 2.6, 8.0), [(0.3, (0.55,) * 3), (0.7, (1.25,) * 3)])
        relief = n.add('Bump', {'Strength': 0.8, 'Distance': depth,
                                'Height': n.math('SUBTRACT', 1.0, pieces.outputs[1])}).outputs[0]
        return n.add('BsdfDiffuse', {0: n.times(pieces.outputs[0], grain), 2: relief}).outputs[0]
    return build


def grained(light, dark, stretch):
    """Wood or plaster: one colour with a soft grain, drawn out along the face."""
    def build(n):
        place = n.add('Mapping', {0: n.add('UVMap').outputs[0], 'Scale': (*stretch, 1.0)}).outputs[0]
        return n.add('BsdfDiffuse', {0: n.ramp(n.noise(place, 1.0, 6.0), [(0.3, dark), (0.7, light)])}).outputs[0]
    return build


def window(n):
    """Leaded panes with a candle behind them."""
    panes = n.add('TexBrick', {0: n.add('UVMap').outputs[0], 1: (0.95, 0.38, 0.062, 1), 2: (0.80, 0.27, 0.035, 1),
                               3: (0.05, 0.02, 0.01, 1), 4: 1.0, 5: 0.018, 6: 0.1, 7: 0.0, 8: 0.20, 9: 0.20}, offset=0.0).outputs[0]
    return n.add('Emission', {0: panes, 1: air.window_light}).outputs[0]


def painted(name, picture, lit):
    """A model of the game with its own picture. If its corners are lit, those that are half clear belong to panes and lamps."""
    if name not in made:
        made[name] = new_material(name)
        n = Nodes(made[name].node_tree)
        light = n.add('VertexColor', layer_name='Col')
        colour = n.times(n.add('TexImage', image=picture).outputs[0], (*(air.paint,) * 3, 1))
        colour = n.times(colour, light.outputs[0]) if lit else colour
        up = n.ramp(n.axis(n.add('NewGeometry').outputs['Normal'], 2), [(0.25, (0,) * 3), (0.45, (air.snow,) * 3)])
        surface = n.add('BsdfDiffuse', {0: n.add('MixRGB', {0: up, 1: colour, 2: (0.62, 0.65, 0.72, 1)}).outputs[0]}).outputs[0]
        pane = n.times(n.ramp(colour, [(0.02, (0.25, 0.08, 0.01)), (0.14, (1.0, 0.42, 0.08))]), (1, 1, 1, 1))
        glow = n.add('Emission', {0: pane, 1: air.window_light}).outputs[0]
        shines = n.math('LESS_THAN', light.outputs['Alpha'], 0.75 if lit and air.window_light else -1.0)
        n.add('OutputMaterial', {0: with_haze(n, n.add('MixShader', {0: shines, 1: surface, 2: glow}).outputs[0], air.mist)})
    return made[name]


def ground(n):
    """Grass where the land is flat, rock where it is steep."""
    steep = n.axis(n.add('NewGeometry').outputs['Normal'], 2)
    grain = n.noise(n.position(), 0.35, 6.0)
    ragged = n.math('ADD', steep, n.math('MULTIPLY', n.math('SUBTRACT', grain, 0.5), 0.35))
    cracks = n.noise(n.add('Mapping', {0: n.position(), 'Scale': (1.0, 1.0, 2.6)}).outputs[0], 0.42, 9.0)
    depth = n.ramp(cracks, [(0.34, (0.42,) * 3), (0.62, (1.25,) * 3)])
    relief = n.add('Bump', {'Strength': 0.9, 'Distance': 1.3, 'Height': cracks}).outputs[0]
    colour = n.ramp(ragged, [(0.66, air.rock), (0.80, air.grass[0]), (0.97, air.grass[1])])
    return n.add('BsdfDiffuse', {0: n.times(colour, depth), 2: relief}).outputs[0]


def peaks(n):
    """Rock with snow on its heights, less of it where it is steep."""
    height, steep = n.axis(n.position(), 2), n.axis(n.add('NewGeometry').outputs['Normal'], 2)
    ragged = n.math('ADD', height, n.math('MULTIPLY', n.math('SUBTRACT', n.noise(n.position(), 0.030, 8.0), 0.5), 120.0))
    lies = n.math('ADD', n.math('DIVIDE', ragged, 160.0), n.math('MULTIPLY', n.math('SUBTRACT', steep, 0.80), 1.3))
    low = n.ramp(n.noise(n.position(), 0.05, 8.0), [(0.3, air.rock), (0.7, air.grass[0])])
    share = n.ramp(lies, [(0.40, (0, 0, 0)), (0.52, (1, 1, 1))])
    relief = n.add('Bump', {'Strength': 1.0, 'Distance': 16.0, 'Height': n.noise(n.position(), 0.035, 9.0)}).outputs[0]
    colour = n.add('MixRGB', {0: share, 1: low, 2: (0.74, 0.76, 0.82, 1)}).outputs[0]
    return n.add('BsdfDiffuse', {0: colour, 2: relief}).outputs[0]


def trodden_ground(n):
    """Grass with a path of earth where the mesh is painted."""
    blotches = n.noise(n.position(), 0.45)
    grass = n.ramp(blotches, [(0.3, air.grass[0]), (0.7, air.grass[1])])
    grit = n.noise(n.position(), 5.0, 6.0)
    earth = n.ramp(grit, [(0.3, (0.115, 0.078, 0.044)), (0.7, (0.235, 0.170, 0.105))])
    worn = n.math('ADD', n.add('VertexColor', layer_name='path').outputs[0], n.math('MULTIPLY', n.math('SUBTRACT', grit, 0.5), 0.9))
    share = n.ramp(worn, [(0.42, (0, 0, 0)), (0.60, (1, 1, 1))])
    return n.add('BsdfDiffuse', {0: n.add('MixRGB', {0: share, 1: grass, 2: earth}).outputs[0]}).outputs[0]


def water(n):
    """Dark water with long, low waves."""
    place = n.add('Mapping', {0: n.position(), 'Scale': (0.35, 1.1, 1.0)}).outputs[0]
    relief = n.add('Bump', {'Strength': 0.10, 'Distance': 0.35, 'Height': n.noise(place, 1.0, 3.0)}).outputs[0]
    mirror = n.add('BsdfGlossy', {0: (0.72, 0.74, 0.80, 1), 1: 0.045, 2: relief}).outputs[0]
    deep = n.add('BsdfDiffuse', {0: (0.010, 0.018, 0.026, 1)}).outputs[0]
    facing = n.add('LayerWeight', {0: 0.30, 1: relief}).outputs['Fresnel']
    return n.add('MixShader', {0: facing, 1: deep, 2: mirror}).outputs[0]


def leaf(*colours):
    """Light shines through. Every plant keeps to a part of the colours, and every leaf has its own."""
    def build(n):
        plant, single = n.add('ObjectInfo').outputs['Random'], n.add('NewGeometry').outputs['Random Per Island']
        number = n.math('ADD', n.math('MULTIPLY', plant, 0.5), n.math('MULTIPLY', single, 0.5))
        own = n.ramp(number, list(zip((i / (len(colours) - 1) for i in range(len(colours))), colours)))
        front, through = n.add('BsdfDiffuse', {0: own}).outputs[0], n.add('BsdfTranslucent', {0: own}).outputs[0]
        return n.add('MixShader', {0: 0.45, 1: front, 2: through}).outputs[0]
    return build


def bark(n):
    """Ridges that run upwards, with patches of moss."""
    place = n.add('TexCoord').outputs['Object']
    ridges = n.noise(n.add('Mapping', {0: place, 'Scale': (13.0, 13.0, 1.7)}).outputs[0], 1.0, 7.0)
    moss = n.ramp(n.noise(place, 1.6, 5.0), [(0.50, (0, 0, 0)), (0.68, (0.55,) * 3)])
    wood = n.ramp(ridges, [(0.36, (0.018, 0.011, 0.008)), (0.52, (0.085, 0.055, 0.037)), (0.70, (0.21, 0.15, 0.105))])
    relief = n.add('Bump', {'Strength': 1.0, 'Distance': 0.06, 'Height': ridges}).outputs[0]
    return n.add('BsdfDiffuse', {0: n.add('MixRGB', {0: moss, 1: wood, 2: (0.075, 0.085, 0.022, 1)}).outputs[0], 2: relief}).outputs[0]


def flame(n):
    """Yellow below and red above."""
    height = n.axis(n.add('TexCoord').outputs['Generated'], 2)
    colour = n.ramp(height, [(0.0, (1.0, 0.55, 0.12)), (0.45, (1.0, 0.30, 0.04)), (1.0, (0.50, 0.05, 0.01))])
    return n.add('Emission', {0: colour, 1: air.flames}).outputs[0]


def veil(low, high, strength):
    """Air that glows: bright where one looks through much of it, so that it has no edge, and fading towards its tip. It adds its light
    to what lies behind it."""
    def build(n):
        height = n.axis(n.add('TexCoord').outputs['Generated'], 2)
        depth = n.math('SUBTRACT', 1.0, n.add('LayerWeight', {0: 0.5}).outputs['Facing'])
        fades = n.ramp(height, [(0.0, (0.15,) * 3), (0.16, (1.0,) * 3), (0.60, (0.90,) * 3), (1.0, (0.25,) * 3)])
        streaks = n.noise(n.add('Mapping', {0: n.position(), 'Scale': (9.0, 9.0, 3.0)}).outputs[0], 1.0, 3.0)
        thick = n.math('MULTIPLY', n.math('POWER', depth, 2.6), n.math('MULTIPLY', fades, n.math('ADD', 0.35, n.math('MULTIPLY', streaks, 1.3))))
        glow = n.add('Emission', {0: n.ramp(height, [(0.0, low), (0.75, high)]), 1: n.math('MULTIPLY', thick, strength * air.flames)})
        return n.add('AddShader', {0: glow.outputs[0], 1: n.add('BsdfTransparent').outputs[0]}).outputs[0]
    return build


def charred(n):
    """A bough that burns from its upper end."""
    burnt = n.ramp(n.axis(n.add('TexCoord').outputs['Generated'], 2), [(0.30, (0,) * 3), (0.62, (1,) * 3)])
    return n.add('MixShader', {0: burnt, 1: bark(n), 2: embers(n)}).outputs[0]


def embers(n):
    """Black crusts, and between them what still burns."""
    cracks = n.noise(n.position(), 16.0, 3.0)
    return n.add('Emission', {0: n.ramp(cracks, [(0.36, (1.0, 0.36, 0.05)), (0.47, (0.75, 0.09, 0.008)), (0.60, (0.025, 0.010, 0.008))]),
                              1: air.flames}).outputs[0]


def shining(colour, metal=0.0, rough=0.35, glow=0.0):
    """Things held in the hand."""
    return lambda n: n.add('BsdfPrincipled', {'Base Color': (*colour, 1), 'Metallic': metal, 'Roughness': rough,
                                              'Emission': (*colour, 1), 'Emission Strength': glow}).outputs[0]


def seasonal(surface):
    """Chosen when it is first used: by then the air is known."""
    return lambda n: surface()(n)


LANDSCAPE = {                             # name: (surface, mist that lies before it)
    'stone': (courses((0.20, 0.18, 0.165), (0.10, 0.092, 0.088), (0.045, 0.040, 0.038), 0.62, 0.31), None),
    'flagstone': (courses((0.28, 0.235, 0.195), (0.17, 0.142, 0.125), (0.050, 0.040, 0.034), 0.95, 0.60, gap=0.012), None),
    'plaster': (grained((0.56, 0.47, 0.33), (0.36, 0.29, 0.20), (0.8, 0.8)), None),
    'timber': (grained((0.105, 0.058, 0.030), (0.042, 0.024, 0.014), (0.7, 14.0)), None),
    'cut wood': (grained((0.46, 0.30, 0.15), (0.30, 0.18, 0.08), (7.0, 7.0)), None),
    'field stone': (grained((0.20, 0.185, 0.17), (0.085, 0.080, 0.078), (2.2, 2.2)), None),
    'planks': (courses((0.16, 0.088, 0.043), (0.085, 0.045, 0.022), (0.02, 0.012, 0.008), 1.9, 0.19, gap=0.010, depth=0.015), None),
    'castle': (courses((0.46, 0.41, 0.36), (0.27, 0.24, 0.22), (0.13, 0.11, 0.10), 0.95, 0.42, depth=0.05), None),
    'trim': (grained((0.52, 0.47, 0.41), (0.34, 0.30, 0.27), (0.8, 0.8)), None),
    'road': (grained((0.40, 0.33, 0.25), (0.25, 0.20, 0.15), (1.4, 1.4)), None),
    'slates': (seasonal(lambda: courses(*air.spires, (0.020, 0.026, 0.036), 0.34, 0.42, gap=0.02)), None),
    'banner': (seasonal(lambda: plain(air.cloth)), None),
    'inlay': (seasonal(lambda: grained(*(tuple(share * c for c in air.cloth) for share in (0.34, 0.14)), (3.0, 3.0))), None),
    'window': (window, None),
    'ground': (ground, None),
    'meadow': (trodden_ground, 0),
    'peaks': (peaks, 0),
    'water': (water, 0.42),
    'needles': (seasonal(lambda: plain(air.needles)), None),
    'bark': (bark, 0),
    'leaves': (seasonal(lambda: leaf(*air.leaves)), 0),
    'blades': (seasonal(lambda: leaf(*(tuple(share * c for c in air.grass[1]) for share in (1.3, 2.2)))), 0),
}
NEAR = {                                  # no haze lies before these
    'lamp': lambda n: n.add('Emission', {0: (*CANDLE, 1), 1: 1.4}).outputs[0],
    'flame': flame,
    'outer flame': veil((1.0, 0.20, 0.018), (0.90, 0.065, 0.004), 0.88),
    'inner flame': veil((1.0, 0.36, 0.050), (1.0, 0.20, 0.018), 0.42),
    'heart of fire': veil((1.0, 0.66, 0.20), (1.0, 0.46, 0.09), 0.26),
    'embers': embers,
    'charred': charred,
    'brass': plain((0.50, 0.29, 0.085)),
}
made = {}


def new_material(name):
    """Haze shines, but lights nothing: rays sent to look for it would be missing for the sun."""
    new = bpy.data.materials.new(name)
    new.use_nodes = True
    new.cycles.sample_as_light = False
    return new


def material(look):
    """By name from the tables above, or a surface function of its own."""
    if look not in made:
        made[look] = new_material(look if isinstance(look, str) else 'own')
        n = Nodes(made[look].node_tree)
        if look in LANDSCAPE:
            build, mist = LANDSCAPE[look]
            shader = with_haze(n, build(n), air.mist if mist is None else mist)
        else:
            shader = NEAR[look](n) if look in NEAR else look(n)
        n.add('OutputMaterial', {0: shader})
    return made[look]


# ---------------------------------------------------------------- sky

def sky(strength=1.0):
    """Colour by height, lower where the sun went down, and thin clouds lit from below."""
    world = bpy.data.worlds.new('sky')
    bpy.context.scene.world = world
    world.use_nodes = True
    world.cycles.sampling_method, world.cycles.sample_map_resolution = 'MANUAL', 256
    n = Nodes(world.node_tree)
    direction = n.add('TexCoord').outputs['Generated']
    aside = n.math('ABSOLUTE', n.math('SUBTRACT', n.axis(direction, 0), air.sun_at))
    height = n.math('ADD', n.axis(direction, 2), n.math('MULTIPLY', aside, 0.13))
    drawn_out = n.add('Mapping', {0: direction, 'Scale': (1.5, 1.5, 11.0)}).outputs[0]
    wisps = n.add('TexNoise', {0: drawn_out, 'Scale': 1.9, 'Detail': 9.0, 'Roughness': 0.58, 'Distortion': 0.5}).outputs[0]
    cover = n.math('MULTIPLY', n.math('MULTIPLY', n.math('SUBTRACT', wisps, 0.50), 3.6, clamp=True), air.cover)
    colour = n.add('MixRGB', {0: cover, 1: n.ramp(height, air.sky), 2: n.ramp(height, air.clouds)}).outputs[0]
    n.add('OutputWorld', {0: n.add('Background', {0: colour, 1: strength}).outputs[0]})
