"""The colours and the small arithmetic that pictures may use in ${...}."""
import random as _random
from math import atan2, cos, degrees, pi, radians, sin, sqrt

felt, felt_dark, felt_light = "#17705F", "#0D4A40", "#22897A"
walnut, walnut_dark, walnut_light = "#4A2A18", "#2A160B", "#7A4A2A"
brass, brass_dark, brass_light = "#E3B65B", "#8F6424", "#FBE7AE"
night, panel = "#0C141B", "#14202B"
amber, amber_dark, amber_ink = "#F6C453", "#E08E1B", "#2B1B05"
slate, refusal = "#2E4354", "#C8493B"
amber_light, amber_edge = "#FBD577", "#9A5A0C"
text, quiet = "#F4EFE3", "#9FB0B8"
face = "WenQuanYi Micro Hei"

# Buttons, from the rim down to the edge on which they stand. Dialogs that need no pictures have these colours, too: see
# src/host/NativeUi.cpp.
buttons = {"main": (amber_light, amber, amber_dark, amber_edge), "plain": ("#45617A", "#375065", "#2A3D4D", "#17232D"),
           "refuse": ("#E2705F", refusal, "#A5362A", "#641D15")}

# What the sixteen balls look like; 9 to 15 are the striped ones.
balls = ["#F6F1E4"] + ["#EBB21F", "#1F4FB4", "#CB2F28", "#5B2C87", "#E8701E", "#12754A", "#7E1D24", "#16181B"] + [
    "#EBB21F", "#1F4FB4", "#CB2F28", "#5B2C87", "#E8701E", "#12754A", "#7E1D24"]

# Qualities of parts, cues and cards: white, green, blue, purple, orange.
qualities = ["", "#C9D3D8", "#4FB36A", "#3F8FE0", "#9A5BE0", "#F08A2C"]


def mix(one, other, share=0.5):
    """A colour on the way from one to the other."""
    pairs = zip(*([int(colour[i:i + 2], 16) for i in (1, 3, 5)] for colour in (one, other)))
    return "#" + "".join(f"{round(a + (b - a) * share):02X}" for a, b in pairs)


def light(colour, share=0.3):
    return mix(colour, "#FFFFFF", share)


def dark(colour, share=0.3):
    return mix(colour, "#000000", share)


def button(kind, down=0):
    """What the picture of a button is told; a pressed one lies two pixels lower, and is a shade darker."""
    top, fill, low, edge = buttons[kind]
    if down:
        top, fill, low, edge = mix(fill, low, .4), mix(fill, low, .8), dark(low, .12), dark(edge, .2)
    return f"top={top} fill={fill} low={low} edge={edge} down={down}"


def round_buttons(kind, icons):
    """The lines of round buttons with icons, each with its pressed picture."""
    return "".join(f"btn_{icon} icon={icon} ink={text} {button(kind)}\n"
                   f"btn_{icon}_pressed icon={icon} ink={brass_light} {button(kind, 2)}\n" for icon in icons.split())


def each(template, values):
    """The template once for every value; {} stands for it, {0} and {1} for the members of a pair."""
    return "".join(template.format(*(v if isinstance(v, tuple) else (v,))) for v in values)


def scatter(count, seed=1):
    """Points strewn over the unit square, the same ones every time."""
    dice = _random.Random(seed)
    return [(dice.random(), dice.random()) for _ in range(count)]


def cap(lon, lat, radius, steps=40):
    """The edge of a round spot on a ball, as directions from its middle; all angles in degrees."""
    a, b, r = radians(lon), radians(lat), radians(radius)
    for i in range(steps):
        t = 2 * pi * i / steps
        x, y, z = sin(r) * cos(t), sin(r) * sin(t), cos(r)
        y, z = y * cos(b) + z * sin(b), z * cos(b) - y * sin(b)
        yield x * cos(a) + z * sin(a), y, z * cos(a) - x * sin(a)


def path(points):
    return "M" + "L".join(f"{x:.2f} {y:.2f}" for x, y in points) + "Z"


def skin_row(lat):
    """Where a latitude lies on a ball's skin: rows near the equator are wider, as the ball shader reads them."""
    t = lat / 180 + .5
    return 128 * t * t * (3 - 2 * t)


def skin_spot(lon, lat, radius):
    """A round spot on the flat skin of a ball, 256 x 128, of which column 128 faces the player."""
    return path((128 + 256 * (lon + (degrees(atan2(x, z)) - lon + 180) % 360 - 180) / 360, skin_row(degrees(atan2(y, sqrt(x * x + z * z)))))
                for x, y, z in cap(lon, lat, radius))


def ball_spot(lon, lat, radius):
    """The same spot as seen on a ball of radius 1."""
    return path((x, y) for x, y, z in cap(lon, lat, radius) if z > 0)


def ball_band(lat, pitch):
    """The stripe of a ball whose top leans towards the player, reaching beyond its sides."""
    edge = {side: [(sin(radians(a)), side * sin(radians(lat)) * cos(radians(pitch)) + cos(radians(lat)) * cos(radians(a)) * sin(radians(pitch)))
                   for a in range(-90, 91, 6)] for side in (-1, 1)}
    ends = [[(-1.3, edge[s][0][1]), *((x * cos(radians(lat)), y) for x, y in edge[s]), (1.3, edge[s][-1][1])] for s in (-1, 1)]
    return path(ends[0] + ends[1][::-1])


