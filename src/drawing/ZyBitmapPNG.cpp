#include "core/ZyException.h"
#include "core/files/ZyStream.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyBitmap.h"
#include "io/ZyMemoryStream.h"
#include "io/ZySaveFile.h"

#include <csetjmp>
#include <exception>
#include <png.h>

namespace
{
/// A libpng structure on a stream.
///
/// libpng reports errors by a long jump. It must not pass objects with destructors, and an exception must not pass
/// libpng: so everything that calls libpng runs in Try, and what the stream throws is kept until after the jump.
class PNGFile
{
public:
    using Destroy = void (*)(png_structpp, png_infopp);

    PNGFile(ZyStream& stream, png_structp png, Destroy destroy) : m_stream(stream), m_png(png), m_destroy(destroy)
    {
        if (!m_png)
            throw ZyException("Could not initialize libpng.");
        m_info = png_create_info_struct(m_png);
        if (!m_info)
        {
            m_destroy(&m_png, nullptr);
            throw ZyException("Could not initialize libpng info structure.");
        }
    }
    ~PNGFile() { m_destroy(&m_png, &m_info); }
    PNGFile(const PNGFile&) = delete;
    PNGFile& operator=(const PNGFile&) = delete;

    png_structp GetPNG() { return m_png; }
    png_infop GetInfo() { return m_info; }

    /// Throws the stream's exception, or the message when libpng finds an error. The action creates no objects.
    template <typename Action>
    void Try(const char* message, Action action)
    {
        if (Run(action))
            return;
        if (m_streamError)
            std::rethrow_exception(m_streamError);
        throw ZyException(ZyTranslate(message));
    }

    /// For what follows in the stream. A picture that lacks its end is as good.
    void ReadEnd()
    {
        Run([this] { png_read_end(m_png, nullptr); });
    }

    static void Read(png_structp png, png_bytep data, std::size_t size)
    {
        const bool isComplete = Get(png).Keep([&](ZyStream& stream) {
            return stream.Read({reinterpret_cast<std::byte*>(data), size}) == size;
        });
        if (!isComplete)
            png_error(png, "read error");
    }
    static void Write(png_structp png, png_bytep data, std::size_t size)
    {
        const bool isWritten = Get(png).Keep([&](ZyStream& stream) {
            stream.Write({reinterpret_cast<const std::byte*>(data), size});
            return true;
        });
        if (!isWritten)
            png_error(png, "write error");
    }
    static void Flush(png_structp) {}

    [[noreturn]] static void OnError(png_structp png, png_const_charp) { png_longjmp(png, 1); }
    static void OnWarning(png_structp, png_const_charp) {}

private:
    static PNGFile& Get(png_structp png) { return *static_cast<PNGFile*>(png_get_io_ptr(png)); }

    template <typename Action>
    bool Run(const Action& action)
    {
        if (setjmp(png_jmpbuf(m_png)))
            return false;
        action();
        return true;
    }

    template <typename Action>
    bool Keep(Action action) noexcept
    {
        try
        {
            return action(m_stream);
        }
        catch (...)
        {
            m_streamError = std::current_exception();
            return false;
        }
    }

    ZyStream& m_stream;
    png_structp m_png;
    png_infop m_info = nullptr;
    Destroy m_destroy;
    std::exception_ptr m_streamError;
};

void DestroyReader(png_structpp png, png_infopp info) { png_destroy_read_struct(png, info, nullptr); }

/// Whatever the file holds, its rows arrive as pixels of ours.
void RequestPixels(png_structp png)
{
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
    png_set_bgr(png);
    png_set_interlace_handling(png);
}

/// The rows as libpng takes them.
std::vector<png_bytep> GetRows(ZyBitmap& bitmap)
{
    std::vector<png_bytep> rows;
    for (int y = 0; y < bitmap.GetHeight(); ++y)
        rows.push_back(reinterpret_cast<png_bytep>(bitmap.GetRow(y)));
    return rows;
}
} // namespace

void ZyBitmap::LoadPNG(ZyStream& stream)
{
    constexpr auto message = "Error loading a PNG file.";
    PNGFile file(stream, png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, PNGFile::OnError, PNGFile::OnWarning),
                 DestroyReader);
    const png_structp png = file.GetPNG();
    const png_infop info = file.GetInfo();
    file.Try(message, [&] {
        png_set_read_fn(png, &file, PNGFile::Read);
        png_read_info(png, info);
        RequestPixels(png);
    });

    ZyBitmap loaded(
        ZySize{static_cast<int>(png_get_image_width(png, info)), static_cast<int>(png_get_image_height(png, info))},
        true);
    std::vector<png_bytep> rows = GetRows(loaded);
    file.Try(message, [&] { png_read_image(png, rows.data()); });
    file.ReadEnd();
    Swap(loaded);
}

void ZyBitmap::SavePNG(ZyStream& stream) const
{
    if (IsEmpty())
        throw ZyException("Empty image cannot be saved to PNG.");
    PNGFile file(stream, png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, PNGFile::OnError, PNGFile::OnWarning),
                 png_destroy_write_struct);
    const png_structp png = file.GetPNG();
    const png_infop info = file.GetInfo();
    file.Try("Error saving a PNG file.", [&] {
        png_set_write_fn(png, &file, PNGFile::Write, PNGFile::Flush);
        png_set_compression_level(png, 9);
        png_set_IHDR(png, info, static_cast<png_uint_32>(m_size.x), static_cast<png_uint_32>(m_size.y), 8,
                     PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                     PNG_FILTER_TYPE_DEFAULT);
        png_set_bgr(png);
        png_write_info(png, info);
        for (int y = 0; y < m_size.y; ++y)
            png_write_row(png, reinterpret_cast<png_const_bytep>(GetRow(y)));
        png_write_end(png, info);
    });
}

void ZyBitmap::SavePNG(const ZyString& path) const
{
    ZyMemoryStream file;
    SavePNG(file);
    ZySaveFile(path, file.GetData(), ZyDurability::Replaceable);
}
