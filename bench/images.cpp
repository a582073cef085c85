// Loading 100 picture files of 1024 x 1024 from memory, beside the plain libraries doing the same.

#include <benchmark/benchmark.h>
#include <jpeglib.h>
#include <png.h>

#include <random>

#include "renderer/image/Image.h"
#include "renderer/image/codecs.h"
#include "renderer/image/pixels.h"
#include "renderer/image/textureDecoders.h"

using namespace engine;

namespace {

constexpr int side = 1024, fileCount = 100;

/// Soft shapes with a little noise, as painted pictures have.
Bitmap makeBitmap(PixelFormat format) {
    Bitmap bitmap;
    bitmap.width = bitmap.height = side;
    bitmap.format = format;
    bitmap.premultipliedAlpha = false;
    bitmap.allocate(side * side);
    std::minstd_rand random;
    uint8_t* pixel = bitmap.pixels.getBytes();
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const int noise = random() % 4;
            *pixel++ = static_cast<uint8_t>(x / 4 + noise);
            *pixel++ = static_cast<uint8_t>(y / 4 + noise);
            *pixel++ = static_cast<uint8_t>((x * x + y * y) / 8192 + noise);
            if (format == PixelFormat::RGBA8888) *pixel++ = static_cast<uint8_t>((x ^ y) / 64 * 17);
        }
    }
    return bitmap;
}

void decode(benchmark::State& state, const std::string& file) {
    for (auto _ : state) {
        for (int i = 0; i < fileCount; ++i) {
            Image image;
            if (!image.initWithImageData(reinterpret_cast<const unsigned char*>(file.data()), file.size())) abort();
            benchmark::DoNotOptimize(image.getData());
        }
    }
    state.SetItemsProcessed(state.iterations() * fileCount);
}

void decodePng(benchmark::State& state) {
    decode(state, writePng(makeBitmap(PixelFormat::RGBA8888), false));
}
BENCHMARK(decodePng)->Unit(benchmark::kMillisecond);

/// libpng's own row by row reader, with the plainest loop for the alpha that every loaded picture gets.
void decodePngPlainly(benchmark::State& state) {
    struct Source {
        const char* bytes;
    };
    const std::string file = writePng(makeBitmap(PixelFormat::RGBA8888), false);
    for (auto _ : state) {
        for (int i = 0; i < fileCount; ++i) {
            png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
            png_infop info = png_create_info_struct(png);
            Source source{file.data()};
            png_set_read_fn(png, &source, [](png_structp png, png_bytep to, size_t count) {
                auto& source = *static_cast<Source*>(png_get_io_ptr(png));
                std::memcpy(to, source.bytes, count);
                source.bytes += count;
            });
            png_read_info(png, info);
            auto* pixels = static_cast<uint8_t*>(std::malloc(side * side * 4));
            for (int y = 0; y < side; ++y) png_read_row(png, pixels + y * side * 4, nullptr);
            for (uint8_t* pixel = pixels; pixel != pixels + side * side * 4; pixel += 4) {
                for (int channel = 0; channel < 3; ++channel) {
                    pixel[channel] = static_cast<uint8_t>(pixel[channel] * (pixel[3] + 1) >> 8);
                }
            }
            png_destroy_read_struct(&png, &info, nullptr);
            benchmark::DoNotOptimize(pixels);
            std::free(pixels);
        }
    }
    state.SetItemsProcessed(state.iterations() * fileCount);
}
BENCHMARK(decodePngPlainly)->Unit(benchmark::kMillisecond);

void decodeJpeg(benchmark::State& state) {
    decode(state, writeJpeg(makeBitmap(PixelFormat::RGB888), 90));
}
BENCHMARK(decodeJpeg)->Unit(benchmark::kMillisecond);

void decodeJpegPlainly(benchmark::State& state) {
    const std::string file = writeJpeg(makeBitmap(PixelFormat::RGB888), 90);
    for (auto _ : state) {
        for (int i = 0; i < fileCount; ++i) {
            jpeg_decompress_struct jpeg{};
            jpeg_error_mgr errors;
            jpeg.err = jpeg_std_error(&errors);
            jpeg_create_decompress(&jpeg);
            jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
            jpeg_read_header(&jpeg, TRUE);
            jpeg_start_decompress(&jpeg);
            auto* pixels = static_cast<uint8_t*>(std::malloc(side * side * 3));
            while (jpeg.output_scanline < jpeg.output_height) {
                JSAMPROW row = pixels + jpeg.output_scanline * side * 3;
                jpeg_read_scanlines(&jpeg, &row, 1);
            }
            jpeg_destroy_decompress(&jpeg);
            benchmark::DoNotOptimize(pixels);
            std::free(pixels);
        }
    }
    state.SetItemsProcessed(state.iterations() * fileCount);
}
BENCHMARK(decodeJpegPlainly)->Unit(benchmark::kMillisecond);

/// What a texture in another format costs before it goes to the graphics card.
void convert(benchmark::State& state) {
    const auto from = static_cast<PixelFormat>(state.range(0)), to = static_cast<PixelFormat>(state.range(1));
    const Bitmap bitmap = makeBitmap(from);
    Data converted;
    for (auto _ : state) {
        convertDataToFormat(bitmap.pixels.getBytes(), bitmap.pixels.getSize(), from, to, converted);
        benchmark::DoNotOptimize(converted.getBytes());
    }
    state.SetBytesProcessed(state.iterations() * bitmap.pixels.getSize());
}
BENCHMARK(convert)
    ->ArgNames({"from", "to"})
    ->ArgsProduct({{int(PixelFormat::RGBA8888), int(PixelFormat::RGB888)},
                   {int(PixelFormat::RGB565), int(PixelFormat::RGBA4444), int(PixelFormat::I8)}})
    ->Unit(benchmark::kMicrosecond);

/// Textures in formats that no card here takes.
void decodeTexture(benchmark::State& state) {
    std::minstd_rand random;
    std::string packed(side * side, '\0');
    for (char& byte : packed) byte = static_cast<char>(random());
    const auto* bytes = reinterpret_cast<const uint8_t*>(packed.data());
    std::string pixels(side * side * 4, '\0');
    auto* to = reinterpret_cast<uint8_t*>(pixels.data());
    for (auto _ : state) {
        switch (state.range(0)) {
            case 0:
                decodePVRTC(bytes, side, side, false, to);
                break;
            case 1:
                decodePVRTC(bytes, side, side, true, to);
                break;
            case 2:
                decodeETC1Image(bytes, side, side, to);
                break;
            case 3:
                decodeATC(bytes, side, side, PixelFormat::ATC_INTERPOLATED_ALPHA, to);
                break;
            default:
                decodeS3TC(bytes, side, side, PixelFormat::S3TC_DXT1, to);
        }
    }
}
BENCHMARK(decodeTexture)->DenseRange(0, 4)->Unit(benchmark::kMillisecond);

}  // namespace