# The thirteen cues, in the order of their pictures: butt, wrap, inlay, ornament of the inlay.
cues = [None,
        ("#C58A48", "#5F4128", "#F6E6C4", "diamond"), ("#7C4A26", "#2C4A3C", "#E3B65B", "leaf"),
        ("#9FB2BA", "#2F5266", "#FFFFFF", "snow"), ("#4B4139", "#17181A", "#A9B6BC", "diamond"),
        ("#A9713E", "#47301F", "#EBCB96", "patch"), ("#434B53", "#1C2126", "#8FA3B0", "patch"),
        ("#2F6FA5", "#E8EEF2", "#EAF7FF", "cloud"), ("#A32C2C", "#F3E3CC", "#FFD493", "feather"),
        ("#274A3E", "#10201B", "#D5E6D3", "peak"), ("#6A371C", "#1F1310", "#F0A64B", "peak"),
        ("#0E5E68", "#0A2C33", "#EDC14B", "leaf"), ("#17191D", "#3A0F14", "#EDC14B", "crown"),
        ("#79C3BC", "#F3FAF6", "#EDC14B", "cloud")]

_shapes = {
    "diamond": "M-7 0L0 -5.5L7 0L0 5.5Z", "peak": "M-9 8L-1 -7L2 -2L4 -5L9 8Z", "patch": "M-9 -16H0V0H-9ZM0 0H9V16H0Z",
    "leaf": "M-9 0Q0 -8 9 0Q0 8 -9 0Z", "feather": "M-8 -12L2 0L-8 12H-3L7 0L-3 -12Z",
    "crown": "M-8 0L0 -8L8 0L0 8ZM-11 -9L-8 -12L-5 -9L-8 -6ZM-11 9L-8 12L-5 9L-8 6Z",
    "snow": "M-1 -8H1V-2.7L5.7 -5.4L6.7 -3.7L2 -1H8V1H2L6.7 3.7L5.7 5.4L1 2.7V8H-1V2.7L-5.7 5.4L-6.7 3.7L-2 1H-8V-1H-2L-6.7 -3.7L-5.7 -5.4L-1 -2.7Z",
    "cloud": "M-9 4A4 4 0 0 1 -5 -2A5.5 5.5 0 0 1 5 -3A3.6 3.6 0 0 1 9 4Z"}


def inlay(kind, start, end):
    """A row of ornaments along the middle of a cue."""
    count = max(1, round((end - start) / 21))
    step = (end - start) / count
    return "".join(f'<path d="{_shapes[kind]}" transform="translate({start + step * (i + .5):.1f} 0)"/>' for i in range(count))


def taper(x):
    """Half the thickness of a cue, from its butt at 0 to its tip at 956."""
    return 17 - 9 * x / 956


def tube(start, end, bulge=0):
    a, b = taper(start) + bulge, taper(end) + bulge
    return f"M{start} {-a:.2f}L{end} {-b:.2f}V{b:.2f}L{start} {a:.2f}Z"


# What the parts of a cue are made of: butt cap, butt, joint, shaft, ferrule, tip; five qualities each.
materials = [None,
             ["#6D7175", "#D9A441", "#BFCBD3", "#B79AE8", "#4D3F45"], ["#A8794A", "#D3A566", "#6B4226", "#5A1F2E", "#211C1F"],
             ["#7B7F83", "#C9823C", "#BFCBD3", "#B79AE8", "#F0BE3C"], ["#D9B27A", "#EBD9B4", "#E2B878", "#3A4048", "#E86A3A"],
             ["#E9E4D6", "#3E3228", "#CFEDE2", "#BFD9FF", "#F2A65A"], ["#8A6A48", "#A5532F", "#2F63A0", "#6A3FA0", "#C43C2E"]]

# The faces of most animals.
oval = "M13 54C13 32 28 21 48 21S83 32 83 54S69 86 48 86S13 76 13 54Z"
cheeky = "M10 56C12 32 28 24 48 24S84 32 86 56C86 66 78 70 72 76C64 84 56 88 48 88S32 84 24 76C18 70 10 66 10 56Z"

# Ever larger piles: where each piece lies (x, y, size), the farthest first.
piles = [None, [(0, 2, 1)], [(-13, -4, .74), (13, 7, .78)], [(0, -14, .66), (-17, 9, .7), (17, 10, .7)],
         [(-14, -15, .6), (14, -15, .6), (-18, 10, .64), (18, 10, .64), (0, 16, .66)],
         [(0, -24, .54), (-20, -12, .56), (20, -12, .56), (0, -2, .58), (-24, 13, .58), (24, 13, .58), (0, 19, .62)],
         [(-11, -27, .5), (11, -27, .5), (-24, -11, .53), (0, -12, .53), (24, -11, .53), (-27, 7, .55), (27, 7, .55), (-15, 19, .58), (15, 19, .58), (0, 6, .6)]]
