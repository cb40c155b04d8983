"""A distant X display: all that goes there and back takes its time, and what had to be waited for is counted."""

import asyncio
import threading


class SlowLine:
    """Stands between programs and the local display `display`, such as ":7". `name` is the distant one's."""

    def __init__(self, display, round_trip):
        self.path = "/tmp/.X11-unix/X" + display.lstrip(":").split(".")[0]
        self.delay = round_trip / 2
        self.answers = 0  # of the display, to questions that a program may have waited for
        self.sent = 0  # bytes, by programs
        self.loop = asyncio.new_event_loop()
        ready = threading.Event()
        self.thread = threading.Thread(target=self.run, args=(ready,), daemon=True)
        self.thread.start()
        ready.wait()

    def run(self, ready):
        asyncio.set_event_loop(self.loop)
        server = self.loop.run_until_complete(self.listen())
        self.name = f"127.0.0.1:{server.sockets[0].getsockname()[1] - 6000}"
        ready.set()
        self.loop.run_forever()
        left = asyncio.all_tasks(self.loop)
        for task in left:
            task.cancel()
        self.loop.run_until_complete(asyncio.gather(*left, return_exceptions=True))
        self.loop.close()

    async def listen(self):
        # Display numbers are ports from 6000 on.
        for port in range(6400, 7000):
            try:
                return await asyncio.start_server(self.connect, "127.0.0.1", port)
            except OSError:
                pass
        raise OSError("no free port")

    def stop(self):
        self.loop.call_soon_threadsafe(self.loop.stop)
        self.thread.join()

    async def connect(self, program_reader, program_writer):
        reader, writer = await asyncio.open_unix_connection(self.path)
        await asyncio.gather(self.carry(program_reader, writer, None), self.carry(reader, program_writer, Answers(self)))

    async def carry(self, reader, writer, counter):
        parts = asyncio.Queue()
        delivery = asyncio.create_task(self.deliver(parts, writer))
        while data := await reader.read(1 << 16):
            if counter:
                counter.see(data)
            else:
                self.sent += len(data)
            parts.put_nowait((self.loop.time() + self.delay, data))
        parts.put_nowait((0, b""))
        await delivery

    async def deliver(self, parts, writer):
        while True:
            due, data = await parts.get()
            if not data:
                break
            await asyncio.sleep(max(0, due - self.loop.time()))
            writer.write(data)
        writer.close()


class Answers:
    """Finds the answers in the stream from the display."""

    def __init__(self, line):
        self.line = line
        self.rest = b""
        self.is_greeted = False

    def see(self, data):
        self.rest += data
        while True:
            if not self.is_greeted:
                size = 8 + 4 * int.from_bytes(self.rest[6:8], "little")
            else:
                # Answers and events of extensions say how much more than 32 bytes they have.
                has_more = self.rest[:1] and self.rest[0] & 0x7f in (1, 35)
                size = 32 + (4 * int.from_bytes(self.rest[4:8], "little") if has_more else 0)
            if len(self.rest) < max(size, 8):
                return
            self.line.answers += self.is_greeted and self.rest[0] == 1
            self.is_greeted = True
            self.rest = self.rest[size:]
