#pragma once

#include <functional>
#include <string>

#include "objects/Component.h"

namespace Ostra {

// What an address gave.
struct WebFetch {
  std::string address;
  std::string bytes;  // a text is UTF-8
  std::string error;  // empty when all went well
};

// Fetches whole files, from the web or out of the package. It goes with the scene, and so does what isn't there yet.
class Download : public Component {
public:
  static constexpr const char* noConnection = "couldn't connect to host";

  static Download& Instance();

  using OnFinished = std::function<void(const WebFetch&)>;
  using OnError = std::function<void(const std::string& error)>;
  RoutineHandle DownFile(const std::string& address, OnFinished onFinished, OnError onError);
  // Without a connection there are no bytes; any other error is logged, and nobody is called.
  RoutineHandle DownFile(const std::string& address, std::function<void(const std::string& bytes)> onFinished);
  // The parameter comes back with the file.
  template <class Parameter, class Finished>
  RoutineHandle DownFile(const std::string& address, Parameter parameter, Finished onFinished, OnError onError) {
    return DownFile(
        address,
        [parameter = std::move(parameter), onFinished](const WebFetch& fetch) { onFinished(fetch, parameter); },
        [address, onError](const std::string& error) {
          if (error == noConnection) logAddress(address);
          onError(error);
        });
  }

private:
  static void logAddress(const std::string& address);
  static Routine fetch(std::string address, std::function<void(const WebFetch&)> onDone);
};

}  // namespace Ostra
