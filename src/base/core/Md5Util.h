#pragma once

#include <istream>
#include <string>
#include <string_view>

namespace Ostra::GenUtil::Util {

// MD5 hashes as 32 hexadecimal digits in upper case. Can be called from any thread.
class Md5Util {
public:
  static std::string Md5Sum(std::string_view bytes);
  static std::string Md5Sum(std::istream& stream);  // hash of the stream's content from the current position to the end
  static std::string Md5SumFile(const std::string& path);  // empty and logged if the file can't be read

  static bool CheckMd5(std::string_view bytes, std::string_view expected) {
    return CompareMd5(Md5Sum(bytes), expected);
  }
  static bool CheckMd5(std::istream& stream, std::string_view expected) { return CompareMd5(Md5Sum(stream), expected); }
  static bool CheckMd5File(const std::string& path, std::string_view expected) {
    return CompareMd5(Md5SumFile(path), expected);
  }
  static bool CompareMd5(std::string_view a, std::string_view b);  // compares two hashes, ignoring upper and lower case

  static std::string ToHexStr(std::string_view bytes);
};

}  // namespace Ostra::GenUtil::Util
