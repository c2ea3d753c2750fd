"""A small web service for the plug-in. docs/web-service.md tells how to use it, and what a larger one has to do."""
import argparse
import contextlib
import functools
import hashlib
import http.server
import os
import re
import socketserver
import threading
import time
import unicodedata
import uuid
import xml.etree.ElementTree as ET
import zlib
from pathlib import Path
from urllib.parse import parse_qsl, urlsplit

# The plug-in refuses a list that is too large, and then nobody could exchange presets any more. These are well below.
LONGEST_LIST = 20 << 20  # In bytes.
MOST_PRESETS = 50_000  # With their folders.
DEEPEST_FOLDER = 50
LONGEST_NAME = 100  # The rest is cut off.
lock = threading.Lock()


def write_file(path, data):
    """Whole or not at all, whenever the power fails."""
    part = path.with_name('.' + path.name)
    with open(part, 'wb') as file:
        file.write(data)
        file.flush()
        os.fsync(file.fileno())
    os.replace(part, path)


def drop_accents(text):
    # Letter by letter: a letter with thousands of accents would take minutes to normalize.
    return ''.join(c for letter in text for c in unicodedata.normalize('NFD', letter) if not unicodedata.combining(c))


def find_product(name):
    """Its newest version, and the page to download it from."""
    lines = [line.split() for line in (ROOT / 'versions.txt').read_text('utf-8').splitlines()]
    return next((line[1:3] for line in lines if line[:1] == [name]), ('0', '/'))


# Notes to the support.


def make_hash(form, year):
    check = (year * FACTOR + 2**31) % 2**32 - 2**31  # As a signed number of 32 bits.
    text = drop_accents(f"{check}{form['subject']}{form['email']}")
    return hashlib.md5(text.encode('utf-16-le')[::2]).hexdigest().upper()  # Of the low byte of each character.


def keep_note(form):
    # At the turn of the year, the sender's clock may be ahead or behind.
    years = {time.gmtime(time.time() + days * 86400).tm_year for days in (-1, 1)}
    if form['hash'] not in [make_hash(form, year) for year in years]:
        raise ValueError('The check sum is wrong. Compare your date and WebServiceCheckFactor with the service.')
    text = ''.join(f'{name}: {value}\n' for name, value in form.items() if name != 'hash')
    write_file(ROOT / 'notes' / f"{time.strftime('%Y-%m-%d %H.%M.%S')} {uuid.uuid4().hex[:8]}.txt", text.encode())


# Presets.


def open_list(kind):
    """The file with all presets of one kind, and what it holds."""
    if not re.fullmatch('[A-Za-z0-9_]{1,60}', kind):
        raise ValueError('No presets are called so.')
    file = ROOT / 'presets' / f'{kind}.xml'
    presets = ET.parse(file).getroot() if file.exists() else ET.Element('presets')
    # The plug-in takes only higher indices than before, also from a list that begins anew or comes from a backup: hence
    # at least the seconds since 2020.
    presets.set('next', str(max(int(presets.get('next', 1)), int(time.time()) - 1_577_836_800)))
    return file, presets


def pack(presets):
    return zlib.compress(ET.tostring(presets, 'utf-8')).hex()


def unpack(digits):
    document = zlib.decompressobj().decompress(bytes.fromhex(digits), LONGEST_LIST).decode()
    if '<!' in document or document.count('<') > 3 * MOST_PRESETS:  # The plug-in writes no entities.
        raise ValueError('This is no list of presets.')
    return ET.fromstring(document)


def simplify(name):
    """The plug-in takes names for the same that differ only in capitals and accents."""
    return drop_accents(name).lower()


