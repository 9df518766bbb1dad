#include "core/Md5Util.h"

#include <openssl/evp.h>

#include <memory>

#include "core/FileUtil.h"
#include "core/LetterCase.h"

namespace Ostra::GenUtil::Util {

namespace {

class Md5 {
public:
  Md5() : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free) { check(EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr)); }
  void add(std::string_view bytes) { check(EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size())); }
  std::string text() {
    char digest[16];
    check(EVP_DigestFinal_ex(context_.get(), reinterpret_cast<unsigned char*>(digest), nullptr));
    return Md5Util::ToHexStr({digest, sizeof digest});
  }

private:
  static void check(int result) {
    if (result != 1) throw Error("The crypto library offers no MD5");
  }
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_;
};

}  // namespace

std::string Md5Util::Md5Sum(std::string_view bytes) {
  Md5 md5;
  md5.add(bytes);
  return md5.text();
}

std::string Md5Util::Md5Sum(std::istream& stream) {
  Md5 md5;
  for (char piece[16384]; stream.read(piece, sizeof piece), stream.gcount() > 0;)
    md5.add({piece, static_cast<size_t>(stream.gcount())});
  return md5.text();
}

std::string Md5Util::Md5SumFile(const std::string& path) {
  std::string sum;
  FileUtil::OpenFile(path, [&](FileStream& file) { sum = Md5Sum(file); });
  return sum;
}

bool Md5Util::CompareMd5(std::string_view a, std::string_view b) { return equalIgnoringCase(a, b); }

std::string Md5Util::ToHexStr(std::string_view bytes) {
  static constexpr char kHex[] = "0123456789ABCDEF";
  std::string text;
  text.reserve(2 * bytes.size());
  for (const char byte : bytes) {
    text += kHex[static_cast<unsigned char>(byte) >> 4];
    text += kHex[byte & 15];
  }
  return text;
}

}  // namespace Ostra::GenUtil::Util
