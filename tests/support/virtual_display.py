"""A virtual X display with a window manager, for tests that drive programs from outside.

The accessibility bus comes with the session: run such tests below `dbus-run-session --`.
"""

import atexit
import contextlib
import ctypes
import functools
import os
import pathlib
import re
import subprocess
import tempfile
import time

import gi
gi.require_version("Atspi", "2.0")
from gi.repository import Atspi, Gio, GLib  # noqa: E402

PATIENCE = int(os.environ.get("PATIENCE", 60))  # seconds; only reached when something is wrong
# Questions to a program on the accessibility bus; a busy one takes longer than the second it usually gets.
Atspi.set_timeout(PATIENCE * 1000, PATIENCE * 1000)


def output(*words):
    return subprocess.run(list(map(str, words)), stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True).stdout


def double_click(*place):
    """The display times both clicks: xdotool would be kept waiting between them on a busy machine, until they are two
    single ones."""
    output("xdotool", "mousemove", *place)
    x11, xtest = ctypes.CDLL("libX11.so.6"), ctypes.CDLL("libXtst.so.6")
    x11.XOpenDisplay.restype = ctypes.c_void_p
    display = ctypes.c_void_p(x11.XOpenDisplay(None))
    for pressed, milliseconds_later in (1, 20), (0, 20), (1, 60), (0, 20):
        xtest.XTestFakeButtonEvent(display, 1, pressed, milliseconds_later)
    x11.XCloseDisplay(display)


def clipboard(kind="UTF8_STRING"):
    return output("xclip", "-selection", "clipboard", "-o", "-t", kind)


def put_on_clipboard(text):
    """So that what a program copies can be told from what was there."""
    subprocess.run(["xclip", "-selection", "clipboard"], input=text, text=True, check=True,
                   stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)


def wait_for(what, condition, patience=PATIENCE):
    """The first answer of `condition` that counts as true."""
    end = time.monotonic() + patience
    while time.monotonic() < end:
        result = condition()
        if result:
            return result
        time.sleep(0.02)
    raise AssertionError("waited in vain for " + what)


@functools.cache
def start_accessibility_bus():
    """One of this session's own: by itself it would share its socket with all others of the same user."""
    folder = tempfile.TemporaryDirectory()
    atexit.register(folder.cleanup)
    Gio.bus_get_sync(Gio.BusType.SESSION).call_sync(
        "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "UpdateActivationEnvironment",
        GLib.Variant("(a{ss})", ({"XDG_RUNTIME_DIR": folder.name},)), None, Gio.DBusCallFlags.NONE, -1, None)
    Atspi.get_desktop(0).get_child_count()


def end(process):
    """openbox misses a signal that comes just before it falls asleep."""
    while process.poll() is None:
        process.terminate()
        with contextlib.suppress(subprocess.TimeoutExpired):
            process.wait(1)


def start(add_cleanup, *words, **options):
    process = subprocess.Popen(words, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL, **options)
    add_cleanup(end, process)


def start_server(add_cleanup, size):
    """Points this process's environment at an X server of its own."""
    reading, writing = os.pipe()
    # No key repeats: on a busy machine it can take long until xdotool lets go of one.
    start(add_cleanup, "Xvfb", "-displayfd", str(writing), "-screen", "0", size + "x24", "-nolisten", "tcp", "-noreset",
          "-r", pass_fds=[writing])
    os.close(writing)
    with os.fdopen(reading) as number:
        os.environ["DISPLAY"] = ":" + number.readline().strip()


def start_display(add_cleanup, size="1280x800", compositor=True):
    """Points this process's environment at a display of its own. Answers a folder for the session's files."""
    folder = tempfile.TemporaryDirectory()
    add_cleanup(folder.cleanup)
    start_server(add_cleanup, size)
    os.environ.update(XDG_RUNTIME_DIR=folder.name, QT_QPA_PLATFORM="xcb", QT_LINUX_ACCESSIBILITY_ALWAYS_ON="1")
    # By its own settings it holds up every click on a window until it has seen it, and when it is slow, the next one is
    # lost. Programs ask for the keyboard themselves.
    settings = pathlib.Path(folder.name, "openbox.xml")
    settings.write_text(re.sub('<context name="Client">.*?</context>', "",
                               pathlib.Path("/etc/xdg/openbox/rc.xml").read_text(), flags=re.DOTALL))
    is_ready = os.path.join(folder.name, "window-manager-is-ready")
    start(add_cleanup, "openbox", "--config-file", str(settings), "--startup", f"touch {is_ready}")
    if compositor:
        start(add_cleanup, "xcompmgr")
    # Windows that are there before their manager never get the keyboard from it.
    wait_for("the window manager", lambda: os.path.exists(is_ready))
    # A program may miss it when both come up together.
    start_accessibility_bus()
    return folder.name
