#include "sound/VideoPlayer.h"

#include <filesystem>

#include "canvas/Image.h"
#include "resources/Resources.h"
#include "values/Error.h"
#include "world/World.h"

namespace Ostra {

namespace {

std::shared_ptr<Asset> readVideo(const std::string& path, const std::string& bytes) {
  auto clip = std::make_shared<VideoClip>();
  ReadContext reading(path);
  TypeConverter<VideoClip>::read(parseJson(bytes, path), *clip, reading);
  if (!(clip->length > 0)) throw Error("the length of a video must be above 0");
  return clip;
}

}  // namespace

void VideoPlayer::load(const std::string& file) {
  clip_ = loadResource<VideoClip>("Videos/" + std::filesystem::path(file).replace_extension().string());
  state_ = State::Stopped;
  isReady_ = false;
}

void VideoPlayer::play() {
  if (state_ == State::Empty) throw Error("{} can't play: no video is loaded. Call load() first.", path());
  state_ = State::Playing;
  isShown_ = false;
  time_ = 0;
}

void VideoPlayer::stop() {
  if (state_ == State::Playing) state_ = State::Stopped;
}

void VideoPlayer::show() const {
  for (const Ref<Object>& target : targets)
    if (const Ref<RawImage> image = target ? target->component<RawImage>() : nullptr) image->texture = clip_->picture;
}

// Continues the video and raises its events. The player's own state is updated before each event, so listeners may call
// load(), play() and stop().
void VideoPlayer::onAnimation() {
  if (state_ == State::Empty) return;
  if (!isReady_) {
    isReady_ = true;
    if (!clip_) return;
    onReady();
    onResized();
  } else if (state_ == State::Playing && clip_ && !isShown_) {
    isShown_ = true;
    show();
    onFirstFrame();
  } else if (state_ == State::Playing) {
    constexpr double kTolerance = 1e-6;
    time_ += World::current().clock.unscaledDelta();
    if (clip_ && time_ + kTolerance < clip_->length) return;
    if (clip_ && loops)
      time_ -= clip_->length;
    else
      state_ = State::Stopped;
    onEnded();
  }
}

const AssetKindInfo kVideos = AssetKindInfo::of<VideoClip>({".video.json"}, readVideo);

const MemberTable<VideoClip> kVideoClip =
    Members<&VideoClip::length, &VideoClip::width, &VideoClip::height, &VideoClip::picture>{};

const MemberTable<VideoPlayer> kVideoPlayer = Members<&VideoPlayer::loops, &VideoPlayer::targets>{};

}  // namespace Ostra
