#pragma once

#include "core/text/ZyString.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

#include <chrono>
#include <cstdio>
#include <fstream>
#include <thread>

/// A web server in Python on a free port of this machine. It ends with the test, whatever happens.
///
/// It runs one Python script for every request, which answers with send(data) or reply(body, status, headers) and knows
/// `path` and `form`, the decoded fields of a posted form.
class TestServer
{
public:
    explicit TestServer(const std::string& answer, const std::string& address = "127.0.0.1") : m_address(address)
    {
        std::ofstream(m_folder.GetPath() / "answer.py") << answer;
        std::ofstream(m_folder.GetPath() / "server.py") << script;
        m_process = popen(("cd " + m_folder.GetPath().string() + " && exec python3 server.py " + address).c_str(), "w");
        while (ReadOwnFile("port").empty())
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    ~TestServer() { pclose(m_process); }

    TestServer(const TestServer&) = delete;
    TestServer& operator=(const TestServer&) = delete;

    std::uint16_t GetPort() const { return static_cast<std::uint16_t>(std::stoi(ReadOwnFile("port"))); }
    ZyString GetHost() const { return m_address + ":" + ReadOwnFile("port"); }

    /// The head of the newest request as it came, and the form's fields, one in a line.
    std::string GetRequest() const { return ReadOwnFile("request"); }
    std::string GetForm() const { return ReadOwnFile("form"); }

private:
    static constexpr const char* script = R"(
import http.server, os, sys, textwrap, threading, time, urllib.parse

answer = open('answer.py', encoding='utf-8').read()

def save(name, text):
    with open(name + '.new', 'w', newline='', encoding='utf-8') as file:
        file.write(text)
    os.replace(name + '.new', name)

class Handler(http.server.BaseHTTPRequestHandler):
    def handle_one_request(self):
        head = b''
        self.close_connection = True
        while not head.endswith(b'\r\n\r\n'):
            line = self.rfile.readline()
            if not line:
                return
            head += line
        method, path, version = head.decode().split('\r\n')[0].split(' ')
        length = [line.split()[1] for line in head.decode().split('\r\n') if line.startswith('Content-Length:')]
        posted = self.rfile.read(int(length[0])) if length else b''
        form = urllib.parse.parse_qsl(posted.decode('ascii'), keep_blank_values=True, strict_parsing=bool(posted))
        save('request', head.decode())
        save('form', ''.join(f'{name}={value}\n' for name, value in form))
        def send(data):
            self.wfile.write(data if isinstance(data, bytes) else data.encode())
            self.wfile.flush()
        def reply(body, status='200 OK', headers=''):
            body = body if isinstance(body, bytes) else body.encode()
            send(f'HTTP/1.0 {status}\r\nContent-Length: {len(body)}\r\n{headers}\r\n'.encode() + body)
        try:
            exec(answer, {**globals(), **locals()})
        except (BrokenPipeError, ConnectionResetError):
            pass

server = http.server.ThreadingHTTPServer((sys.argv[1], 0), Handler)
threading.Thread(target=server.serve_forever, daemon=True).start()
save('port', str(server.server_address[1]))
sys.stdin.read()
os._exit(0)
)";

    std::string ReadOwnFile(const char* name) const { return ReadFile(m_folder.GetPath() / name); }

    const std::string m_address;
    TemporaryFolder m_folder;
    std::FILE* m_process;
};
