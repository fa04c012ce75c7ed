"""Sounds, voices and music: recipes and scores become notes, which the synthesiser plays."""
import pathlib
import re
import subprocess

PITCH = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def play(synth, notes, file, level):
    """`level` is the loudest sample in decibels below full scale."""
    wave = subprocess.run([synth], input=notes.encode(), check=True, capture_output=True).stdout
    command = ["sox", "-t", "wav", "-", "-C", "4", file, "gain", "-n", str(level)]
    subprocess.run(command, input=wave, check=True, capture_output=True)


def recipes(file):
    """Sections of notes, each headed by the sound's name and its level."""
    for name, level, notes in re.findall(r"^\[(\w+) (-[\d.]+)\]\n(.*?)(?=^\[|\Z)", file.read_text(), re.M | re.S):
        yield name, notes, float(level)


def hertz(name):
    """440 for A4, 466.16 for A#4 or Bb4."""
    step = PITCH[name[0]] + {"#": 1, "b": -1}.get(name[1], 0)
    return 440 * 2 ** ((step - 9) / 12 + int(name[-1]) - 4)


def score(text):
    """A score: tempo, swing (where the second half of a beat falls), instruments, sections of bars, their order."""
    beat, swing, instruments, sections, order = .8, .5, {}, {}, []
    for line in text.splitlines():
        if not line or line.startswith("#"):
            continue
        word, rest = line.split(None, 1)
        if word == "tempo":
            beat = 60 / float(rest)
        elif word == "swing":
            swing = float(rest)
        elif word == "instrument":
            name, sound = rest.split(None, 1)
            instruments[name] = sound
        elif word == "section":
            part = sections.setdefault(rest, [])
        elif word == "play":
            order = rest.split()
        elif word == "room":
            room = line
        else:
            part.append((word, [bar.split() for bar in rest.strip("| ").split("|")]))

    def seconds(at):
        whole, share = divmod(at, 1)
        return beat * (whole + (share * swing * 2 if share <= .5 else swing + (share - .5) * (1 - swing) * 2))

    notes, start = [], 0
    for section in order:
        for instrument, bars in sections[section]:
            at = start
            for token in (token for bar in bars for token in bar):
                chord, length = token.split("*")
                for i, pitch in enumerate(chord.split("+") if chord != "-" else []):
                    note = f" f={hertz(pitch):.2f}" if pitch != "x" else ""
                    touch = 1 - .06 * ((int(at * 4) * 7 + i * 3) % 5)  # nobody strikes every note alike
                    notes.append(f"{instruments[instrument]}{note} at={seconds(at) + i * .014:.4f} "
                                 f"hold={seconds(at + float(length)) - seconds(at):.3f} touch={touch:.2f}")
                at += float(length)
        start += max(4 * len(bars) for _, bars in sections[section])
    return "\n".join([f"loop {seconds(start):.4f}", *notes, room])


def speech(name, text):
    """Chatter in place of words: a syllable a character, its vowel and tune taken from the character."""
    coach, fan = 11, 17
    speaker = int(re.search(r"\d+", name)[0]) if "talk" in name else fan if name.startswith("boy") else coach
    throat, size = 135 + speaker * 37 % 160, 1 + speaker * 5 % 7 * .045
    at, notes = .02, []
    spoken = re.sub(r"\|c[0-9a-fA-F]{8}|\\n|\s", "", text)
    for i, letter in enumerate(spoken):
        if not letter.isalnum():
            at += .18
            continue
        code = ord(letter)
        asks = -4 if spoken[i + 1:i + 2] not in ("?", "？", "！", "!") else 5
        pitch = throat * 2 ** ((code % 7 - 2) / 12 - .12 * i / len(spoken))
        notes.append(f"voice at={at:.3f} f={pitch:.1f} slide={asks if code % 3 else 2} vowel={code % 5} "
                     f"to={code // 5 % 5} size={size:.2f} attack=.018 decay=2 hold=.105 release=.07 gain=.6")
        if code % 4:
            notes.append(f"noise at={at - .012:.3f} f={1500 + code % 9 * 500} q=1.5 attack=.004 decay=.05 gain=.14")
        at += .16
    # The player reads the line while its sound lasts.
    return "\n".join([*notes, f"tone gain=0 at={at:.2f} decay=.6", "room .05 .25"])


def spoken_lines(folder, data):
    """The list of voices, and every template that has lines of text and as many voices for them."""
    for line in (folder / "voices.txt").read_text().splitlines():
        if not line.startswith("#"):
            yield line.split(maxsplit=1)
    for file in sorted(data.rglob("*.rec")):
        text = file.read_text()
        lines = re.search(r'\btips = \{(.*?)\}', text, re.S)
        sounds = re.findall(r'"(\w+)\.ogg"', text)
        if lines and sounds:
            yield from zip(sounds, re.findall(r'"((?:[^"\\]|\\.)*)"', lines[1]))


def jobs(folder, data, target, tools):
    # A change of the synthesiser makes everything again, a new build of it does not.
    tool = (pathlib.Path(__file__).parent / "synth.cpp").read_text()

    def job(path, notes, level):
        return [path], f"{tool}{notes}{level}", lambda: play(tools / "pool-synth", notes, target / path, level)

    effects = {name: (notes, level) for name, notes, level in recipes(folder / "effects.txt")}
    voices = {name: (speech(name, text), -7) for name, text in spoken_lines(folder, data)}
    for name, (notes, level) in (voices | effects).items():
        yield job(pathlib.Path("audio/sound", f"{name}.ogg"), notes, level)
    for file in sorted(folder.glob("*.score")):
        yield job(pathlib.Path("audio/music", f"{file.stem}.ogg"), score(file.read_text()), -5)
