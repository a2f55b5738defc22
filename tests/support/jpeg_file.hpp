/*
 * Makes a small JPEG in memory with libjpeg, row by row, so that tests need no picture file.
 */
#pragma once
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include <jpeglib.h>

namespace ladle {

/// The bytes of a grey JPEG picture whose upper half is white, and its lower black.
inline std::string jpegFile(unsigned width, unsigned height) {
  jpeg_compress_struct jpeg{};
  jpeg_error_mgr errors{};
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  // As bytes is null, libjpeg allocates the buffer itself and leaves it to the caller, hence the
  // free() below.
  jpeg_mem_dest(&jpeg, &bytes, &size);
  jpeg.image_width = width;
  jpeg.image_height = height;
  jpeg.input_components = 1;
  jpeg.in_color_space = JCS_GRAYSCALE;
  // Has to follow the colour space, from which it derives its settings.
  jpeg_set_defaults(&jpeg);
  jpeg_start_compress(&jpeg, TRUE);
  for (unsigned y = 0; y < height; ++y) {
    // The half is rounded down: of 5 rows, 2 are white and 3 black.
    std::vector<JSAMPLE> pixels(width, y < height / 2 ? 255 : 0);
    JSAMPROW row = pixels.data();
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  std::string file(bytes, bytes + size);
  jpeg_destroy_compress(&jpeg);
  std::free(bytes);
  return file;
}

}  // namespace ladle
