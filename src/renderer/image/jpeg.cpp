#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

#include <jerror.h>

#include "renderer/image/codecs.h"
#include "renderer/image/pixels.h"

namespace engine {

// libjpeg leaves a failed call through onError, which jumps back. Functions that call setjmp therefore hold nothing
// that needs a destructor.

struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf failed;
};

static void onError(j_common_ptr codec) {
    std::longjmp(static_cast<JpegErrors*>(codec->err)->failed, 1);
}

/// The library fills in what a cut or broken file lacks, and only warns. To us such a picture is damaged.
static void onMessage(j_common_ptr codec, int) {
    const int message = codec->err->msg_code;
    const bool cut = message == JWRN_JPEG_EOF && codec->is_decompressor &&
                     jpeg_has_multiple_scans(reinterpret_cast<j_decompress_ptr>(codec));
    if (cut || message == JWRN_HIT_MARKER) onError(codec);
}

static jpeg_error_mgr* prepare(JpegErrors& errors) {
    jpeg_std_error(&errors);
    errors.error_exit = onError;
    errors.emit_message = onMessage;
    return &errors;
}

/// A few bytes can ask for one more run over the whole picture; no real file needs many.
static void limitScans(j_common_ptr codec) {
    if (reinterpret_cast<j_decompress_ptr>(codec)->input_scan_number > 100) onError(codec);
}

static bool readPicture(jpeg_decompress_struct& jpeg, JpegErrors& errors, jpeg_progress_mgr& progress,
                        std::string_view file, Bitmap& bitmap) {
    if (setjmp(errors.failed)) return false;

    jpeg_create_decompress(&jpeg);
    jpeg.progress = &progress;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);

    const bool grey = jpeg.jpeg_color_space == JCS_GRAYSCALE;
    if (!grey) jpeg.out_color_space = JCS_RGB;
    bitmap.format = grey ? PixelFormat::I8 : PixelFormat::RGB888;
    bitmap.width = static_cast<int>(jpeg.image_width);
    bitmap.height = static_cast<int>(jpeg.image_height);
    // A block of 64 pixels takes at least one bit.
    if (!bitmap.allocate(file.size() * 8 * 64)) return false;

    jpeg_start_decompress(&jpeg);
    const size_t rowBytes = static_cast<size_t>(jpeg.output_width) * jpeg.output_components;
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = bitmap.pixels.getBytes() + jpeg.output_scanline * rowBytes;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return true;
}

bool readJpeg(std::string_view file, Bitmap& bitmap) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg{};
    jpeg.err = prepare(errors);
    jpeg_progress_mgr progress{};
    progress.progress_monitor = limitScans;
    bitmap.premultipliedAlpha = false;
    const bool read = readPicture(jpeg, errors, progress, file, bitmap);
    jpeg_destroy_decompress(&jpeg);
    return read;
}

static bool writePicture(jpeg_compress_struct& jpeg, JpegErrors& errors, std::FILE* file, const uint8_t* pixels,
                         int width, int height, int quality) {
    if (setjmp(errors.failed)) return false;

    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, file);
    jpeg.image_width = width;
    jpeg.image_height = height;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);

    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        // The library's row type isn't const, but it only reads the row.
        auto* row = const_cast<JSAMPROW>(pixels + static_cast<size_t>(jpeg.next_scanline) * width * 3);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    return true;
}

std::string writeJpeg(const Bitmap& bitmap, int quality) {
    Data converted;
    const PixelFormat format = convertDataToFormat(bitmap.pixels.getBytes(), bitmap.pixels.getSize(), bitmap.format,
                                                   PixelFormat::RGB888, converted);
    if (format != PixelFormat::RGB888) return {};
    const Data& pixels = converted.isNull() ? bitmap.pixels : converted;

    char* bytes = nullptr;
    size_t size = 0;
    std::FILE* memory = open_memstream(&bytes, &size);
    if (!memory) return {};
    JpegErrors errors;
    jpeg_compress_struct jpeg{};
    jpeg.err = prepare(errors);
    const bool written = writePicture(jpeg, errors, memory, pixels.getBytes(), bitmap.width, bitmap.height, quality);
    jpeg_destroy_compress(&jpeg);
    std::fclose(memory);

    std::string file = written ? std::string(bytes, size) : std::string();
    std::free(bytes);
    return file;
}

}  // namespace engine
