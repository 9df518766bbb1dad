#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "world/Files.h"
#include "world/Log.h"

namespace Ostra::GenUtil::Util {

// Accesses files by their full paths, for callers that can continue after a failure. If a file can't be opened, read,
// written or deleted, that is logged, and the result is false or none.
class FileUtil {
public:
  // Opens one or two files and calls `use` with them. Returns false if that fails, or if `use` returns false.
  template <class Use>
  static bool OpenFile(const std::string& path, FileMode mode, const Use& use) {
    return guard([&] {
      FileStream file(path, mode);
      return succeeds(use, file) && (file.close(), true);
    });
  }
  template <class Use>
  static bool OpenFile(const std::string& path, const Use& use) {
    return OpenFile(path, FileMode::Open, use);
  }
  template <class Use>
  static bool OpenFile(const std::string& inputPath, const std::string& outputPath, const Use& use) {
    return guard([&] {
      FileStream input(inputPath, FileMode::Open), output(outputPath, FileMode::Create);
      return succeeds(use, input, output) && (output.close(), true);
    });
  }
  // Opens any kind of stream, not only files: `make` opens the stream. If it returns null, OpenFile returns false.
  using StreamMaker = std::function<std::unique_ptr<std::iostream>(const std::string& path)>;
  template <class Use>
  static bool OpenFile(const std::string& path, const StreamMaker& make, const Use& use) {
    return guard([&] {
      const std::unique_ptr<std::iostream> stream = make(path);
      return stream && succeeds(use, *stream);
    });
  }

  static bool DeleteFile(const std::string& path);
  // Returns false if `content` is none.
  static bool WriteFile(const std::string& path, std::optional<std::string_view> content);
  // Returns the text of a UTF-8 file, without its byte order mark.
  static std::optional<std::string> ReadFile(const std::string& path);

  static std::string GetDirParent(const std::string& folder);  // the parent folder: "a/b/" for "a/b/c" and for "a/b/c/"
  static std::string GetFileParent(const std::string& file);
  static std::string CombinePath(const std::string& first, const std::string& second);
  // Replaces each backslash by "/"; a folder gets a "/" at the end.
  static std::string FormatPath(std::string path, bool isFolder);

  // Receives the number of the current file, from 1, and the number of all files.
  using Progress = std::function<void(int number, int count, const std::string& path)>;
  // Calls `onFile` for each file below a folder in alphabetical order. Skips files with a path that matches the regular
  // expression `excluded`, but calls `onProgress` for them, too.
  static void ForeachFiles(const std::string& folder, const std::string& excluded,
      const std::function<void(const std::string& path)>& onFile, const Progress& onProgress = {});
  // Calls `onFile` with the path of each file and the path of its output file. The output has the same relative path in
  // `outputFolder`. If `onlyNewer` is true, skips each file that isn't newer than its output.
  static void ForeachFiles(const std::string& folder, const std::string& outputFolder, const std::string& excluded,
      bool onlyNewer, const std::function<void(const std::string& input, const std::string& output)>& onFile,
      const Progress& onProgress = {});
  static void ForeachFiles(const std::string& folder, const std::string& outputFolder, const std::string& excluded,
      bool onlyNewer, const std::function<void(FileStream& input, FileStream& output)>& onFile,
      const Progress& onProgress = {});

private:
  template <class Work>
  static bool guard(const Work& work) {
    try {
      return work();
    } catch (const std::exception& error) {
      Log::error("{}", error.what());
      return false;
    }
  }

  template <class Use, class... Streams>
  static bool succeeds(const Use& use, Streams&... streams) {
    if constexpr (std::is_void_v<std::invoke_result_t<const Use&, Streams&...>>) {
      use(streams...);
      return true;
    } else {
      return use(streams...);
    }
  }
};

}  // namespace Ostra::GenUtil::Util
