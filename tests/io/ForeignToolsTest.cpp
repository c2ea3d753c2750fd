#include "core/files/ZyFile.h"
#include "io/ZyResourcePack.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

namespace
{
/// Reads what was written here with Python's own parsers and writes it again with two other programs.
constexpr const char* script = R"(
import struct, subprocess, sys, xml.dom.minidom, xml.etree.ElementTree as tree, zlib

def outline(item):
    return (item.tag, item.attrib, ' '.join((item.text or '').split()), [outline(i) for i in item])

file = open('file.xml', 'rb').read()
compressed = zlib.decompress(open('compressed', 'rb').read())
assert outline(tree.fromstring(file)) == outline(tree.fromstring(compressed))
assert tree.fromstring(file).attrib['lines'] == 'a\nb'

pack = open('pack', 'rb').read()
zero, index_size, data_size = struct.unpack_from('<III', pack)
index = tree.fromstring(zlib.decompress(pack[12:12 + index_size]))
resource = index.find('resources/resource')
start = 12 + index_size + int(resource.attrib['offset'])
assert pack[start:start + int(resource.attrib['size'])] == b'data' and len(pack) == 12 + index_size + data_size

document = xml.dom.minidom.parseString(file)
open('pretty.xml', 'wb').write(document.toprettyxml(encoding='utf-8'))
open('compact.xml', 'wb').write(document.toxml().encode())
tree.ElementTree(tree.fromstring(file)).write('wide.xml', encoding='utf-16')
for name, options in (('format.xml', ['--format']), ('latin.xml', ['--format', '--encode', 'iso-8859-1']),
                      ('big-endian.xml', ['--pretty', '2', '--encode', 'utf-16be'])):
    result = subprocess.run(['xmllint', *options, 'file.xml'], capture_output=True, check=True)
    assert not result.stderr
    open(name, 'wb').write(result.stdout)
)";

void ExpectEqual(const ZyXMLItem& a, const ZyXMLItem& b)
{
    EXPECT_EQ(a.GetName(), b.GetName());
    EXPECT_EQ(a.GetText(), b.GetText());
    EXPECT_EQ(a.GetAttributes(), b.GetAttributes());
    ASSERT_EQ(a.GetSubItems().size(), b.GetSubItems().size());
    for (std::size_t i = 0; i < a.GetSubItems().size(); ++i)
        ExpectEqual(*a.GetSubItems()[i], *b.GetSubItems()[i]);
}
} // namespace

TEST(ForeignTools, ReadOurFilesAndWriteWhatWeRead)
{
    TemporaryFolder folder;
    const ZyString path = ZyFile::FromNative(folder.GetPath());
    const auto create = [&](const char* name) {
        return ZyStdFileStream(path + "/" + name, ZyStdFileStream::Mode::Create);
    };

    ZyXMLItem root("Größe");
    root.SetAttribute("value", "<&>\"'é中😀 x");
    root.SetText("1 < 2 && 3 > 2 'quoted' \"quoted\" " + ZyString(std::string(100, 'x')) + " é中😀 end");
    root.AddSubItem("item").AddSubItem("inner").SetAttribute("a", "1");
    root.AddSubItem("item").SetText("]]> <!-- -->");
    ZyXMLItem written;
    written.CopyFrom(root);
    written.SetAttribute("lines", "a\nb");
    ZyXML::WriteFile(written, path + "/file.xml");
    auto compressed = create("compressed");
    ZyXML::WriteCompressed(written, compressed);
    compressed.Close();
    ZyResourcePack resources;
    const std::string data = "data";
    resources.Add("x", std::as_bytes(std::span(data)));
    auto pack = create("pack");
    resources.Write(pack);
    pack.Close();

    std::ofstream(folder.GetPath() / "script.py") << script;
    ASSERT_EQ(std::system(("cd " + folder.GetPath().string() + " && python3 script.py").c_str()), 0);
    for (const char* name : {"wide.xml", "format.xml", "latin.xml", "big-endian.xml", "pretty.xml", "compact.xml"})
    {
        SCOPED_TRACE(name);
        ZyXMLItem read = ZyXML::ReadFile(path + "/" + name);
        EXPECT_TRUE(read.HasAttribute("lines"));
        read.RemoveAttribute("lines"); // Not every program writes a line end so that it can be read again.
        ExpectEqual(read, root);
    }
}
