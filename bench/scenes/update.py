# update.py COUNT: serves a manifest with so many files of 2 KB, and prints its URL. Ends when its parent does.
import hashlib, http.server, json, os, sys, threading, time

class Handler(http.server.BaseHTTPRequestHandler):
    protocol_version = 'HTTP/1.1'
    wbufsize = -1  # head and body in one packet

    def do_GET(self):
        page = pages[self.path[1:]]
        self.wfile.write(b'HTTP/1.1 200 OK\r\nContent-Length: %d\r\n\r\n%s' % (len(page), page))

class Server(http.server.ThreadingHTTPServer):
    request_queue_size = 64

    def handle_error(self, *_):  # the game hangs up when it has measured enough
        pass

parent = os.getppid()
server = Server(('127.0.0.1', 0), Handler)
url = f'http://127.0.0.1:{server.server_port}/'
pages = {f'{i % 20}/{i}.bin': b'%08d' % i * 256 for i in range(int(sys.argv[1]))}
assets = {path: {'md5': hashlib.md5(page).hexdigest()} for path, page in pages.items()}
pages['manifest'] = json.dumps({'version': '2', 'packageUrl': url, 'assets': assets}).encode()
threading.Thread(target=server.serve_forever, daemon=True).start()
print(url + 'manifest', flush=True)
while os.getppid() == parent:
    time.sleep(0.2)
