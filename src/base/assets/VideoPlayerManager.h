#pragma once

#include <string>

#include "canvas/Image.h"
#include "sound/VideoPlayer.h"

namespace Ostra {

// Shows a film in an image of the interface, from its first frame on. The image's object ends with the film, so each
// film needs an image of its own.
class VideoPlayerManager : public Bindable {
public:
  Callback<> OnEnd;  // a film that doesn't loop is over

  void Play(Ref<RawImage> rawImage, const std::string& fileName, bool loop);
  void Stop();
  void PlayStop();  // as at the end of the film
  void Dispose();

private:
  void handleOnFirstFrame();
  void handleOnEnd();

  Ref<VideoPlayer> playerCtrl_;
  Ref<RawImage> targetImage_;
};

}  // namespace Ostra
