"""A session manager that does what a test wants, for one program."""

import ctypes
import select
from ctypes import CFUNCTYPE, POINTER, byref, c_char_p, c_int, c_ulong, c_void_p

ICE, SM, C = ctypes.CDLL("libICE.so.6"), ctypes.CDLL("libSM.so.6"), ctypes.CDLL("libc.so.6")
for function, result, *arguments in (
        (ICE.IceComposeNetworkIdList, c_char_p, c_int, c_void_p), (ICE.IceAcceptConnection, c_void_p, c_void_p, c_void_p),
        (ICE.IceSetHostBasedAuthProc, None, c_void_p, c_void_p), (ICE.IceGetListenConnectionNumber, c_int, c_void_p),
        (ICE.IceConnectionNumber, c_int, c_void_p), (ICE.IceConnectionStatus, c_int, c_void_p),
        (ICE.IceProcessMessages, c_int, c_void_p, c_void_p, c_void_p), (C.strdup, c_void_p, c_char_p),
        (SM.SmsRegisterClientReply, c_int, c_void_p, c_void_p),
        (SM.SmsSaveYourself, None, c_void_p, c_int, c_int, c_int, c_int),
        (SM.SmsInteract, None, c_void_p), (SM.SmsSaveComplete, None, c_void_p), (SM.SmsDie, None, c_void_p), (SM.SmsShutdownCancelled, None, c_void_p)):
    function.restype, function.argtypes = result, arguments

SAVE_LOCAL, SAVE_BOTH, ASK_NOTHING, ASK_ANYTHING = 1, 2, 0, 2


class SessionManager:
    """`address` is what programs find in SESSION_MANAGER. What the program says is heard by `listen`: `has_agreed` is
    None until it has answered."""

    # By their order in the library's record, each with the number of its arguments behind the two that all have.
    ANSWERS = (("register", 1), ("ask_to_interact", 1), ("end_interaction", 1), ("request_save", 6), ("request_phase2", 0),
               ("finish_save", 1), ("close", 2), ("set_properties", 2), ("delete_properties", 2), ("get_properties", 0))

    def __init__(self):
        self.client = self.connection = None
        self.has_agreed, self.is_ending = None, False
        allow = CFUNCTYPE(c_int, c_char_p)(lambda host: 1)
        accept = CFUNCTYPE(c_int, c_void_p, c_void_p, POINTER(c_ulong), POINTER(c_void_p), c_void_p)(self.accept)
        answers = [CFUNCTYPE(c_int, c_void_p, c_void_p, *[c_void_p] * count)(getattr(self, name, lambda *_: 1))
                   for name, count in self.ANSWERS]
        ignore = CFUNCTYPE(None, c_void_p)(lambda connection: None)
        self.kept = allow, accept, answers, ignore  # as long as the library may call them
        ICE.IceSetIOErrorHandler(ignore)  # by itself it would end the tests with the program
        error = ctypes.create_string_buffer(256)
        count, ports = c_int(), POINTER(c_void_p)()
        if not SM.SmsInitialize(b"trial", b"1", accept, None, allow, 256, error) or \
                not ICE.IceListenForConnections(byref(count), byref(ports), 256, error):
            raise OSError(error.value)
        self.ports = ports[:count.value]
        for port in self.ports:
            ICE.IceSetHostBasedAuthProc(port, ctypes.cast(allow, c_void_p))
        self.address = ICE.IceComposeNetworkIdList(count, ports).decode()

    def listen(self):
        numbers = {ICE.IceGetListenConnectionNumber(port): port for port in self.ports}
        if self.connection:
            numbers[ICE.IceConnectionNumber(self.connection)] = None
        for number in select.select(list(numbers), [], [], 0)[0]:
            if numbers[number]:
                self.connection = ICE.IceAcceptConnection(numbers[number], byref(c_int()))
            elif ICE.IceProcessMessages(self.connection, None, None) != 0:
                self.connection = None
        return True

    def end_session(self):
        """Asks the program."""
        self.has_agreed, self.is_ending = None, True
        SM.SmsSaveYourself(self.client, SAVE_BOTH, 1, ASK_ANYTHING, 0)

    def dismiss(self):
        SM.SmsDie(self.client)

    # ---- what the program says ----

    def accept(self, client, _, mask, callbacks, __):
        self.client = client
        mask[0] = (1 << len(self.ANSWERS)) - 1
        for index, answer in enumerate(self.kept[2]):
            callbacks[2 * index] = ctypes.cast(answer, c_void_p).value
        return 1

    def register(self, client, _, former):
        SM.SmsRegisterClientReply(client, C.strdup(b"the program"))
        SM.SmsSaveYourself(client, SAVE_LOCAL, 0, ASK_NOTHING, 0)
        return 1

    def ask_to_interact(self, client, *_):
        SM.SmsInteract(client)
        return 1

    def finish_save(self, client, _, success):
        if self.is_ending and not success:
            SM.SmsShutdownCancelled(client)
        elif not self.is_ending:
            SM.SmsSaveComplete(client)
        self.has_agreed = bool(success)
        return 1
