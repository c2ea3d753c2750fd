#pragma once

#include "drawing/ZyBitmap.h"
#include "io/ZyMemoryStream.h"
#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

/// Runs ImageMagick's convert in a folder of its own.
class ImageMagick
{
public:
    bool Convert(const std::string& arguments) const
    {
        return std::system(("cd '" + m_folder.GetPath().string() + "' && convert " + arguments).c_str()) == 0;
    }

    std::vector<std::byte> ReadFile(const std::string& name) const
    {
        std::ifstream file(m_folder.GetPath() / name, std::ios::binary);
        std::vector<std::byte> data;
        std::transform(std::istreambuf_iterator<char>(file), {}, std::back_inserter(data),
                       [](char byte) { return std::byte(byte); });
        return data;
    }

    void WriteFile(const std::string& name, std::span<const std::byte> data) const
    {
        std::ofstream(m_folder.GetPath() / name, std::ios::binary)
            .write(reinterpret_cast<const char*>(data.data()), static_cast<std::streamsize>(data.size()));
    }

    /// The pixels of a picture as ImageMagick reads it.
    ZyBitmap ReadPicture(const std::string& name, ZySize size) const
    {
        ZyBitmap bitmap(size);
        if (Convert(name + " -depth 8 BGRA:pixels"))
        {
            const auto pixels = ReadFile("pixels");
            if (pixels.size() == static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y) * sizeof(ZyColor))
                std::ranges::copy(pixels, reinterpret_cast<std::byte*>(bitmap.GetRow(0)));
        }
        return bitmap;
    }

private:
    TemporaryFolder m_folder;
};
