"""Keeps what programs have copied when they end, as the larger desktops do. Runs until it is stopped; says when it is
ready."""

import ctypes
import subprocess
from ctypes import POINTER, Structure, byref, c_char_p, c_int, c_long, c_ulong, c_void_p

SELECTION_REQUEST, SELECTION_NOTIFY = 30, 31


class Request(Structure):
    _fields_ = [("type", c_int), ("serial", c_ulong), ("sent", c_int), ("display", c_void_p), ("owner", c_ulong),
                ("requestor", c_ulong), ("selection", c_ulong), ("target", c_ulong), ("property", c_ulong),
                ("time", c_ulong), ("room", c_long * 14)]


class Answer(Structure):
    _fields_ = [("type", c_int), ("serial", c_ulong), ("sent", c_int), ("display", c_void_p), ("requestor", c_ulong),
                ("selection", c_ulong), ("target", c_ulong), ("property", c_ulong), ("time", c_ulong),
                ("room", c_long * 15)]


x11 = ctypes.CDLL("libX11.so.6")
x11.XOpenDisplay.restype = c_void_p
x11.XInternAtom.restype = x11.XDefaultRootWindow.restype = x11.XCreateSimpleWindow.restype = c_ulong
x11.XInternAtom.argtypes = c_void_p, c_char_p, c_int
x11.XDefaultRootWindow.argtypes = c_void_p,
x11.XCreateSimpleWindow.argtypes = c_void_p, c_ulong, *[c_int] * 5, c_ulong, c_ulong
x11.XSetSelectionOwner.argtypes = c_void_p, c_ulong, c_ulong, c_ulong
x11.XNextEvent.argtypes = c_void_p, POINTER(Request)
x11.XSendEvent.argtypes = c_void_p, c_ulong, c_int, c_long, POINTER(Answer)
x11.XFlush.argtypes = c_void_p,

display = x11.XOpenDisplay(None)
window = x11.XCreateSimpleWindow(display, x11.XDefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0)
x11.XSetSelectionOwner(display, x11.XInternAtom(display, b"CLIPBOARD_MANAGER", 0), window, 0)
x11.XFlush(display)
print("ready", flush=True)

while True:
    request = Request()
    x11.XNextEvent(display, byref(request))
    if request.type == SELECTION_REQUEST and request.target == x11.XInternAtom(display, b"SAVE_TARGETS", 0):
        text = subprocess.run(["xclip", "-selection", "clipboard", "-o"], capture_output=True).stdout
        subprocess.run(["xclip", "-selection", "clipboard"], input=text, stdout=subprocess.DEVNULL)
        answer = Answer(SELECTION_NOTIFY, 0, 1, display, request.requestor, request.selection, request.target,
                        request.property, request.time)
        x11.XSendEvent(display, request.requestor, 0, 0, byref(answer))
        x11.XFlush(display)
