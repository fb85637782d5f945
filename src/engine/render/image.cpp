/*
 * Turns PNG, JPEG and GIF files into RGBA pixels, and pixels back into PNG. Decode picks the
 * reader by the first bytes; each reader learns the size from the head and passes it through
 * MakeImage before memory for the pixels is taken. Rows are kept lowest first, while the files
 * begin at the top, so each way in or out turns the picture over. Whatever goes wrong ends in
 * Fail, as an exception that names the picture.
 */
#include "engine/render/image.h"

#include <algorithm>
#include <cstring>
#include <gif_lib.h>
#include <memory>
#include <png.h>
#include <stdexcept>
#include <turbojpeg.h>

namespace client {

[[noreturn]] static void Fail(std::string_view name, const std::string& why) {
    throw std::runtime_error("Picture " + std::string(name) + ": " + why);
}

// Takes 64 bits so that a PNG's unsigned 32-bit size is compared as it is; 4,000,000,000 would
// turn negative in an int32_t and be reported wrongly.
static Image MakeImage(int64_t width, int64_t height, int32_t largest, std::string_view name) {
    if (width < 1 || height < 1 || width > largest || height > largest)
        Fail(name, "its size is " + std::to_string(width) + " by " + std::to_string(height));
    return Image(int32_t(width), int32_t(height));
}

// Reads a file from memory. The library leaves each of its functions by a jump when something is wrong, so
// those that call it here hold nothing that would have to be given back.
class PngReader {
public:
    PngReader(std::string_view bytes, std::string_view name) : m_Bytes(bytes), m_Name(name) {
        // The library gets `this` for OnError, and an empty function that swallows warnings.
        m_Png =
            png_create_read_struct(PNG_LIBPNG_VER_STRING, this, &OnError, [](png_structp, const char*) {});
        m_Info = m_Png ? png_create_info_struct(m_Png) : nullptr;
    }
    ~PngReader() { png_destroy_read_struct(&m_Png, &m_Info, nullptr); }
    // A copy would destroy the same structures twice, and the library would still point to the
    // first reader.
    PngReader(const PngReader&) = delete;

    // The image and the row pointers live here, between two calls that may be left by a jump, so
    // their destructors run as usual.
    Image Read(int32_t largest) {
        if (!m_Info || !ReadHead())
            Fail(m_Name, m_Error);
        Image image = MakeImage(png_get_image_width(m_Png, m_Info), png_get_image_height(m_Png, m_Info),
                                largest, m_Name);
        std::vector<png_bytep> rows;
        // The file's first row is the top one and goes to the highest y.
        for (int32_t y = image.height; y-- > 0;)
            rows.push_back(image.Pixel(0, y));
        if (!ReadRows(rows.data()))
            Fail(m_Name, m_Error);
        return image;
    }

private:
    bool ReadHead() {
        // Gives 0 at first, and something else when OnError jumps back. ReadRows needs its own,
        // since this one is void once the function returns.
        if (setjmp(png_jmpbuf(m_Png)) != 0)
            return false;
        // Each part of the file has a checksum; a second one, of all pixels, takes a third of the time.
#ifdef PNG_IGNORE_ADLER32
        png_set_option(m_Png, PNG_IGNORE_ADLER32, PNG_OPTION_ON);
#endif
        png_set_read_fn(m_Png, this, &OnRead);
        png_read_info(m_Png, m_Info);
        // Whatever the file holds, these lead to four bytes per pixel, the row length Image has:
        // 16 bits shrink to 8, palettes and small depths are expanded, grey is tripled, and a
        // missing alpha becomes 255. They take effect with png_read_update_info.
        png_set_scale_16(m_Png);
        png_set_expand(m_Png);
        png_set_gray_to_rgb(m_Png);
        png_set_add_alpha(m_Png, 255, PNG_FILLER_AFTER);
        png_set_interlace_handling(m_Png);
        png_read_update_info(m_Png, m_Info);
        return true;
    }
    bool ReadRows(png_bytepp rows) {
        if (setjmp(png_jmpbuf(m_Png)) != 0)
            return false;
        png_read_image(m_Png, rows);
        // Reads on to the end mark, so a file cut off behind its pixels fails as well.
        png_read_end(m_Png, nullptr);
        return true;
    }
    static void OnRead(png_structp png, png_bytep to, size_t size) {
        std::string_view& bytes = static_cast<PngReader*>(png_get_io_ptr(png))->m_Bytes;
        // The library expects exactly this many bytes and can't be told of fewer. png_error
        // doesn't return, so the copy stays within the bytes.
        if (size > bytes.size())
            png_error(png, "it ends too early");
        std::memcpy(to, bytes.data(), size);
        bytes.remove_prefix(size);
    }
    // Must not return to the library, hence the jump. The reason is kept in the reader, where Read
    // finds it.
    [[noreturn]] static void OnError(png_structp png, const char* why) {
        static_cast<PngReader*>(png_get_error_ptr(png))->m_Error = why;
        png_longjmp(png, 1);
    }

