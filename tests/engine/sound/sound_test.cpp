#include <SDL.h>
#include <SDL_mixer.h>

#include <fstream>

#include "Wav.h"
#include "WorldTest.h"
#include "canvas/Image.h"
#include "resources/Resources.h"
#include "sound/AudioSource.h"
#include "sound/VideoPlayer.h"

namespace Ostra {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Sounds : public WorldTest {
protected:
  Sounds() {
    service<Resources>().add(std::make_unique<FolderSource>("tests/engine/sound"));
    service<Resources>().add(std::make_unique<FolderSource>(dataFolder()));
  }
  void write(const char* file, const std::string& bytes) {
    std::filesystem::create_directories((dataFolder() / file).parent_path());
    std::ofstream(dataFolder() / file, std::ios::binary) << bytes;
  }
  std::shared_ptr<AudioClip> sound(const char* name, double seconds) {
    write((std::string(name) + ".wav").c_str(), wav(seconds));
    return loadResource<AudioClip>(name);
  }
};

TEST_F(Sounds, LengthIsKnownWithoutAnAudioDevice) {
  EXPECT_NEAR(sound("hum", 1.25)->length, 1.25, 1e-4);
  EXPECT_NEAR(loadResource<AudioClip>("tone")->length, 0.5, 1e-4);
  EXPECT_EQ(SDL_WasInit(SDL_INIT_AUDIO), 0u);

  write("cut.ogg", loadResource<AudioClip>("tone")->bytes.substr(0, 900));
  write("noise.ogg", "OggS and nothing else");
  write("silence.wav", wav(0));
  for (const char* broken : {"cut", "noise", "silence"}) {
    EXPECT_EQ(loadResource<AudioClip>(broken), nullptr);
    EXPECT_TRUE(log.take(broken));
  }
}

TEST_F(Sounds, SoundPlaysForItsLengthEvenWhileTheGameIsPaused) {
  const Ref<AudioSource> source = makeObject("music")->add<AudioSource>();
  source->play();
  EXPECT_FALSE(source->isPlaying());
  source->clip = sound("hum", 1);
  source->play();
  EXPECT_TRUE(source->isPlaying());
  World::current().clock.setTimeScale(0);  // sounds continue while the game is paused
  frames(9);
  EXPECT_TRUE(source->isPlaying());
  frames();
  EXPECT_FALSE(source->isPlaying());

  source->loops = true;
  source->play();
  frames(30);
  EXPECT_TRUE(source->isPlaying());
  const Ref<Object> copy = instantiate(source->object());
  EXPECT_FALSE(copy->component<AudioSource>()->isPlaying());
  source->object().setActive(false);
  EXPECT_FALSE(source->isPlaying());
  source->play();
  EXPECT_TRUE(log.take("is disabled"));
  EXPECT_FALSE(source->isPlaying());
}

TEST_F(Sounds, EachSourceUsesItsOwnChannel) {
  setenv("SDL_AUDIODRIVER", "broken", 1);  // the mixer then tries the dummy driver
  const auto hum = sound("hum", 10), song = sound("song", 20);
  std::vector<Ref<AudioSource>> sources;
  for (int i = 0; i < 66; ++i) {
    sources.push_back(makeObject()->add<AudioSource>());
    sources.back()->clip = i == 0 ? song : hum;
    sources.back()->setVolume(0.5f);
    sources.back()->play();
  }
  EXPECT_EQ(Mix_Playing(-1), 64);
  EXPECT_TRUE(Mix_PlayingMusic());
  EXPECT_TRUE(sources.back()->isPlaying());  // all 64 channels are taken, but the source still counts as playing
  sources.back()->stop();
  EXPECT_EQ(Mix_Playing(-1), 64);
  sources[1]->stop();
  sources[0]->stop();
  EXPECT_EQ(Mix_Playing(-1), 63);
  EXPECT_FALSE(Mix_PlayingMusic());

  // Another source takes the freed channel. The source that used it before must not change it any more.
  sources.back()->play();
  sources[1]->set("volume", 0.0f);
  sources[1]->stop();
  EXPECT_EQ(Mix_Playing(-1), 64);
  EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 2);
  sources.back()->set("volume", 1.0f);
  EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME);
}

using Videos = Sounds;

TEST_F(Videos, VideoRaisesItsEventsInOrder) {
  write("Videos/001.video.json", R"({"length": 0.5, "width": 640, "height": 360})");
  const Ref<RawImage> image = makeObject("screen")->add<RawImage>();
  const Ref<VideoPlayer> video = image->object().add<VideoPlayer>();
  std::vector<std::string> heard;
  const auto note = [&](const char* what) { return [&heard, what] { heard.emplace_back(what); }; };
  video->onReady += note("ready");
  video->onResized += note("resized");
  video->onFirstFrame += note("first frame");
  video->onEnded += note("ended");

  video->targets = {image->object()};
  video->load("001.mp4");
  video->clip()->picture = std::make_shared<Texture>(4, 4);
  video->play();
  EXPECT_THAT(heard, IsEmpty());
  World::current().clock.setTimeScale(0);
  frames(2);
  EXPECT_THAT(heard, ElementsAre("ready", "resized", "first frame"));
  EXPECT_EQ(image->texture, video->clip()->picture);
  frames(4);
  EXPECT_EQ(video->state(), VideoPlayer::State::Playing);
  heard.clear();
  frames();
  EXPECT_THAT(heard, ElementsAre("ended"));
  EXPECT_EQ(video->state(), VideoPlayer::State::Stopped);

  heard.clear();
  video->loops = true;
  video->play();
  frames(11);
  EXPECT_THAT(heard, ElementsAre("first frame", "ended", "ended"));
  EXPECT_EQ(video->state(), VideoPlayer::State::Playing);
}

TEST_F(Videos, MissingVideoEndsAtOnce) {
  const Ref<VideoPlayer> video = makeObject("canvas")->add<VideoPlayer>();
  int ended = 0;
  video->onEnded += [&] { ++ended; };
  video->loops = true;
  video->load("404.mp4");
  video->play();
  frames(10);
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(log.take("Videos/404"));
}

}  // namespace

}  // namespace Ostra
