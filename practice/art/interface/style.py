"""The style sheet of the interface. Every colour, face, size and distance is named here, once.

Ground: polished walnut. One metal: brass, from cream to bronze, with red enamel between. Other colours are kept
for what lives and what is precious: health, magic, the three kingdoms, jewels."""

import os

# ---- ground, from deep to lit
INK = '#0a0807'              # outlines, the bottom of wells
WELL = '#1f140d'             # fields, slots, everything that lies lower than its board
GROUND = '#452b18'           # boards
RAISED = '#5b3b20'           # title bars, buttons, rows
LIT = '#7b5330'              # the same under the pointer

ENAMEL = '#8c2f22', '#64190f', '#4a100a'    # title bars, from above to below

# ---- the metal
GOLD_LIGHT = '#f7dd98'       # titles, the chosen thing
GOLD = '#dcae5a'             # edges that catch the light
GOLD_DIM = '#b2914e'         # captions                           (C_GOLD_DIM)
GOLD_DEEP = '#8a6434'        # quiet edges
BRONZE = '#6b4a28'           # edges in the shade

# ---- text
TEXT = '#e4dcce'
TEXT_DIM = '#968e82'
HINT = '#807666'
TEXT_ON_GOLD = '#2e1e08'
WARNING = '#e08a7e'
SUCCESS = '#a8d88a'

# ---- what lives
HEALTH = '#c9382c'
MAGIC = '#3a6fd0'
EXPERIENCE = '#d39a22'
KINGDOMS = {                 # cloth, its shade, the device upon it
    'a': ('#a9322a', '#5c1512', '#f3d9a0'),        # Vorhana
    'b': ('#d39a2c', '#84550f', '#4a2608'),        # Kestiv
    'c': ('#2c5fa8', '#142f5e', '#e8e2cf'),        # Ovrin
}
STATS = ('#d0473f', '#d66fb0', '#9a5fd6', '#4f86d8')              # STAT_COLORI

# ---- faces (Debian: fonts-noto-core); the last of each list carries Arabic
TITLE_FACE = 'Noto Serif, Noto Naskh Arabic'       # weight 700, as `font_titolo` asks for
DISPLAY_FACE = 'Noto Serif Display, Noto Naskh Arabic'            # its fine cut, only for large pictures of words
TEXT_FACE = 'Noto Sans, Noto Sans Arabic'

# ---- measures, in pixels of the 1280 x 720 canvas
RADIUS = 4                   # buttons and boards
RADIUS_SMALL = 2             # fields, slots, gauges
GAP_SMALL, GAP, GAP_LARGE = 4, 8, 16
SHADOW = 6                   # reach of the soft shadow round boards before the game

# ---- where the pictures lie that Blender has rendered from ../scenes
HERE = os.path.dirname(os.path.abspath(__file__))
RENDERS = os.path.join(HERE, '..', '..', '..', 'build', 'art')
