#include "engine/render/image.h"
#include "engine/render/texture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <turbojpeg.h>

namespace client {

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

TEST(ImageTest, JpegStandsUpright) {
    uint8_t pixels[16 * 16 * 3] = {}; // white above, black below
    std::fill_n(pixels, 16 * 8 * 3, 255);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    tjhandle encoder = tjInitCompress();
    tjCompress2(encoder, pixels, 16, 0, 16, TJPF_RGB, &bytes, &size, TJSAMP_444, 95, 0);
    std::string file(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(encoder);

    Image image = Image::Decode(file, "a.jpg");
    EXPECT_LT(image.Pixel(3, 1)[0], 10);
    EXPECT_GT(image.Pixel(3, 14)[0], 245);
    EXPECT_EQ(image.Pixel(3, 14)[3], 255);
}

TEST(ImageTest, DamagedPicturesNameTheFile) {
    std::string png = Steps(40, 40).EncodePng();
    for (const std::string& bytes : {std::string("no picture"), png.substr(0, png.size() / 2),
                                     png.substr(0, 20), std::string("\xFF\xD8\xFF"), std::string()})
        EXPECT_THAT([&] { Image::Decode(bytes, "UI/Bad.png"); },
                    testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("UI/Bad.png")));
}

TEST(AtlasTest, PicturesLieApartAndWhole) {
    std::vector<Image> images{Steps(100, 30), Steps(64, 128), Steps(300, 20), Steps(128, 128), Steps(7, 9)};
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
    Image atlas = PackImages({&large, &large}, 64, 256, 0, rects);
    EXPECT_EQ(atlas.width, 256);
    EXPECT_EQ(rects[1].width, 0.5f);
}

} // namespace client
