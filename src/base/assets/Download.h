#pragma once

#include <functional>
#include <string>

#include "objects/Component.h"

namespace Ostra {

// The result of a download.
struct DownloadResult {
  std::string address;
  std::string bytes;  // content of the file
  std::string error;  // empty after success
};

// Downloads whole files from the web or reads them from the package. A scene change cancels unfinished downloads.
class Download : public Component {
public:
  static constexpr const char* noConnection = "couldn't connect to host";

  static Download& Instance();

  using OnFinished = std::function<void(const DownloadResult&)>;
  using OnError = std::function<void(const std::string& error)>;
  RoutineHandle DownFile(const std::string& address, OnFinished onFinished, OnError onError);
  // If the connection fails, calls back with an empty text. After other errors, such as a failed name lookup, there
  // is no callback; they are logged.
  RoutineHandle DownFile(const std::string& address, std::function<void(const std::string& bytes)> onFinished);
  // Also passes `parameter` to `onFinished`.
  template <class Parameter, class Finished>
  RoutineHandle DownFile(const std::string& address, Parameter parameter, Finished onFinished, OnError onError) {
    return DownFile(
        address,
        [parameter = std::move(parameter), onFinished](const DownloadResult& fetch) { onFinished(fetch, parameter); },
        [address, onError](const std::string& error) {
          if (error == noConnection) logAddress(address);
          onError(error);
        });
  }

private:
  static void logAddress(const std::string& address);
  static Routine fetch(std::string address, std::function<void(const DownloadResult&)> onDone);
};

}  // namespace Ostra
