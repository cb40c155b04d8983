#!/usr/bin/python3
"""Asks a real X server what arrives for each key, and writes it down for the tests' own keyboard.

Usage: record_keys.py LISTENER FOLDER [--check]

With --check, nothing is written: it fails where the folder's files say something else.
"""

import ctypes
import os
import pathlib
import subprocess
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[1] / "support"))
from virtual_display import start_server, wait_for  # noqa: E402

# With the group that is chosen: who writes no Latin letters has a second layout beside them.
LAYOUTS = {"English": ("us", 0), "German": ("de", 0), "French": ("fr", 0), "Spanish": ("es", 0), "Czech": ("cz", 0),
           "Russian": ("us,ru", 1), "Greek": ("us,gr", 1), "Hebrew": ("us,il", 1), "Turkish": ("tr", 0)}
SHIFT, CONTROL, ALT, ALT_GR, CAPS_LOCK, NUM_LOCK, SCROLL_LOCK, MARK = 50, 37, 64, 108, 66, 77, 78, 124
STATES = {"Plain": (), "Shift": (SHIFT,), "Control": (CONTROL,), "ControlShift": (CONTROL, SHIFT), "Alt": (ALT,),
          "AltShift": (ALT, SHIFT), "ControlAlt": (CONTROL, ALT), "AltGr": (ALT_GR,), "AltGrShift": (ALT_GR, SHIFT)}
CODES = [code for code in range(9, 136) if code != MARK]
NUMBER_BLOCK = range(79, 92)
KEYPAD_MODIFIER = 0x20000000
FIRST_DEAD_KEY, LAST_DEAD_KEY = 0x1001250, 0x10012FF
LETTERS = "aeioucnrszAEIOUCNRSZ"


