"""Pictures, sprite sheets and bitmap fonts from SVG sources."""
import importlib.util
import re
import shlex
import subprocess
from xml.sax.saxutils import escape

import typeface

GAP = 3  # pixels between the pictures of a sheet, so that scaling never shows the neighbour
OUTLINE = 6  # pixels that the characters of a bitmap font leave free on both sides for what surrounds them
SHEETS = (".sheet", ".font")


class Source:
    """One SVG file, and the pictures that its leading comment lists: a name and values a line."""

    def __init__(self, file, names):
        self.text = file.read_text()
        listed = re.search(r"<!-- pictures\n(.*?)-->\n?", self.text, re.S)
        self.rows = {}
        if listed:
            rows = expressions(listed[1], lambda code: eval(code, dict(names)))
            for line in filter(str.strip, rows.splitlines()):
                for name, values in self.row(line):
                    self.rows[name] = values
            self.text = self.text.replace(listed[0], "")
        else:
            self.rows[file.stem] = {}

    def row(self, line):
        name, *words = shlex.split(line)
        values = dict(word.split("=", 1) for word in words)
        span = re.search(r"(\d+)\.\.(\d+)", name)  # ball_01..15: the number is the value n
        if not span:
            return [(name, values)]
        return [(name.replace(span[0], str(n).zfill(len(span[1]))), {"n": str(n), **values})
                for n in range(int(span[1]), int(span[2]) + 1)]


def expressions(text, work):
    """Replaces every ${...}; braces inside may nest."""
    out, at = [], 0
    while (start := text.find("${", at)) >= 0:
        end, depth = start + 2, 1
        while depth:
            depth += {"{": 1, "}": -1}.get(text[end], 0)
            end += 1
        out += text[at:start], str(work(text[start + 2:end - 1].strip()))
        at = end
    return "".join(out) + text[at:]


def number(text):
    try:
        return int(text) if re.fullmatch(r"-?[0-9]+", text) else float(text)
    except ValueError:
        return text


class Studio:
    """Fills sources: ${expression} with the values of a picture, and <?part name key=value?> with a shared piece."""

    def __init__(self, art):
        self.parts = {file.stem: file.read_text() for file in (art / "parts").glob("*.svg")}
        spec = importlib.util.spec_from_file_location("style", art / "style.py")
        style = importlib.util.module_from_spec(spec)
        spec.loader.exec_module(style)
        self.names = {name: value for name, value in vars(style).items() if not name.startswith("_")}
        self.names |= {"width_of": typeface.width, "outline": OUTLINE}
        self.inserted = 0

    def fill(self, text, values):
        names = {**self.names, **{key: number(value) if isinstance(value, str) else value for key, value in values.items()}}

        def part(match):
            name, *words = shlex.split(expressions(match[1], lambda code: eval(code, names)))
            self.inserted += 1
            inner = self.fill(self.parts[name], {**values, **dict(word.split("=", 1) for word in words)})
            return own_ids(inner, f"p{self.inserted}-")

        text = re.sub(r"<\?part (.*?)\?>", part, text, flags=re.S)
        return expressions(text, lambda code: eval(code, names))

    def picture(self, source, name):
        """The finished SVG of one picture: its size, and its text without a head."""
        self.inserted = 0
        text = self.fill(source.text, source.rows[name])
        head = re.search(r"<svg\b([^>]*)>", text)
        width, height = (float(re.search(rf'\b{side}="([\d.]+)', head[1])[1]) for side in ("width", "height"))
        box = re.search(r'viewBox="([^"]*)"', head[1])
        body = text[head.end():text.rindex("</svg>")]
        return int(width), int(height), box[1] if box else f"0 0 {width:g} {height:g}", body


def own_ids(svg, prefix):
    """Names inside one picture must not meet those of another."""
    for name in set(re.findall(r'\bid="([^"]+)"', svg)):
        svg = re.sub(rf'(\bid="|url\(#|href="#){re.escape(name)}(?=["\)])', rf"\g<1>{prefix}{name}", svg)
    return svg


def document(width, height, body, defs, box=None):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" '
            f'height="{height}" viewBox="{box or f"0 0 {width} {height}"}">{defs}{body}</svg>')


def render(svg, file, tools):
    picture = subprocess.run(["rsvg-convert"], input=svg.encode(), check=True, capture_output=True).stdout
    if file.suffix == ".jpg":
        picture = subprocess.run([tools / "pool-jpeg"], input=picture, check=True, capture_output=True).stdout
    file.write_bytes(picture)


def shelves(sizes):
    """Places for rectangles in a sheet: tall ones first, in rows, at the width that wastes least and is not too narrow."""
    best, cost = None, 0
    for width in (64, 128, 256, 512, 768, 1024, 1536, 2048):
        if width < max(w for w, _ in sizes.values()) + 2 * GAP:
            continue
        places, x, y, row = {}, GAP, GAP, 0
        for name, (w, h) in sorted(sizes.items(), key=lambda item: (-item[1][1], -item[1][0], item[0])):
            if x + w + GAP > width:
                x, y, row = GAP, y + row + GAP, 0
            places[name] = (x, y)
            x, row = x + w + GAP, max(row, h)
        height = y + row + GAP
        this = width * height * (max(width, height) / min(width, height)) ** .25
        if height <= 2048 and (best is None or this < cost):
            best, cost = (width, height, places), this
    if not best:
        raise ValueError("the sheet is too large")
    return best


