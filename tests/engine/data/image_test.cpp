/*
 * Decodes, encodes, converts, cuts and scales tiny pictures, and mostly compares whole images. Two
 * constants written out in hex, one solid and one half transparent, are both the expected result
 * of decoding the sample files and the input of the later tests. Damaged input is made from the
 * same samples, by cutting them or overwriting their sizes, and must give an empty image.
 */
#include "engine/data/image.h"

#include <filesystem>

#include "engine/data/image_files.h"
#include "engine/data/text_forms.h"
#include "engine/files/read_file.h"
#include "tests/kit/game_test.h"

namespace {

using ImageTest = GameTest;

// Relative, so the tests must be started from the folder that holds tests/. One test goes through
// everything in here, so a new sample must also pass when it is cut off.
const std::filesystem::path FOLDER = "tests/fuzz/seeds/image";

// The digits replace the pixels as they are, so they must fit the size: 3 x 2 pixels of rgb8 take
// 18 bytes, or 36 digits.
Image picture(int width, int height, Pixels pixels, std::string_view hex) {
    Image image(width, height, pixels);
    image.bytes = from_hex(hex).value();
    return image;
}

// What the files show: red, green and blue above white, black and a blue that differs in every channel.
const Image SOLID = picture(3, 2, Pixels::rgb8, "ff000000ff000000ffffffff000000336699");
// The colours of SOLID, each with an alpha of 0x80, so dropping the alpha must give exactly SOLID.
const Image HALF_SEEN = picture(3, 2, Pixels::rgba8, "ff00008000ff00800000ff80ffffff800000008033669980");

// An exact comparison also notices swapped channels and rows in the wrong order, since the two
// rows differ.
TEST_F(ImageTest, ReadsEveryKindOfFile) {
    for (const char* name :
         {"rgb.png",
          "interlaced.png",
          "palette.png",
          "rgb.webp",
          "rgb.bmp",
          "palette.bmp",
          "rgb.tga",
          "runs.tga",
          "palette.tga"})
        EXPECT_EQ(decode_image(read_file(FOLDER / name).value()), SOLID) << name;
    for (const char* name : {"alpha.png", "alpha.webp", "alpha.bmp", "alpha.tga"})
        EXPECT_EQ(decode_image(read_file(FOLDER / name).value()), HALF_SEEN) << name;
    // JPEG loses detail, so one pixel is compared roughly: its blue is 0x99, and 153 / 255 = 0.6.
    const Image jpeg = decode_image(read_file(FOLDER / "rgb.jpg").value());
    EXPECT_EQ(jpeg.width, 3);
    EXPECT_NEAR(jpeg.color(2, 1).b, 0.6, 0.1);
}

// The step of 1 / 65535 would vanish if the file went through 8 bits on its way to floats.
TEST_F(ImageTest, KeepsAll16BitsOfAHeightMap) {
    const Image heights = decode_image(read_file(FOLDER / "grey_16_bit.png").value());
    ASSERT_EQ(heights.pixels, Pixels::one_float);
    const f32 expected[] = {0, 1 / 65535.0f, 32768 / 65535.0f, 1};
    EXPECT_TRUE(std::ranges::equal(heights.numbers(), expected));
}

TEST_F(ImageTest, CutOffFilesGiveNothingButALineInTheLog) {
    for (const auto& file : std::filesystem::directory_iterator(FOLDER)) {
        if (file.path().extension() == ".jpg") continue;  // of these, what is there can be seen
        const Bytes whole = read_file(file).value();
        // Otherwise the line about the previous file would be taken for one about this file.
        log.clear();
        EXPECT_TRUE(decode_image(BytesView(whole).first(whole.size() * 2 / 3)).empty()) << file;
        EXPECT_TRUE(logged("ERROR: can't read a picture")) << file;
    }
}

// Four bytes of 0x7F land on the size. In the BMP they are the width, 0x7F7F7F7F or over two
// thousand million; in a TGA they are width and height of two bytes each, 32639 x 32639. The file
// is far too short for either.
TEST_F(ImageTest, RefusesSizesThatTheFileCannotHold) {
    struct Claim {
        const char* file;
        size_t size_at;
    };
    for (const Claim& claim : {Claim{"rgb.bmp", 18}, {"runs.tga", 12}, {"rgb.tga", 12}}) {
        Bytes file = read_file(FOLDER / claim.file).value();
        std::fill_n(&file[claim.size_at], 4, 0x7F);
        EXPECT_TRUE(decode_image(file).empty()) << claim.file;
    }
}

TEST_F(ImageTest, WritesPngWithoutLossAndJpegByQuality) {
    for (const Pixels pixels : {Pixels::rgba8, Pixels::rgb8, Pixels::one8}) {
        const Image image = HALF_SEEN.as(pixels);
        EXPECT_EQ(decode_image(encode_png(image)), image);
    }
    // Red rises evenly with x, so the value to expect after the loss is known: 48 / 63 at x = 48.
    Image slope(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) slope.set_color(x, y, {x / 63.0f, y / 63.0f, 0.5});
    const Bytes good = encode_jpeg(slope, 0.92);
    EXPECT_LT(encode_jpeg(slope, 0.22).size(), good.size());
    EXPECT_NEAR(decode_image(good).color(48, 16).r, 48 / 63.0, 0.02);
    // An empty image gives no bytes, rather than a file without pixels.
    EXPECT_TRUE(encode_png({}).empty());
    EXPECT_TRUE(encode_jpeg({}, 1).empty());
}

TEST_F(ImageTest, ConvertsBetweenChannels) {
    EXPECT_EQ(HALF_SEEN.as(Pixels::rgb8), SOLID);
    // A single channel is the red one: the reds of SOLID are ff, 00, 00, ff, 00 and 33.
    EXPECT_EQ(SOLID.as(Pixels::one8), picture(3, 2, Pixels::one8, "ff0000ff0033"));
    EXPECT_EQ(SOLID.as(Pixels::one_float).as(Pixels::rgba8), SOLID.as(Pixels::one8).as(Pixels::rgba8));
    EXPECT_EQ(SOLID.as(Pixels::rgba8).color(2, 1), (Color{0x33 / 255.0f, 0x66 / 255.0f, 0x99 / 255.0f, 1}));
}

// What sticks out is cut off and not filled up: from (2, 1) a part of 9 x 9 has one pixel left,
// and from (-1, -1) one of 2 x 2 has only the corner. With nothing inside, the image is empty.
TEST_F(ImageTest, CutsAndPutsWhatLiesInside) {
    EXPECT_EQ(SOLID.part(1, 0, 2, 1), picture(2, 1, Pixels::rgb8, "00ff000000ff"));
    EXPECT_EQ(SOLID.part(2, 1, 9, 9), picture(1, 1, Pixels::rgb8, "336699"));
    EXPECT_EQ(SOLID.part(-1, -1, 2, 2), picture(1, 1, Pixels::rgb8, "ff0000"));
    EXPECT_TRUE(SOLID.part(3, 0, 1, 1).empty());
    EXPECT_TRUE(SOLID.part(-5, 0, 2, 2).empty());

    Image sheet(4, 4);
    // Only the first column and the second row of SOLID fall inside, so its white pixel at (0, 1)
    // lands on (3, 0). The next put() misses the sheet altogether.
    sheet.put(SOLID, 3, -1);
    sheet.put(SOLID, 0, 9);
    EXPECT_EQ(sheet.color(3, 0), (Color{1, 1, 1, 1}));
    EXPECT_TRUE(sheet.part(0, 0, 3, 4).all_transparent());
    EXPECT_FALSE(sheet.all_transparent());
    EXPECT_TRUE(sheet.any_transparent());
    EXPECT_FALSE(SOLID.any_transparent());
}

// In a plain picture each result must equal the input exactly, at the corners too, where the
// filter reaches over the edge. The sizes shrink it to one pixel, shrink it a little and enlarge
// it.
TEST_F(ImageTest, ResizesWithoutChangingPlainColours) {
    Image plain(5, 7);
    for (int i = 0; i < 35; ++i) plain.set_color(i % 5, i / 5, {0.2, 0.4, 0.6, 0.8});
    for (const Resize how : {Resize::bilinear, Resize::lanczos})
        for (const int size : {1, 3, 20}) {
            const Image result = plain.resized(size, size, how);
            EXPECT_EQ(result.width, size);
            EXPECT_EQ(result.color(0, 0), plain.color(0, 0));
            EXPECT_EQ(result.color(size - 1, size - 1), plain.color(0, 0));
        }
    EXPECT_EQ(SOLID.resized(3, 2, Resize::lanczos), SOLID);
    EXPECT_TRUE(Image().resized(4, 4, Resize::bilinear).empty());
}

TEST_F(ImageTest, ResizesSmoothlyAndWithoutDarkRims) {
    const Image step = picture(2, 1, Pixels::one8, "00c8");
    // The four new centres lie at -0.25, 0.25, 0.75 and 1.25 of the old pixels: 0, a quarter of
    // 200, three quarters of it, and 200, which is 00, 32, 96 and c8.
    EXPECT_EQ(step.resized(4, 1, Resize::bilinear), picture(4, 1, Pixels::one8, "003296c8"));
    const Image rim = picture(2, 1, Pixels::rgba8, "ffffffff00000000");  // white beside what can't be seen
    // Colours count by their alpha: the half transparent result stays white, where a plain average
    // would turn it grey.
    EXPECT_EQ(rim.resized(1, 1, Resize::bilinear), picture(1, 1, Pixels::rgba8, "ffffff80"));
}

// Each level halves the last, rounded down but not below 1, so 9 x 2 gives 4 x 1 first. The full
// size is not in the list.
TEST_F(ImageTest, MipmapsEndInOnePixel) {
    std::string sizes;
    for (const Image& image : Image(9, 2).mipmaps()) sizes += fill_text("%dx%d ", image.width, image.height);
    EXPECT_EQ(sizes, "4x1 2x1 1x1 ");
    EXPECT_TRUE(Image().mipmaps().empty());
}

}  // namespace
