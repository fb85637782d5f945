/*
 * Checks how pictures are read and packed: PNG, JPEG and GIF bytes become pixels of four bytes
 * each, with row 0 at the bottom, and several pictures become one atlas. The helpers build their
 * input in memory, from a run of numbers or with the encoders of libjpeg-turbo and giflib, so no
 * test reads a picture from disk. The name handed to Decode has to turn up in its errors.
 */
#include "engine/render/image.h"
#include "engine/render/texture.h"

#include <gif_lib.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <turbojpeg.h>

namespace client {

// The run wraps at 256, so byte 36 is 252 and byte 37 is 3. As 7 is odd, a value comes back only
// after 256 bytes; neighbouring pixels differ in all channels, alpha too, and a shifted copy
// shows.
static Image Steps(int32_t width, int32_t height) {
    Image image(width, height);
    for (size_t i = 0; i < image.pixels.size(); ++i)
        image.pixels[i] = uint8_t(i * 7);
    return image;
}

TEST(ImageTest, PngKeepsEveryPixel) {
    Image image = Steps(5, 3);
    Image read = Image::Decode(image.EncodePng(), "a.png");
    EXPECT_EQ(read.width, 5);
    EXPECT_EQ(read.height, 3);
    EXPECT_EQ(read.pixels, image.pixels);
}

// White above, black below.
static std::string MakeJpeg(int32_t flags) {
    uint8_t pixels[16 * 16 * 3] = {};
    // 16 * 8 * 3 = 384 bytes are the first eight of the sixteen rows, which the encoder takes from
    // the top.
    std::fill_n(pixels, 16 * 8 * 3, 255);
    // Null and zero let tjCompress2 allocate the buffer, so it goes back through tjFree, and only
    // after the copy.
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    tjhandle encoder = tjInitCompress();
    tjCompress2(encoder, pixels, 16, 0, 16, TJPF_RGB, &bytes, &size, TJSAMP_444, 95, flags);
    std::string file(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(encoder);
    return file;
}

TEST(ImageTest, JpegStandsUpright) {
    Image image = Image::Decode(MakeJpeg(0), "a.jpg");
    // Row 1 is next to the bottom and so black; row 14 is near the top. The bounds leave room for
    // JPEG's losses.
    EXPECT_LT(image.Pixel(3, 1)[0], 10);
    EXPECT_GT(image.Pixel(3, 14)[0], 245);
    // A JPEG has no alpha, so its pixels must come out opaque.
    EXPECT_EQ(image.Pixel(3, 14)[3], 255);
}

TEST(ImageTest, WhatWouldTakeTooMuchIsRefused) {
    // The last argument limits the sides: 16 is one more than 15, as 5 is one more than 4 below.
    EXPECT_THAT([] { Image::Decode(MakeJpeg(0), "a.jpg", 15); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("16 by 16")));
    EXPECT_THAT([] { Image::Decode(Steps(5, 3).EncodePng(), "a.png", 4); },
                testing::Throws<std::runtime_error>());
    std::string file = MakeJpeg(TJFLAG_PROGRESSIVE);
    // The last scan runs from its start marker to the two bytes that end the file. Its copies go
    // in before those two, so the file stays well formed and small in pixels but costly to decode.
    const size_t last = file.rfind("\xff\xda"), end = file.size() - 2;
    const std::string scan = file.substr(last, end - last);
    for (int32_t i = 0; i < 1000; ++i)
        file.insert(end, scan);
    EXPECT_THAT([&] { Image::Decode(file, "a.jpg"); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("scans")));
}

// Red above and green below on an area of 3 by 10 pixels, whose left column stays clear; then a second
// picture.
static std::string MakeGif(bool isInterlaced) {
    std::string bytes;
    auto write = [](GifFileType* file, const GifByteType* data, int length) {
        static_cast<std::string*>(file->UserData)
            ->append(reinterpret_cast<const char*>(data), size_t(length));
        return length;
    };
    int error = 0;
    GifFileType* file = EGifOpen(&bytes, write, &error);
    const GifColorType colors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {9, 9, 9}};
    ColorMapObject* map = GifMakeMapObject(4, colors);
    EGifSetGifVersion(file, true);
    EGifPutScreenDesc(file, 3, 10, 2, 0, map);
    GifByteType control[4];
    // No disposal, no waiting for input, a delay of 5 hundredths of a second, and colour 3 as the
    // clear one.
    GraphicsControlBlock block{0, false, 5, 3};
    EGifGCBToExtension(&block, control);
    for (int32_t picture = 0; picture < 2; ++picture) {
        EGifPutExtension(file, GRAPHICS_EXT_FUNC_CODE, 4, control);
        EGifPutImageDesc(file, 0, 0, 3, 10, isInterlaced, nullptr);
        std::vector<int32_t> rows{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
        // An interlaced GIF stores every eighth row from 0, every eighth from 4, every fourth from
        // 2, then the odd ones. Each line below is coloured by its place in the picture, not by
        // its turn.
        if (isInterlaced)
            rows = {0, 8, 4, 2, 6, 1, 3, 5, 7, 9};
        for (int32_t y : rows) {
            auto color = GifPixelType(picture ? 2 : y >= 5);
            GifPixelType line[] = {3, color, color};
            EGifPutLine(file, line, 3);
        }
    }
    // The screen description took a copy of the map, so this one is ours to free.
    GifFreeMapObject(map);
    EGifCloseFile(file, &error);
    return bytes;
}

TEST(ImageTest, GifsShowTheirFirstPicture) {
    for (bool isInterlaced : {false, true}) {
        std::string gif = MakeGif(isInterlaced);
        EXPECT_TRUE(Image::IsGif(gif));
        Image image = Image::Decode(gif, "a.gif");
        ASSERT_EQ(image.width, 3);
        for (int32_t y = 0; y < 10; ++y) {
            EXPECT_EQ(image.Pixel(0, y)[3], 0);
            // Rows count from the bottom, so the red upper half is 5 to 9. The second picture is
            // all blue and would fail here.
            EXPECT_EQ(image.Pixel(1, y)[0], y >= 5 ? 255 : 0) << y;
            EXPECT_EQ(image.Pixel(2, y)[1], y >= 5 ? 0 : 255) << y;
        }
    }
}

TEST(ImageTest, DamagedPicturesNameTheFile) {
    std::string png = Steps(40, 40).EncodePng(), gif = MakeGif(false);
    // The cuts end in different parts: 20 bytes of the PNG stop after the width, 9 of the GIF
    // within its screen description, 13 before its colour table. With 12 bytes of colours and 8 of
    // control block, the picture's description spans bytes 33 to 42, so 40 cuts into it.
    for (const std::string& bytes :
         {std::string("no picture"), png.substr(0, png.size() / 2), png.substr(0, 20),
          std::string("\xFF\xD8\xFF"), std::string(), gif.substr(0, 9), gif.substr(0, 13), gif.substr(0, 40)})
        EXPECT_THAT([&] { Image::Decode(bytes, "UI/Bad.png"); },
                    testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("UI/Bad.png")));
}

TEST(AtlasTest, PicturesLieApartAndWhole) {
    std::vector<Image> images{Steps(100, 30), Steps(64, 128), Steps(300, 20), Steps(128, 128), Steps(7, 9)};
    // A null picture stands for a plain white area, and it too gets a rectangle, so image i has
    // rects[i + 1].
    std::vector<const Image*> pictures{nullptr};
    for (const Image& image : images)
        pictures.push_back(&image);
    std::vector<AtlasRect> rects;
    Image atlas = PackImages(pictures, 64, 1024, 1, rects);
    ASSERT_EQ(rects.size(), 6u);
    ASSERT_EQ(atlas.Pixel(int32_t(rects[0].x * atlas.width), int32_t(rects[0].y * atlas.height))[1], 255);
    // Each still has its own pixels, so none covers another.
    for (size_t i = 0; i < images.size(); ++i) {
        auto x = int32_t(rects[i + 1].x * atlas.width), y = int32_t(rects[i + 1].y * atlas.height);
        // Rectangles are fractions of the atlas. Equal widths mean that nothing was shrunk.
        EXPECT_EQ(rects[i + 1].width * atlas.width, images[i].width);
        for (int32_t row = 0; row < images[i].height; ++row)
            ASSERT_TRUE(std::equal(images[i].Pixel(0, row), images[i].Pixel(0, row) + images[i].width * 4,
                                   atlas.Pixel(x, y + row)));
        // Its edge goes on around it, where smoothing reads.
        EXPECT_TRUE(std::equal(atlas.Pixel(x, y), atlas.Pixel(x, y) + 4, atlas.Pixel(x - 1, y - 1)));
    }
}

TEST(AtlasTest, ShrinksPicturesThatDoNotFit) {
    Image large = Steps(256, 256);
    std::vector<AtlasRect> rects;
    // Two pictures of 256 by 256 can't share an atlas of that size, so each is halved to 128,
    // which is 0.5 of its width.
    Image atlas = PackImages({&large, &large}, 64, 256, 0, rects);
    EXPECT_EQ(atlas.width, 256);
    EXPECT_EQ(rects[1].width, 0.5f);
}

} // namespace client
