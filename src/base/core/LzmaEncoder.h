#pragma once

#include <istream>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

namespace Ostra::GenUtil::Util {

// Compresses to the format of .lzma files: 5 bytes with the encoder's properties, 8 bytes with the length of the
// content, then the compressed data without an end marker. Damaged input is logged; the result is then none or false.
// Can be called from any thread.
class LzmaEncoder {
public:
  static std::optional<std::string> Encode(std::string_view content);
  static std::optional<std::string> Decode(std::string_view packed);

  // These functions read the whole input into memory first.
  static bool Encode(std::istream& input, std::ostream& output);
  static bool Decode(std::istream& input, std::ostream& output);
  static bool EncodeFile(const std::string& inputPath, const std::string& outputPath);
  static bool DecodeFile(const std::string& inputPath, const std::string& outputPath);
};

}  // namespace Ostra::GenUtil::Util