class Keyboard:
    """A real one, as far as the display can tell."""

    def __init__(self, listener, takes_text):
        environment = {**os.environ, "QT_QPA_PLATFORM": "xcb", "LC_ALL": "C.UTF-8"}
        if takes_text:
            environment["LISTENER_TAKES_TEXT"] = "1"
        self.listener = subprocess.Popen([listener], stdout=subprocess.PIPE, text=True, env=environment)
        window = wait_for("the listener", lambda: subprocess.run(
            ["xdotool", "search", "--onlyvisible", "--pid", str(self.listener.pid)],
            stdout=subprocess.PIPE, text=True).stdout.split())[-1]
        subprocess.run(["xdotool", "windowfocus", window], check=True)
        assert self.listener.stdout.readline() == "ready\n"
        self.x11, self.xtest = ctypes.CDLL("libX11.so.6"), ctypes.CDLL("libXtst.so.6")
        self.x11.XOpenDisplay.restype = ctypes.c_void_p
        self.display = ctypes.c_void_p(self.x11.XOpenDisplay(None))

    def close(self):
        self.x11.XCloseDisplay(self.display)
        self.listener.terminate()
        self.listener.wait()
        self.listener.stdout.close()

    def use_layout(self, names, group):
        subprocess.run(["setxkbmap", "-model", "pc105", "-layout", names], check=True)
        core_keyboard = 0x100
        self.x11.XkbLockGroup(self.display, core_keyboard, group)
        self.hear()  # the listener reads the map when it hears of it, and not when it changed

    def stroke(self, code, held=()):
        for key in held:
            self.xtest.XTestFakeKeyEvent(self.display, key, 1, 0)
        for is_press in 1, 0:
            self.xtest.XTestFakeKeyEvent(self.display, code, is_press, 0)
        for key in reversed(held):
            self.xtest.XTestFakeKeyEvent(self.display, key, 0, 0)

    def hear(self):
        """What has arrived since the last time: kind, code, key, modifiers, text."""
        self.stroke(MARK)
        self.x11.XFlush(self.display)
        heard = []
        while True:
            kind, code, key, modifiers, *text = self.listener.stdout.readline().split()
            if int(code) != MARK:
                heard.append((kind, int(code), int(key), int(modifiers), "".join(map(chr, map(int, text)))))
            elif kind == "release":
                return heard

    def repeats(self):
        """The codes of the keys that come again while they are held."""
        class KeyboardState(ctypes.Structure):
            _fields_ = [("volumes_and_lights", ctypes.c_int * 3), ("lights", ctypes.c_ulong),
                        ("global_repeat", ctypes.c_int), ("repeats", ctypes.c_ubyte * 32)]
        state = KeyboardState()
        self.x11.XGetKeyboardControl(self.display, ctypes.byref(state))
        return {code for code in CODES if state.repeats[code // 8] >> code % 8 & 1}


def quoted(text):
    return 'u"' + "".join(character if character.isprintable() and character not in '"\\'
                          else f"\\u{ord(character):04x}" if ord(character) >= 0xA0
                          else f"\\{ord(character):03o}" for character in text) + '"'


def record_keys(keyboard):
    rows, dead_keys, letters = [], [], []
    english = {}
    for layout, (names, group) in LAYOUTS.items():
        keyboard.use_layout(names, group)
        repeats = keyboard.repeats()
        for num_lock in False, True:
            if num_lock:
                keyboard.stroke(NUM_LOCK)
            cells = {}
            for state, held in STATES.items():
                for code in NUMBER_BLOCK if num_lock else CODES:
                    for _ in range(2 if code in (CAPS_LOCK, NUM_LOCK, SCROLL_LOCK) else code not in held):
                        keyboard.stroke(code, held)
                for kind, code, key, modifiers, text in keyboard.hear():
                    if kind == "press" and code not in held:
                        cells.setdefault(code, {})[state] = key, text, bool(modifiers & KEYPAD_MODIFIER)
            if num_lock:
                keyboard.stroke(NUM_LOCK)
            for code, cell in sorted(cells.items()):
                plain = cell["Plain"]
                row = code, num_lock, plain[2], code in repeats, [cell.get(state, plain)[:2] for state in STATES]
                while row[4][1:] and row[4][-1] == row[4][0]:
                    row[4].pop()
                if english.setdefault((code, num_lock), row) == row and layout != "English":
                    continue
                texts = ", ".join(f"{{{key or -1:#x}, {quoted(text)}}}" for key, text in row[4])
                flags = ", ".join(str(flag).lower() for flag in row[1:4])
                rows.append(f"{{Layout::{layout}, {code}, {flags}, {{{{{texts}}}}}}},")
            if num_lock:
                continue
            for state in "Plain", "Shift":
                dead_keys += [(layout, code, state) for code, cell in cells.items()
                              if FIRST_DEAD_KEY <= cell.get(state, (0,))[0] <= LAST_DEAD_KEY]
                letters += [(layout, code, state) for code, cell in cells.items()
                            if cell.get(state, (0, ""))[1] in tuple(LETTERS)]
    return rows, dead_keys, letters


def record_accents(keyboard, dead_keys, letters):
    rows = []
    for layout in sorted({layout for layout, *_ in dead_keys}, key=list(LAYOUTS).index):
        keyboard.use_layout(*LAYOUTS[layout])
        for dead_layout, dead, dead_state in dead_keys:
            for letter_layout, letter, letter_state in letters:
                if not layout == dead_layout == letter_layout:
                    continue
                keyboard.stroke(dead, STATES[dead_state])
                keyboard.stroke(letter, STATES[letter_state])
                for kind, *_, text in keyboard.hear():
                    if kind == "text":
                        rows.append(f"{{Layout::{layout}, {quoted(text)}, {{{dead}, State::{dead_state}}}, "
                                    f"{{{letter}, State::{letter_state}}}}},")
    return rows


class Recording(unittest.TestCase):
    listener, folder, is_check = None, None, False

    def test_the_tests_keyboard_sends_what_a_real_one_sends(self):
        start_server(self.addCleanup, "640x480")
        keyboard = Keyboard(self.listener, takes_text=False)
        keys, dead_keys, letters = record_keys(keyboard)
        keyboard.close()
        keyboard = Keyboard(self.listener, takes_text=True)
        accents = record_accents(keyboard, dead_keys, letters)
        keyboard.close()
        for name, rows in ("Keys.inc", keys), ("Accents.inc", accents):
            file = pathlib.Path(self.folder, name)
            text = "\n".join(["// Written by record_keys.py. What the columns mean stands in Recording.h.", *rows, ""])
            if self.is_check:
                self.assertEqual(file.read_text(encoding="utf-8"), text)
            else:
                file.write_text(text, encoding="utf-8")


if __name__ == "__main__":
    Recording.listener, Recording.folder, *rest = sys.argv[1:]
    Recording.is_check = rest == ["--check"]
    unittest.main(argv=sys.argv[:1])
