"""How wide the characters of the game's typeface are."""
import functools
import struct

FONT = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc"
COPYRIGHT = "/usr/share/doc/fonts-wqy-microhei/copyright"


@functools.cache
def widths():
    """Code point to width, in parts of the type size."""
    data = open(FONT, "rb").read()
    start = struct.unpack(">I", data[12:16])[0] if data[:4] == b"ttcf" else 0
    tables = {}
    for i in range(struct.unpack(">H", data[start + 4:start + 6])[0]):
        name, _, offset, _ = struct.unpack(">4sIII", data[start + 12 + 16 * i:start + 28 + 16 * i])
        tables[name] = offset
    em = struct.unpack(">H", data[tables[b"head"] + 18:tables[b"head"] + 20])[0]
    measured = struct.unpack(">H", data[tables[b"hhea"] + 34:tables[b"hhea"] + 36])[0]
    metrics = data[tables[b"hmtx"]:tables[b"hmtx"] + 4 * measured]
    advance = [value / em for value in struct.unpack(f">{2 * measured}H", metrics)[::2]]
    return {code: advance[min(glyph, measured - 1)] for code, glyph in glyphs(data, tables[b"cmap"])}


def glyphs(data, cmap):
    """The character map's segments (format 4: the first 65536 characters)."""
    for i in range(struct.unpack(">H", data[cmap + 2:cmap + 4])[0]):
        at = cmap + struct.unpack(">I", data[cmap + 8 + 8 * i:cmap + 12 + 8 * i])[0]
        if struct.unpack(">H", data[at:at + 2])[0] == 4:
            break
    count = struct.unpack(">H", data[at + 6:at + 8])[0] // 2
    ends, starts, deltas, offsets = (struct.unpack(f">{count}H", data[place:place + 2 * count])
                                     for place in (at + 14, at + 16 + 2 * count, at + 16 + 4 * count, at + 16 + 6 * count))
    for i in range(count):
        for code in range(starts[i], min(ends[i], 0xFFFE) + 1):
            glyph = code
            if offsets[i]:
                place = at + 16 + 6 * count + 2 * i + offsets[i] + 2 * (code - starts[i])
                glyph = struct.unpack(">H", data[place:place + 2])[0]
            yield code, (glyph + deltas[i]) % 65536


def width(text, size):
    return sum(widths().get(ord(letter), 1) for letter in text) * size
