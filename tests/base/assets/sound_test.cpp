#include "assets/SoundManager.h"

#include "AssetTest.h"
#include "Wav.h"
#include "app/OperatingSystem.h"
#include "assets/UISound.h"
#include "assets/VideoPlayerManager.h"
#include "canvas/Toggle.h"
#include "core/ClientData.h"
#include "core/OstraUtil.h"

namespace Ostra {
namespace {

using GameLib::KvUnit::UnitPosType;
using testing::ElementsAre;
using testing::IsEmpty;

class GameSounds : public AssetTest {
protected:
  GameSounds() {
    for (const char* name : {"music/march", "music/rest", "sound/drum", "sound/horn", "voice/hail", "voice/halt"})
      add(name, 1);
  }
  void add(const std::string& name, double seconds) {
    pack("gameassets/" + lowerCase(name), {{name.substr(name.rfind('/') + 1) + ".wav", wav(seconds)}});
  }
  // The names of the clips that are playing.
  std::vector<std::string> heard() const {
    std::vector<std::string> names;
    for (const Ref<AudioSource>& source : sounds.object().componentsBelow<AudioSource>(Search::All))
      if (source->isPlaying()) names.push_back(source->clip->name);
    return names;
  }

  SoundManager& sounds = SoundManager::Instance();
};

TEST_F(GameSounds, SameMusicKeepsPlayingAndOtherMusicReplacesIt) {
  sounds.PlayMusic("march", true);
  frames(15);
  sounds.PlayMusic("march", true);
  EXPECT_THAT(heard(), ElementsAre("march"));
  sounds.PlayMusic("rest", false);
  EXPECT_THAT(heard(), ElementsAre("rest"));
  sounds.StopMusic();
  for (const char* none : {"", "-1"}) sounds.PlayMusic(none, true);
  EXPECT_THAT(heard(), IsEmpty());
}

TEST_F(GameSounds, ManagerUsesTheAudioSourcesOfItsTemplate) {
  destroyNow(sounds.object());
  service<Resources>().add(std::make_shared<FolderSource>("content/resources"));
  const Ref<Object> object = instantiate(*loadResource<Template>("SoundManager"));
  SoundManager& found = SoundManager::Instance();
  EXPECT_EQ(found.object().id(), object->id());
  EXPECT_EQ(object->componentsBelow<AudioSource>(Search::All).size(), 51);
  found.PlayMusic("march", true);
  EXPECT_TRUE(object->child("AudioSource")->component<AudioSource>()->isPlaying());
}

TEST_F(GameSounds, SoundThatIsPlayingIsntStartedAgain) {
  for (const char* name : {"drum", "horn", "drum", "-1", ""}) sounds.PlaySound(AssetType::Sound, name);
  EXPECT_THAT(heard(), ElementsAre("drum", "horn"));
  frames(12);
  EXPECT_THAT(heard(), IsEmpty());
  sounds.PlaySound(AssetType::Sound, "drum");
  EXPECT_THAT(heard(), ElementsAre("drum"));

  sounds.PlaySound(AssetType::Sound, "flute");
  EXPECT_TRUE(log.take("加载AssetBundle失败:flute"));
  EXPECT_TRUE(log.take("未知的音乐资源:flute"));
}

TEST_F(GameSounds, SoundsIgnoreTheTimeScale) {
  frames(1);
  for (const float speed : {0.0f, 1.0f, 2.0f}) {
    SCOPED_TRACE(speed);
    World::current().clock.setTimeScale(speed);
    for (int i = 0; i < 2; ++i) {  // the second time, the first playback has already ended
      sounds.PlaySound(AssetType::Sound, "drum");
      frames(8);
      EXPECT_THAT(heard(), ElementsAre("drum"));
      frames(14);
      EXPECT_THAT(heard(), IsEmpty());
    }
  }
}

TEST_F(GameSounds, StoppedSoundDoesntEndTheNextPlayback) {
  sounds.PlaySound(AssetType::Sound, "drum");
  frames(5);
  sounds.StopSound("drum");
  EXPECT_THAT(heard(), IsEmpty());
  sounds.PlaySound(AssetType::Sound, "drum");
  frames(7);  // the first playback would have ended by now
  sounds.PlaySound(AssetType::Sound, "drum");
  EXPECT_THAT(heard(), ElementsAre("drum"));
  sounds.StopSound("drum");
  EXPECT_THAT(heard(), IsEmpty());
}

TEST_F(GameSounds, AtMostFiftySoundsPlayAtOnce) {
  for (int i = 0; i <= 50; ++i) {
    add(fmt::format("sound/{}", i), 1);
    sounds.PlaySound(AssetType::Sound, std::to_string(i));
  }
  EXPECT_EQ(heard().size(), 50);
  EXPECT_TRUE(log.take("Playing '50': all 50 sources are busy"));
}

TEST_F(GameSounds, VoiceIsSkippedShortlyAfterAnother) {
  frames(1);
  EXPECT_FALSE(sounds.PlayVoice("nobody"));  // a missing voice doesn't delay the next one
  EXPECT_TRUE(log.take("加载AssetBundle失败:nobody"));
  EXPECT_TRUE(log.take("未知的音乐资源:nobody"));
  EXPECT_TRUE(sounds.PlayVoice("hail"));
  World::current().clock.setTimeScale(0.5f);
  frames(30);
  EXPECT_FALSE(sounds.PlayVoice("halt")) << "the pause follows the game's time";
  World::current().clock.setTimeScale(1);
  frames(10);
  EXPECT_TRUE(sounds.PlayVoice("halt"));
}

TEST_F(GameSounds, VolumesFollowThePlayersSettings) {
  GameData::ClientData& settings = GameData::ClientData::Instance();
  const Ref<AudioSource> music = sounds.AudioSourcePool->AudioSource;
  settings.SetMusicVolume(0.5f);
  EXPECT_EQ(music->volume(), 0.5f);
  settings.SetMusicMute(true);
  EXPECT_EQ(music->volume(), 0);
  settings.SetMusicMute(false);
  EXPECT_EQ(music->volume(), 0.5f);
  settings.SetSoundVolume(0.25f);
  sounds.PlaySound(AssetType::Sound, "drum");
  EXPECT_EQ(sounds.object().componentsBelow<AudioSource>(Search::All).back()->volume(), 0.25f);
}

TEST_F(GameSounds, SoundOfAUnitIsOnlyPlayedIfTheCameraSeesTheUnit) {
  const Ref<Object> unit = makeObject("unit");
  const Ref<Component> soldier = unit->add<ToggleGroup>();
  const auto isHeard = [&] {
    sounds.PlaySound(AssetType::Sound, "drum", UnitPosType::InCamera, soldier);
    return !heard().empty();
  };
  EXPECT_FALSE(isHeard());
  makeObject(GameConstant::Camera3D)->add<Camera>();
  unit->transform.setPosition({100, 0, 10});
  EXPECT_FALSE(isHeard());
  unit->transform.setPosition({0, 0, 10});
  EXPECT_TRUE(isHeard());
}

struct TestButton : Component {
  TemplateBoundEvent<> onEnableClick;
};
const MemberTable<TestButton> kTestButton = Members<&TestButton::onEnableClick>{};

TEST_F(GameSounds, ButtonsAndTogglesPlayTheirSound) {
  add("sound/SOUND_OPERATE_BUTTON_CLOSE", 1);
  for (const bool isButton : {true, false}) {
    const Ref<Object> object = makeObject();
    const Ref<TestButton> button = isButton ? object->add<TestButton>() : nullptr;
    const Ref<Toggle> toggle = isButton ? nullptr : object->add<Toggle>();
    object->add<UISound>()->m_type = UISound::SoundType::SOUND_OPERATE_BUTTON_CLOSE;
    frames(12);
    EXPECT_THAT(heard(), IsEmpty());
    if (isButton)
      button->onEnableClick();
    else
      toggle->setIsOn(true);
    EXPECT_THAT(heard(), ElementsAre("SOUND_OPERATE_BUTTON_CLOSE"));
  }
}

class VideoPlayback : public WorldTest {
protected:
  VideoPlayback() {
    struct Videos : AssetSource {
      std::optional<std::string> read(const std::string& path) override {
        return path == "Videos/intro.video.json" ? std::optional<std::string>(R"({"length": 1})") : std::nullopt;
      }
    };
    service<Resources>().add(std::make_shared<Videos>());
    player.OnEnd = [this] { ++ended; };
  }
  VideoPlayerManager player;
  int ended = 0;
};

TEST_F(VideoPlayback, VideoAppearsWithItsFirstFrameAndReportsItsEnd) {
  const int& frameRate = service<OperatingSystem>().targetFrameRate;
  const Ref<Object> object = makeObject("film");
  const Ref<RawImage> image = object->add<RawImage>();
  image->color = {1, 1, 1, 0};
  player.Play(image, "intro.mp4", false);
  EXPECT_EQ(frameRate, -1);
  EXPECT_EQ(image->color.a, 0);
  frames(3);
  EXPECT_EQ(image->color.a, 1);
  frames(12);
  EXPECT_EQ(frameRate, 30);
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(object);

  player.Play(makeObject()->add<RawImage>(), "intro.mp4", true);
  frames(30);
  EXPECT_EQ(ended, 1);
  player.PlayStop();
  EXPECT_EQ(ended, 2);
}

}  // namespace
}  // namespace Ostra
