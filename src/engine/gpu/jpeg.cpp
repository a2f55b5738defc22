#include "engine/gpu/jpeg.hpp"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <stdexcept>
#include <string>

#include <jpeglib.h>

namespace ladle {
namespace {

constexpr int mostScans = 100;  // each goes over all pixels, and takes only a few bytes of the file

/// The library knows one way to give up: a jump. So all that has to be freed lives here, outside of what it leaves.
class Decoder {
 public:
  Decoder() {
    jpeg_.err = jpeg_std_error(&errors_);
    jpeg_.client_data = this;
    errors_.error_exit = giveUp;
    errors_.emit_message = [](j_common_ptr jpeg, int level) {
      if (level < 0) giveUp(jpeg);  // damaged, and it would go on in grey
    };
    progress_.progress_monitor = [](j_common_ptr jpeg) {
      if (of(jpeg).jpeg_.input_scan_number > mostScans) of(jpeg).refuse("it has too many scans");
    };
  }
  Decoder(const Decoder&) = delete;
  ~Decoder() { jpeg_destroy_decompress(&jpeg_); }

  Picture read(std::span<const std::byte> file, int largestSide) {
    if (setjmp(way_) != 0) throw std::runtime_error(std::string("broken JPEG picture: ") + reason_);
    jpeg_create_decompress(&jpeg_);
    jpeg_.progress = &progress_;
    jpeg_mem_src(&jpeg_, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg_, TRUE);
    if (int(std::max(jpeg_.image_width, jpeg_.image_height)) > largestSide) refuse("it is too large");

    jpeg_.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg_);
    picture_ = Picture({int(jpeg_.output_width), int(jpeg_.output_height)});
    for (int y = picture_.size.y - 1; y >= 0; --y) {
      JSAMPROW row = picture_.pixel(0, y);
      jpeg_read_scanlines(&jpeg_, &row, 1);
    }
    return std::move(picture_);
  }

 private:
  static Decoder& of(j_common_ptr jpeg) { return *static_cast<Decoder*>(jpeg->client_data); }
  [[noreturn]] static void giveUp(j_common_ptr jpeg) {
    jpeg->err->format_message(jpeg, of(jpeg).reason_);
    std::longjmp(of(jpeg).way_, 1);
  }
  [[noreturn]] void refuse(const char* reason) {
    std::snprintf(reason_, sizeof reason_, "%s", reason);
    std::longjmp(way_, 1);
  }

  jpeg_decompress_struct jpeg_{};
  jpeg_error_mgr errors_{};
  jpeg_progress_mgr progress_{};
  std::jmp_buf way_;
  char reason_[JMSG_LENGTH_MAX] = "";
  Picture picture_;
};

}  // namespace

bool isJpeg(std::span<const std::byte> file) {
  return file.size() >= 2 && file[0] == std::byte{0xFF} && file[1] == std::byte{0xD8};
}

Picture readJpeg(std::span<const std::byte> file, int largestSide) {
  return Decoder().read(file, largestSide);
}

}  // namespace ladle
