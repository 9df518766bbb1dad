#include "core/LzmaEncoder.h"

#include <lzma.h>

#include <algorithm>
#include <iterator>

#include "core/Bytes.h"
#include "core/FileUtil.h"

namespace Ostra::GenUtil::Util {

namespace {

constexpr uint32_t kDictionarySize = 1 << 22;

// Maximum number of bytes that one compressed byte can produce. LZMA can store 273 repeated bytes in 14 binary
// decisions, and each decision takes at least 0.022 bits.
constexpr uint64_t kMaxExpansion = 8192;

const char* errorText(lzma_ret result) {
  switch (result) {
    case LZMA_MEM_ERROR: return "out of memory";
    case LZMA_OPTIONS_ERROR: return "unknown coder properties";
    case LZMA_BUF_ERROR: return "the data ends too early";
    default: return "the data is damaged";
  }
}

// Runs a coder on the input. The output is limited to `maxLength` bytes.
template <class Start>
std::string run(const Start& start, lzma_options_lzma& options, std::string_view input, uint64_t maxLength) {
  const lzma_filter filters[] = {{LZMA_FILTER_LZMA1EXT, &options}, {LZMA_VLI_UNKNOWN, nullptr}};
  lzma_stream coder = LZMA_STREAM_INIT;
  const std::unique_ptr<lzma_stream, decltype(&lzma_end)> end(&coder, lzma_end);
  lzma_ret result = start(&coder, filters);

  coder.next_in = reinterpret_cast<const uint8_t*>(input.data());
  coder.avail_in = input.size();
  std::string output;
  while (result == LZMA_OK) {
    // The buffer can become one byte larger than `maxLength`, so that the coder always has free space and reaches the
    // end of the data.
    output.resize(std::min(maxLength + 1, std::max<uint64_t>(2 * output.size(), 4096)));
    coder.next_out = reinterpret_cast<uint8_t*>(output.data()) + coder.total_out;
    coder.avail_out = output.size() - coder.total_out;
    result = lzma_code(&coder, LZMA_FINISH);
  }
  if (result != LZMA_STREAM_END) throw Error("{}", errorText(result));
  output.resize(coder.total_out);
  return output;
}

std::string encode(std::string_view content) {
  lzma_options_lzma options{};
  lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
  options.dict_size = kDictionarySize;
  options.nice_len = 32;
  options.mf = LZMA_MF_BT4;

  ByteWriter writer;
  writer.little<uint8_t>((options.pb * 5 + options.lp) * 9 + options.lc);
  writer.little<uint32_t>(kDictionarySize);
  writer.little<int64_t>(content.size());
  return writer.take() + run(lzma_raw_encoder, options, content, UINT64_MAX - 1);
}

std::string decode(std::string_view packed) {
  ByteReader reader(packed);
  const auto properties = reader.little<uint8_t>();
  lzma_options_lzma options{};
  options.lc = properties % 9;
  options.lp = properties / 9 % 5;
  options.pb = properties / 45;
  const auto dictionary = reader.little<uint32_t>();
  const auto length = reader.little<int64_t>();
  const std::string_view stream = reader.bytes(reader.left());
  if (length < 0 || static_cast<uint64_t>(length) > stream.size() * kMaxExpansion)
    throw Error("{} compressed bytes can't contain {} bytes", stream.size(), length);

  // The dictionary needn't be larger than the content.
  options.dict_size = static_cast<uint32_t>(std::min<int64_t>(dictionary, length));
  options.ext_flags = LZMA_LZMA1EXT_ALLOW_EOPM;
  lzma_set_ext_size(options, length);
  return run(lzma_raw_decoder, options, stream, static_cast<uint64_t>(length));
}

std::optional<std::string> logFailures(
    const char* doing, std::string (*code)(std::string_view), std::string_view input) {
  try {
    return code(input);
  } catch (const std::exception& error) {
    Log::error("{} LZMA: {}", doing, error.what());
    return std::nullopt;
  }
}

bool codeStream(std::optional<std::string> (*code)(std::string_view), std::istream& input, std::ostream& output) {
  try {
    const std::string content(std::istreambuf_iterator<char>(input), {});
    const std::optional<std::string> result = code(content);
    if (result) output << *result << std::flush;
    return result && output;
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return false;
  }
}

}  // namespace

std::optional<std::string> LzmaEncoder::Encode(std::string_view content) {
  return logFailures("Writing", encode, content);
}
std::optional<std::string> LzmaEncoder::Decode(std::string_view packed) {
  return logFailures("Reading", decode, packed);
}

bool LzmaEncoder::Encode(std::istream& input, std::ostream& output) { return codeStream(Encode, input, output); }
bool LzmaEncoder::Decode(std::istream& input, std::ostream& output) { return codeStream(Decode, input, output); }

bool LzmaEncoder::EncodeFile(const std::string& inputPath, const std::string& outputPath) {
  return FileUtil::OpenFile(
      inputPath, outputPath, [](std::istream& input, std::ostream& output) { return Encode(input, output); });
}

bool LzmaEncoder::DecodeFile(const std::string& inputPath, const std::string& outputPath) {
  return FileUtil::OpenFile(
      inputPath, outputPath, [](std::istream& input, std::ostream& output) { return Decode(input, output); });
}

}  // namespace Ostra::GenUtil::Util
