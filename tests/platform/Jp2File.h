#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include <openjpeg.h>

/// Writes a lossless JPEG 2000 file with four resolutions; \a sample gives band k of pixel (x, y).
inline bool writeJp2(const std::string &name, int width, int height, int bands,
                     const std::function<int(int x, int y, int k)> &sample, int tileSize = 0)
{
    opj_cparameters_t parameters;
    opj_set_default_encoder_parameters(&parameters);
    parameters.numresolution = 4;
    parameters.tcp_numlayers = 1;
    parameters.cp_disto_alloc = 1;
    parameters.tile_size_on = tileSize > 0;
    parameters.cp_tdx = parameters.cp_tdy = tileSize;

    opj_image_cmptparm_t bandParameters[4] = {};
    for (int k = 0; k < bands; ++k) {
        bandParameters[k].dx = bandParameters[k].dy = 1;
        bandParameters[k].w = OPJ_UINT32(width);
        bandParameters[k].h = OPJ_UINT32(height);
        bandParameters[k].prec = 8;
    }
    opj_image_t *image = opj_image_create(OPJ_UINT32(bands), bandParameters,
                                          bands < 3 ? OPJ_CLRSPC_GRAY : OPJ_CLRSPC_SRGB);
    image->x1 = OPJ_UINT32(width);
    image->y1 = OPJ_UINT32(height);
    for (int k = 0; k < bands; ++k) {
        for (int i = 0; i < width * height; ++i)
            image->comps[k].data[i] = sample(i % width, i / width, k);
    }

    const bool isWrapped = name.size() < 4 || name.compare(name.size() - 4, 4, ".jpc") != 0;
    opj_codec_t *codec = opj_create_compress(isWrapped ? OPJ_CODEC_JP2 : OPJ_CODEC_J2K);
    opj_stream_t *stream = opj_stream_create_default_file_stream(name.c_str(), OPJ_FALSE);
    const bool isWritten = stream && opj_setup_encoder(codec, &parameters, image)
                           && opj_start_compress(codec, image, stream) && opj_encode(codec, stream)
                           && opj_end_compress(codec, stream);
    opj_stream_destroy(stream);
    opj_destroy_codec(codec);
    opj_image_destroy(image);
    return isWritten;
}
