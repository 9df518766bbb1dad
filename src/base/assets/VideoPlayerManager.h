#pragma once

#include <string>

#include "canvas/Image.h"
#include "sound/VideoPlayer.h"

namespace Ostra {

// Plays a video in an image of the interface. The image's object is destroyed at the end, so each video needs its own
// image.
class VideoPlayerManager : public CallbackReceiver {
public:
  Callback<> OnEnd;  // called when a video has ended; a video with a loop ends only by PlayStop()

  void Play(Ref<RawImage> rawImage, const std::string& fileName, bool loop);
  void Stop();
  void PlayStop();  // ends the video at once, as if it had reached its end
  void Dispose();

private:
  void handleOnFirstFrame();
  void handleOnEnd();

  Ref<VideoPlayer> playerCtrl_;
  Ref<RawImage> targetImage_;
};

}  // namespace Ostra
