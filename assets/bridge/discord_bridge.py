# Carries the player's activity from the game to the Discord client on this computer, and ends quietly when either
# of them is gone. Arguments: the game's port, the application's number. The game's token comes on standard input.
import json
import os
import socket
import struct
import sys
import uuid


def find_client():
    base = os.environ.get("XDG_RUNTIME_DIR") or os.environ.get("TMPDIR") or "/tmp"
    for number in range(10):
        for folder in ("", "app/com.discordapp.Discord", "snap.discord"):
            client = socket.socket(socket.AF_UNIX, socket.SOCK_STREAM)
            try:
                client.connect(os.path.join(base, folder, "discord-ipc-%d" % number))
                return client
            except OSError:
                client.close()
    return None


def read_bytes(client, count):
    data = b""
    while len(data) < count:
        part = client.recv(count - len(data))
        if not part:
            raise EOFError
        data += part
    return data


def ask(client, operation, message):
    payload = json.dumps(message).encode("utf-8")
    client.sendall(struct.pack("<II", operation, len(payload)) + payload)
    read_bytes(client, struct.unpack("<II", read_bytes(client, 8))[1])


def main():
    game = socket.create_connection(("127.0.0.1", int(sys.argv[1])), 5)
    game.settimeout(None)
    game.sendall((sys.stdin.readline().strip() + "\n").encode("ascii"))
    client = find_client()
    if client is None:
        return
    ask(client, 0, {"v": 1, "client_id": sys.argv[2]})
    for line in game.makefile("rb"):
        if line.strip():
            arguments = {"pid": os.getpid(), "activity": json.loads(line.decode("utf-8"))}
            ask(client, 1, {"cmd": "SET_ACTIVITY", "nonce": str(uuid.uuid4()), "args": arguments})


try:
    main()
except Exception:
    pass
