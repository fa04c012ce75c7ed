"""The colours and the small arithmetic that pictures may use in ${...}."""
import random as _random
from math import atan2, cos, degrees, pi, radians, sin, sqrt

felt, felt_dark, felt_light = "#17705F", "#0D4A40", "#22897A"
walnut, walnut_dark, walnut_light = "#4A2A18", "#2A160B", "#7A4A2A"
brass, brass_dark, brass_light = "#E3B65B", "#8F6424", "#FBE7AE"
night, panel = "#0C141B", "#14202B"
amber, amber_dark, amber_ink = "#F6C453", "#E08E1B", "#2B1B05"
slate, refusal = "#2E4354", "#C8493B"
text, quiet = "#F4EFE3", "#9FB0B8"
face = "WenQuanYi Micro Hei"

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