    std::string_view m_Bytes, m_Name;
    std::string m_Error;
    png_structp m_Png = nullptr;
    png_infop m_Info = nullptr;
};

static Image DecodeJpeg(std::string_view bytes, std::string_view name, int32_t largest) {
    // Freed by the pointer, also when Fail throws.
    std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
    auto data = reinterpret_cast<const unsigned char*>(bytes.data());
    int width, height, sampling, colours;
    if (tjDecompressHeader3(decoder.get(), data, bytes.size(), &width, &height, &sampling, &colours) != 0)
        Fail(name, tjGetErrorStr2(decoder.get()));
    Image image = MakeImage(width, height, largest, name);
    // Each scan of a progressive one goes over the whole picture, and 20,000 of them take few bytes.
    if (tjDecompress2(decoder.get(), data, bytes.size(), image.pixels.data(), width, 0, height, TJPF_RGBA,
                      TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS) != 0)
        Fail(name, tjGetErrorStr2(decoder.get()));
    return image;
}

// Reads what stands before the first picture, and that picture.
class GifReader {
public:
    GifReader(std::string_view bytes, std::string_view name, int32_t largest)
        : m_Bytes(bytes), m_Name(name), m_Largest(largest) {
        int error = 0;
        // Opening already reads the file's head through Read, so m_Bytes must be set by then.
        m_File = {DGifOpen(this, &Read, &error), &Close};
        if (!m_File)
            Fail(m_Name, GifErrorString(error));
    }

    Image FirstPicture() {
        // -1 matches no index, so without an extension that names a clear colour every known one
        // is painted.
        int32_t clearColor = -1;
        for (;;) {
            GifRecordType type;
            Check(DGifGetRecordType(m_File.get(), &type));
            if (type == IMAGE_DESC_RECORD_TYPE)
                return ReadPicture(clearColor);
            if (type != EXTENSION_RECORD_TYPE)
                Fail(m_Name, "there is no picture in it");
            int code = 0;
            GifByteType* data = nullptr;
            // An extension comes in blocks until data is null. The first byte of each is its
            // length, and the bytes behind it are what the conversion expects.
            for (Check(DGifGetExtension(m_File.get(), &code, &data)); data;
                 Check(DGifGetExtensionNext(m_File.get(), &data))) {
                GraphicsControlBlock control;
                if (code == GRAPHICS_EXT_FUNC_CODE &&
                    DGifExtensionToGCB(data[0], data + 1, &control) == GIF_OK)
                    clearColor = control.TransparentColor;
            }
        }
    }

private:
    Image ReadPicture(int32_t clearColor) {
        Check(DGifGetImageDesc(m_File.get()));
        const GifImageDesc& part = m_File->Image;
        // The picture has the size of the whole screen, and the part may cover less. What it
        // leaves out, like its clear pixels, stays as the new image had it.
        Image image = MakeImage(m_File->SWidth, m_File->SHeight, m_Largest, m_Name);
        // The part's own colours go before those of the file.
        const ColorMapObject* colors = part.ColorMap ? part.ColorMap : m_File->SColorMap;
        if (!colors || part.Left < 0 || part.Top < 0 || part.Width < 1 ||
            part.Left + part.Width > image.width || part.Top + part.Height > image.height)
            Fail(m_Name, "it has no colours, or a part beyond its edges");
        std::vector<GifPixelType> line(size_t(part.Width));
        auto readRows = [&](int32_t first, int32_t step) {
            for (int32_t y = first; y < part.Height; y += step) {
                Check(DGifGetLine(m_File.get(), line.data(), part.Width));
                for (int32_t x = 0; x < part.Width; ++x) {
                    int32_t index = line[size_t(x)];
                    // An index past the table has no colour to look up and is treated like a clear
                    // one.
                    if (index == clearColor || index >= colors->ColorCount)
                        continue;
                    const GifColorType& color = colors->Colors[index];
                    const uint8_t pixel[] = {color.Red, color.Green, color.Blue, 255};
                    // Turned over: with a height of 100 and Top = 10, the part's first row goes to
                    // y = 89.
                    std::ranges::copy(pixel, image.Pixel(part.Left + x, image.height - 1 - part.Top - y));
                }
            }
        };
        // Interlaced rows come in four rounds. For 10 rows these are 0 and 8, then 4, then 2 and
        // 6, then the odd ones.
        if (part.Interlace) {
            readRows(0, 8);
            readRows(4, 8);
            readRows(2, 4);
            readRows(1, 2);
        } else {
            readRows(0, 1);
        }
        return image;
    }

