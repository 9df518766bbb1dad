#pragma once

#include <istream>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

namespace Ostra::GenUtil::Util {

// LZMA with a header of its own: 5 bytes of coder properties, the length of the content in 8, then the stream without
// an end marker. Damaged input is logged, and the answer is none or false. Any thread may ask.
class LzmaEncoder {
public:
  static std::optional<std::string> Encode(std::string_view content);
  static std::optional<std::string> Decode(std::string_view packed);

  // These read their input whole: its length comes first.
  static bool Encode(std::istream& input, std::ostream& output);
  static bool Decode(std::istream& input, std::ostream& output);
  static bool EncodeFile(const std::string& inputPath, const std::string& outputPath);
  static bool DecodeFile(const std::string& inputPath, const std::string& outputPath);
};

}  // namespace Ostra::GenUtil::Util
