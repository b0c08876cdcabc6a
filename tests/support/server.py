"""A web server on 127.0.0.1 over TLS, for tests. It answers with the files of a folder, by the last
part of the address; the first part may tell it to misbehave, to keep what is posted, or to send
the guest there with a status such as 302. Who does not ask over TLS is served too. It ends with the
program that began it.
"""
import http.server
import os
import pathlib
import socket
import socketserver
import ssl
import sys
import threading
import time

folder = pathlib.Path(sys.argv[1])


class Handler(http.server.BaseHTTPRequestHandler):
    def do_POST(self):
        self.answer(self.rfile.read(int(self.headers.get("Content-Length", 0))))

    def do_GET(self):
        self.answer(b"")

    def answer(self, asked):
        path = self.path.partition("?")[0]
        manner, name = path.split("/")[1], path.rsplit("/", 1)[1]
        file = folder / name
        (folder / (name + ".head")).write_text(f"{self.requestline}\n{self.headers}")
        (folder / (name + ".asked")).write_bytes(asked)
        if manner == "kept" and asked:
            file.write_bytes(asked)
        reply = file.read_bytes() if file.exists() else b"{}"
        status = 200 if file.exists() else 404
        if manner == "slow":
            time.sleep(0.5)
        elif manner == "never":
            time.sleep(30)
        elif manner == "garbage":
            reply = bytes(range(256)) * 16
        elif manner == "endless":
            reply = bytes(100 << 20)
        elif manner == "broken":
            status = 500
        elif manner in ("file", "open"):
            status = 302
        elif manner.isdigit():
            status = int(manner)
        self.send_response(status)
        if manner == "file":
            self.send_header("Location", file.as_uri())
        elif manner.isdigit():
            self.send_header("Location", f"/kept/{name}")
        elif manner == "open":
            self.send_header("Location", f"http://127.0.0.1:{self.server.server_port}/good/{name}")
        self.send_header("Content-Length", str(len(reply)))
        self.end_headers()
        if manner == "trickle":
            for letter in reply:
                self.wfile.write(bytes([letter]))
                time.sleep(0.5)
            return
        self.wfile.write(reply[: len(reply) // 2] if manner == "half" else reply)

    def log_message(self, *_):
        pass


class Server(http.server.ThreadingHTTPServer):
    def server_bind(self):  # without asking for this machine's name
        socketserver.TCPServer.server_bind(self)
        self.server_name, self.server_port = self.server_address

    def finish_request(self, request, address):
        if request.recv(1, socket.MSG_PEEK) == b"\x16":  # a TLS greeting
            request = context.wrap_socket(request, server_side=True)
        with request:
            super().finish_request(request, address)

    def handle_error(self, *_):
        pass  # a guest hung up


def end_with_parent():
    sys.stdin.read()
    os._exit(0)


context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
context.load_cert_chain(folder / "certificate.pem", folder / "key.pem")
server = Server(("127.0.0.1", 0), Handler)
threading.Thread(target=end_with_parent, daemon=True).start()
(folder / "port.new").write_text(str(server.server_port))
(folder / "port.new").rename(folder / "port")
server.serve_forever()
