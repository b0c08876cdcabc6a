"""A web server on 127.0.0.1 over TLS, for tests. It answers with the files of a folder, by the last
part of the address; the first part may tell it to misbehave. It ends with the program that began it.
"""
import http.server
import os
import pathlib
import socketserver
import ssl
import sys
import threading
import time

folder = pathlib.Path(sys.argv[1])


class Handler(http.server.BaseHTTPRequestHandler):
    def do_POST(self):
        name = self.path.rsplit("/", 1)[1]
        body = self.rfile.read(int(self.headers.get("Content-Length", 0)))
        (folder / (name + ".asked")).write_bytes(body)
        self.do_GET()

    def do_GET(self):
        manner, name = self.path.split("/")[1], self.path.rsplit("/", 1)[1]
        file = folder / name
        reply = file.read_bytes() if file.exists() else b"{}"
        if manner == "slow":
            time.sleep(0.5)
        elif manner == "never":
            time.sleep(30)
        elif manner == "garbage":
            reply = bytes(range(256)) * 16
        elif manner == "endless":
            reply = bytes(100 << 20)
        if manner == "file":
            self.send_response(302)
            self.send_header("Location", "file:///etc/hostname")
        else:
            self.send_response(500 if manner == "broken" else 200)
        self.send_header("Content-Length", str(len(reply)))
        self.end_headers()
        self.wfile.write(reply[: len(reply) // 2] if manner == "half" else reply)

    def log_message(self, *_):
        pass


class Server(http.server.ThreadingHTTPServer):
    def server_bind(self):  # without asking for this machine's name
        socketserver.TCPServer.server_bind(self)
        self.server_name, self.server_port = self.server_address

    def handle_error(self, *_):
        pass  # a guest hung up


def end_with_parent():
    sys.stdin.read()
    os._exit(0)


server = Server(("127.0.0.1", 0), Handler)
context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
context.load_cert_chain(folder / "certificate.pem", folder / "key.pem")
server.socket = context.wrap_socket(server.socket, server_side=True)
threading.Thread(target=end_with_parent, daemon=True).start()
(folder / "port.new").write_text(str(server.server_port))
(folder / "port.new").rename(folder / "port")
server.serve_forever()
