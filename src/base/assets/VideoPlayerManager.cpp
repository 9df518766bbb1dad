#include "assets/VideoPlayerManager.h"

#include "app/OperatingSystem.h"
#include "core/EventHelper.h"
#include "world/Global.h"

namespace Ostra {

namespace {

constexpr int kFrameRate = 30, kDefaultRate = -1;

}  // namespace

void VideoPlayerManager::Play(Ref<RawImage> rawImage, const std::string& fileName, bool loop) {
  service<OperatingSystem>().targetFrameRate = kDefaultRate;
  targetImage_ = rawImage;
  if (!playerCtrl_) playerCtrl_ = rawImage->object().add<VideoPlayer>();
  if (playerCtrl_->state() == VideoPlayer::State::Playing) Stop();
  playerCtrl_->loops = loop;
  playerCtrl_->targets = {rawImage->object()};
  playerCtrl_->onFirstFrame = {this, &VideoPlayerManager::handleOnFirstFrame};
  playerCtrl_->onEnded = {this, &VideoPlayerManager::handleOnEnd};
  playerCtrl_->load(fileName);
  playerCtrl_->play();
}

void VideoPlayerManager::handleOnFirstFrame() {
  if (targetImage_) targetImage_->color = {1, 1, 1, 1};
}

void VideoPlayerManager::handleOnEnd() {
  if (!playerCtrl_->loops) PlayStop();
}

void VideoPlayerManager::Stop() {
  if (!playerCtrl_) return;
  playerCtrl_->onFirstFrame.clear();
  playerCtrl_->onEnded.clear();
  playerCtrl_->stop();
}

void VideoPlayerManager::PlayStop() {
  Stop();
  Dispose();
  service<OperatingSystem>().targetFrameRate = kFrameRate;
  EventHelper::Do(OnEnd);
}

void VideoPlayerManager::Dispose() {
  if (targetImage_) targetImage_->color = {1, 1, 1, 0};
  targetImage_ = nullptr;
  if (!playerCtrl_) return;
  playerCtrl_->stop();
  destroy(playerCtrl_->object());
  playerCtrl_ = nullptr;
}

const MemberTable<VideoPlayerManager> kVideoPlayerManager =
    Members<&VideoPlayerManager::OnEnd, &VideoPlayerManager::Play, &VideoPlayerManager::Stop,
        &VideoPlayerManager::PlayStop, &VideoPlayerManager::Dispose>{};

}  // namespace Ostra