    void Check(int result) const {
        if (result != GIF_OK)
            Fail(m_Name, GifErrorString(m_File->Error));
    }
    // Unlike the PNG reader's, it may return fewer bytes than asked for; the library takes that as
    // an error, which Check reports.
    static int Read(GifFileType* file, GifByteType* to, int length) {
        auto reader = static_cast<GifReader*>(file->UserData);
        size_t count = std::min(size_t(length), reader->m_Bytes.size());
        std::memcpy(to, reader->m_Bytes.data(), count);
        reader->m_Bytes.remove_prefix(count);
        return int(count);
    }
    static void Close(GifFileType* file) { DGifCloseFile(file, nullptr); }

    std::string_view m_Bytes, m_Name;
    int32_t m_Largest;
    std::unique_ptr<GifFileType, void (*)(GifFileType*)> m_File{nullptr, &Close};
};

// The name serves for messages alone; the kind is told by the bytes. `largest` bounds width and
// height separately.
Image Image::Decode(std::string_view bytes, std::string_view name, int32_t largest) {
    if (bytes.starts_with("\x89PNG"))
        return PngReader(bytes, name).Read(largest);
    if (bytes.starts_with("\xFF\xD8"))
        return DecodeJpeg(bytes, name, largest);
    if (IsGif(bytes))
        return GifReader(bytes, name, largest).FirstPicture();
    Fail(name, "neither PNG, JPEG nor GIF");
}

// Each pixel is the mean of a square of four. An odd last row or column is left out, so 5 becomes
// 2, and a side of 1 becomes 0.
Image Image::Halved() const {
    Image half(width / 2, height / 2);
    for (int32_t y = 0; y < half.height; ++y) {
        for (int32_t x = 0; x < half.width; ++x) {
            // The right neighbour lies 4 bytes further on. Adding 2 rounds to the nearest: 10, 11,
            // 11 and 11 give 45 / 4 = 11, where cutting off would give 10.
            const uint8_t *low = Pixel(2 * x, 2 * y), *high = Pixel(2 * x, 2 * y + 1);
            for (int32_t i = 0; i < 4; ++i)
                half.Pixel(x, y)[i] = uint8_t((low[i] + low[i + 4] + high[i] + high[i + 4] + 2) / 4);
        }
    }
    return half;
}

std::string Image::EncodePng() const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = width;
    png.height = height;
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST; // to read, too: a third of the time, for drawings that are hardly larger
    // An upper bound for any content, so one attempt is enough. Writing then sets it to the true
    // size, to which the string is cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, 0);
    // The negative row length tells the library that the lowest row comes first in memory.
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, pixels.data(), -width * 4, nullptr))
        Fail("to write", png.message);
    bytes.resize(size);
    return bytes;
}

} // namespace client