def add_presets(top, news):
    """What is new gets the next index and, where its name is taken, a number. Who sends something again adds nothing."""
    known = {preset.text for preset in top.iter('preset')}
    index = top.get('next')  # One for all of them, so that it never runs ahead of the clock.
    top.set('next', str(int(index) + 1))

    @functools.cache  # A list may name the same folder again and again.
    def look_into(folder):
        """The presets' names with the last number that each got, and the folders by their names."""
        return ({simplify(preset.get('name')): 1 for preset in folder.findall('preset')},
                {simplify(inner.get('Name')): inner for inner in folder.findall('Directory')})

    def merge(source, target, depth):
        if depth > DEEPEST_FOLDER:
            raise ValueError('There are too many folders inside each other.')
        numbers, folders = look_into(target)
        for preset in source.findall('preset'):
            if not re.fullmatch('[0-9A-Fa-f]+', preset.text or ''):
                raise ValueError('A preset is not compressed.')
            if preset.text in known:
                continue
            name = wanted = preset.attrib['name'][:LONGEST_NAME]
            while simplify(name) in numbers:
                numbers[simplify(wanted)] += 1
                name = f'{wanted} ({numbers[simplify(wanted)]})'
            numbers[simplify(name)] = 1
            known.add(preset.text)
            ET.SubElement(target, 'preset', name=name, compressed='1', ExchangeIndex=index).text = preset.text
        for folder in source.findall('Directory'):
            name = folder.attrib['Name'][:LONGEST_NAME]
            if simplify(name) not in folders:
                folders[simplify(name)] = ET.SubElement(target, 'Directory', Name=name)
            merge(folder, folders[simplify(name)], depth + 1)

    merge(news, top, 0)


def measure(presets):
    """How much of the room they take, from 0 to 1."""
    return max(len(ET.tostring(presets, 'utf-8')) / LONGEST_LIST, sum(1 for _ in presets.iter()) / MOST_PRESETS)


def take_presets(kind, data):
    news = unpack(data)
    with lock:
        file, presets = open_list(kind)
        before = measure(presets)
        add_presets(presets, news)
        if measure(presets) > before + (1 - before) / 4:  # So that nobody fills it alone.
            raise ValueError('There is no room for so many presets.')
        write_file(file, ET.tostring(presets, 'utf-8'))


class Handler(http.server.BaseHTTPRequestHandler):
    timeout = 30

    def reply(self, body='', status=200, **headers):
        data = body.encode()
        self.send_response(status)
        for name, value in {'Content-Type': 'text/plain', 'Content-Length': len(data), **headers}.items():
            self.send_header(name, value)
        self.end_headers()
        self.wfile.write(data)

    def answer(self, query):
        form = dict(parse_qsl(query, keep_blank_values=True, max_num_fields=9))
        page = urlsplit(self.path).path.rpartition('/')[2], form.get('cmd')
        if page == ('updatecheck.php', 'check'):
            self.reply(f"OK\n{find_product(form['product'])[0]}\n")
        elif page == ('updatecheck.php', 'redirect'):
            self.reply(status=302, Location=find_product(form['product'])[1])
        elif page == ('submitnoteprog.php', None):
            keep_note(form)
            self.reply()
        elif page == ('zyonlinepresetexchange.php', 'receive'):
            self.reply(pack(open_list(form['id'])[1]))
        elif page == ('zyonlinepresetexchange.php', 'send'):
            take_presets(form['id'], form['data'])
            self.reply('OK\n')
        else:
            self.reply('There is no such page.\n', 404)

    def do_GET(self):
        try:
            length = int(self.headers.get('Content-Length', 0))
            if not 0 <= length <= LONGEST_LIST:
                raise ValueError('This is too long.')
            self.answer(self.rfile.read(length).decode() if self.command == 'POST' else urlsplit(self.path).query)
        except Exception as error:
            self.log_error('%r', error)
            self.reply(f'The service could not do this: {error}\n', 500)

    do_POST = do_GET


class Server(socketserver.ThreadingTCPServer):  # http.server's own first looks for its name, which can take seconds.
    allow_reuse_address = daemon_threads = True
    request_queue_size = 100


if __name__ == '__main__':
    parser = argparse.ArgumentParser(description=__doc__, epilog='It prints its port as soon as it answers.')
    parser.add_argument('folder', type=Path, help='where it keeps everything')
    parser.add_argument('port', type=int, nargs='?', default=8080, help='with 0 the system chooses a free one')
    parser.add_argument('factor', type=int, nargs='?', default=0, help='the WebServiceCheckFactor of the plug-ins')
    options = parser.parse_args()
    ROOT, FACTOR = options.folder, options.factor
    for name in ('notes', 'presets'):
        (ROOT / name).mkdir(parents=True, exist_ok=True)
    (ROOT / 'versions.txt').touch()
    with Server(('', options.port), Handler) as server, contextlib.suppress(KeyboardInterrupt):
        print(server.server_address[1], flush=True)
        server.serve_forever()
