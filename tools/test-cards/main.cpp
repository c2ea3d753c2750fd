// Paints the test cards as PNG files into a folder, and compares them with the files of another one:
//
//     test-cards FOLDER [--compare FOLDER]
//
// A picture that differs by more than one level anywhere is reported. To accept what changed, paint into the folder
// that the tests compare with: test-cards tests/data/test-cards

#include "Cards.h"
#include "core/files/ZyFile.h"
#include "io/ZyStdFileStream.h"

#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>

namespace
{
using Path = std::filesystem::path;

constexpr struct
{
    const char* fileName;
    ZyBitmap (*paint)();
} cards[] = {
    {"shapes.png", PaintShapes},     {"pictures.png", PaintPictures}, {"text.png", PaintText},
    {"spectrum.png", PaintSpectrum}, {"curves.png", PaintManyCurves},
};

ZyBitmap Load(const Path& path)
{
    ZyStdFileStream file(path.string(), ZyStdFileStream::Mode::Read);
    ZyBitmap picture;
    picture.LoadPNG(file);
    return picture;
}

bool IsClose(ZyColor a, ZyColor b)
{
    return std::abs(a.blue - b.blue) <= 1 && std::abs(a.green - b.green) <= 1 && std::abs(a.red - b.red) <= 1 &&
           std::abs(a.alpha - b.alpha) <= 1;
}

/// How many pixels differ by more than one level.
int CountDifferences(const ZyBitmap& a, const ZyBitmap& b)
{
    if (a.GetSize() != b.GetSize())
        return a.GetWidth() * a.GetHeight();
    int count = 0;
    for (int y = 0; y < a.GetHeight(); ++y)
        for (int x = 0; x < a.GetWidth(); ++x)
            count += !IsClose(a.GetRow(y)[x], b.GetRow(y)[x]);
    return count;
}
} // namespace

int main(int argumentCount, char** arguments)
{
    const bool isComparing = argumentCount == 4 && std::string_view(arguments[2]) == "--compare";
    if (argumentCount != 2 && !isComparing)
    {
        std::cerr << "usage: test-cards FOLDER [--compare FOLDER]\n";
        return 2;
    }
    try
    {
        const Path folder = arguments[1];
        std::filesystem::create_directories(folder);
        int differentCards = 0;
        for (const auto& [fileName, paint] : cards)
        {
            const ZyBitmap picture = paint();
            picture.SavePNG(ZyFile::FromNative(folder / fileName));
            const int differences = isComparing ? CountDifferences(picture, Load(Path(arguments[3]) / fileName)) : 0;
            differentCards += differences > 0;
            if (differences > 0)
                std::cerr << (folder / fileName).string() << " has " << differences << " different pixels\n";
        }
        return differentCards > 0;
    }
    catch (const std::exception& exception)
    {
        std::cerr << exception.what() << '\n';
        return 1;
    }
}
