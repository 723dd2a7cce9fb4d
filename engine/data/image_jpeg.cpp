#include <turbojpeg.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/core/log.h"
#include "engine/data/image_files.h"
#include "engine/data/image_kinds.h"

namespace {

using Codec = std::unique_ptr<void, int (*)(tjhandle)>;

int format_of(Pixels pixels) {
    switch (pixels) {
        case Pixels::rgba8: return TJPF_RGBA;
        case Pixels::rgb8: return TJPF_RGB;
        default: return TJPF_GRAY;
    }
}

}  // namespace

Image decode_jpeg(BytesView file) {
    const Codec codec(tjInitDecompress(), tjDestroy);
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (tjDecompressHeader3(codec.get(), file.data(), file.size(), &width, &height, &sampling, &colors) != 0) return {};
    // Colours come as the graphics card wants them: to widen them later takes longer than to read them.
    Image image = claimed_image(width, height, colors == TJCS_GRAY ? Pixels::one8 : Pixels::rgba8, file);
    if (image.empty()) return {};
    const int format = format_of(image.pixels);
    const int result = tjDecompress2(
        codec.get(),
        file.data(),
        file.size(),
        image.bytes.data(),
        width,
        0,
        height,
        format,
        TJFLAG_LIMITSCANS
    );
    if (result == 0) return image;
    // Many cameras write files that are only nearly right, so what can be shown of one is shown.
    if (tjGetErrorCode(codec.get()) != TJERR_WARNING) return {};
    log_warning("a JPEG picture is damaged: %s", tjGetErrorStr2(codec.get()));
    return image;
}

Bytes encode_jpeg(const Image& image, double quality) {
    if (image.empty()) return {};
    if (image.pixels == Pixels::one_float) return encode_jpeg(image.as(Pixels::one8), quality);
    const Codec codec(tjInitCompress(), tjDestroy);
    const int sampling = image.pixels == Pixels::one8 ? TJSAMP_GRAY : TJSAMP_420;
    const int percent = std::clamp(static_cast<int>(std::lround(quality * 100)), 1, 100);
    unsigned long size = tjBufSize(image.width, image.height, sampling);
    Bytes file(size);
    u8* start = file.data();
    const int result = tjCompress2(
        codec.get(),
        image.bytes.data(),
        image.width,
        0,
        image.height,
        format_of(image.pixels),
        &start,
        &size,
        sampling,
        percent,
        TJFLAG_NOREALLOC
    );
    if (result != 0) return {};
    file.resize(size);
    return file;
}