PLIST = """<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
{}</dict>
</plist>
"""
SHEET = """<key>frames</key>
<dict>
{frames}</dict>
<key>metadata</key>
<dict>
<key>format</key><integer>2</integer>
<key>realTextureFileName</key><string>{texture}</string>
<key>size</key><string>{{{width},{height}}}</string>
</dict>
"""
FRAME = """<key>{name}</key>
<dict>
<key>frame</key><string>{{{{{x},{y}}},{{{w},{h}}}}}</string>
<key>offset</key><string>{{0,0}}</string>
<key>rotated</key><false/>
<key>sourceColorRect</key><string>{{{{0,0}},{{{w},{h}}}}}</string>
<key>sourceSize</key><string>{{{w},{h}}}</string>
</dict>
"""


def placed(x, y, width, height, box, body, prefix):
    """A picture in its sheet, drawn one pixel beyond its edges: neighbours that fit together show no seam when scaled."""
    left, top, across, down = map(float, box.split())
    dx, dy = across / width, down / height
    return (f'<svg x="{x - 1}" y="{y - 1}" width="{width + 2}" height="{height + 2}" '
            f'viewBox="{left - dx:g} {top - dy:g} {across + 2 * dx:g} {down + 2 * dy:g}">{own_ids(body, prefix)}</svg>')


def plist(sprites, places, width, height, texture):
    frames = "".join(FRAME.format(name=escape(name) + ".png", x=places[name][0], y=places[name][1], w=w, h=h)
                     for name, (w, h, *_) in sorted(sprites.items()))
    return PLIST.format(SHEET.format(frames=frames, texture=texture, width=width, height=height))


def fnt(sprites, places, width, height, texture):
    """A bitmap font; its pictures are named by the codes of their characters. A text centres by itself what its last
    glyph is wider than its advance."""
    tall = max(sprite[1] for sprite in sprites.values())
    lines = [f"common lineHeight={tall} base={round(tall * .78)} scaleW={width} scaleH={height} pages=1 packed=0",
             f'page id=0 file="{texture}"', f"chars count={len(sprites)}"]
    for code, (w, h, *_) in sorted(sprites.items(), key=lambda item: int(item[0])):
        x, y = places[code]
        lines.append(f"char id={code} x={x} y={y} width={w} height={h} xoffset=0 yoffset=0 "
                     f"xadvance={w - 2 * OUTLINE} page=0 chnl=15")
    return "\n".join(lines) + "\n"


def sheet_jobs(folder, path, studio, defs, target, tools):
    sprites = {}
    for file in sorted(folder.glob("*.svg")):
        source = Source(file, studio.names)
        for name in source.rows:
            sprites[name] = studio.picture(source, name)
    width, height, places = shelves({name: sprite[:2] for name, sprite in sprites.items()})
    body = "".join(placed(*places[name], *sprite, f"s{i}-") for i, (name, sprite) in enumerate(sorted(sprites.items())))
    svg = document(width, height, body, defs)
    kind = {".sheet": plist, ".font": fnt}[folder.suffix]
    texture, listing = path.with_name(path.name + ".png"), path.with_name(f"{path.name}.{kind.__name__}")
    text = kind(sprites, places, width, height, texture.name)
    yield [texture], svg, lambda: render(svg, target / texture, tools)
    yield [listing], text, lambda: (target / listing).write_text(text)


def particle_jobs(file, path, target):
    """An emitter's values, a name and a number a line; its particles show the picture of the same name."""
    lines = (line.split() for line in file.read_text().splitlines() if line and not line.startswith("#"))
    values = "".join(f"<key>{name}</key><real>{value}</real>\n" for name, value in lines)
    text = PLIST.format(f"{values}<key>textureFileName</key><string>{path.with_suffix('.png')}</string>\n")
    yield [path], text, lambda: (target / path).write_text(text)


def picture_jobs(file, folder, studio, defs, target, tools):
    source = Source(file, studio.names)
    for name in source.rows:
        width, height, box, body = studio.picture(source, name)
        svg = document(width, height, body, defs, box)
        path = folder / (name if name.endswith(".jpg") else f"{name}.png")
        yield [path], svg, lambda svg=svg, path=path: render(svg, target / path, tools)


def jobs(art, target, tools):
    studio = Studio(art)
    defs = studio.fill(studio.parts["defs"], {})
    for file in sorted(art.rglob("*")):
        path = file.relative_to(art)
        if path.parts[0] == "parts" or any(parent.suffix in SHEETS for parent in path.parents):
            continue
        if file.suffix in SHEETS:
            yield from sheet_jobs(file, path.with_suffix(""), studio, defs, target, tools)
        elif file.suffix == ".particles":
            yield from particle_jobs(file, path.with_suffix(".plist"), target)
        elif file.suffix == ".svg":
            yield from picture_jobs(file, path.parent, studio, defs, target, tools)
