#include "animation/AnimationClip.h"

#include <algorithm>

#include "reflection/Type.h"
#include "values/Error.h"

namespace Ostra {

// The format of "*.clip.json". Rotations are angles. Without a length, the clip ends at its last key or event.
struct ClipFile {
  struct Track {
    std::string path;
    AnimationClip::Property property = AnimationClip::Property::Position;
    std::vector<float> times;
    std::vector<vec3> values;
  };
  float length = 0;
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<AnimationClip::Event> events;
};

namespace {

AnimationClip::Track trackOf(const ClipFile::Track& written) {
  if (written.times.empty() || written.times.size() != written.values.size())
    throw Error(
        "the track of '{}' has {} times and {} values", written.path, written.times.size(), written.values.size());
  if (!std::is_sorted(written.times.begin(), written.times.end()))
    throw Error("the times in the track of '{}' aren't in ascending order", written.path);

  AnimationClip::Track track{written.path, written.property, written.times, {}};
  for (const vec3& value : written.values) {
    const quat turn = rotationFromAngles(value);
    const bool turns = written.property == AnimationClip::Property::Rotation;
    track.values.push_back(turns ? vec4(turn.x, turn.y, turn.z, turn.w) : vec4(value, 0));
  }
  return track;
}

std::shared_ptr<Asset> readClip(const std::string& path, const std::string& bytes) {
  ClipFile file;
  ReadContext reading(path);
  TypeConverter<ClipFile>::read(parseJson(bytes, path), file, reading);

  auto clip = std::make_shared<AnimationClip>();
  clip->loops = file.loops;
  clip->events = file.events;
  float last = 0;
  for (const AnimationClip::Event& event : file.events) last = std::max(last, event.time);
  for (const ClipFile::Track& track : file.tracks) {
    clip->tracks.push_back(trackOf(track));
    last = std::max(last, track.times.back());
  }
  clip->length = file.length > 0 ? file.length : last;
  return clip;
}

}  // namespace

vec4 AnimationClip::Track::at(float time) const {
  const auto next = std::upper_bound(times.begin(), times.end(), time);
  if (next == times.begin()) return values.front();
  if (next == times.end()) return values.back();
  const auto index = static_cast<size_t>(next - times.begin());
  const float part = (time - next[-1]) / (next[0] - next[-1]);
  return mix(property, values[index - 1], values[index], part);
}

vec4 AnimationClip::mix(Property property, vec4 a, vec4 b, float part) {
  if (property != Property::Rotation) return glm::mix(a, b, part);
  const quat turn = glm::slerp(quat(a.w, a.x, a.y, a.z), quat(b.w, b.x, b.y, b.z), part);
  return {turn.x, turn.y, turn.z, turn.w};
}

const AssetKindInfo kClips = AssetKindInfo::of<AnimationClip>({".clip.json"}, readClip);

const EnumTable<AnimationClip::Property> kProperty =
    Members<AnimationClip::Property::Position, AnimationClip::Property::Rotation, AnimationClip::Property::Scale>{};
const MemberTable<AnimationClip::Event> kEvent =
    Members<&AnimationClip::Event::time, &AnimationClip::Event::method, &AnimationClip::Event::argument>{};
const MemberTable<ClipFile::Track> kTrack =
    Members<&ClipFile::Track::path, &ClipFile::Track::property, &ClipFile::Track::times, &ClipFile::Track::values>{};
const MemberTable<ClipFile> kClipFile =
    Members<&ClipFile::length, &ClipFile::loops, &ClipFile::tracks, &ClipFile::events>{};

}  // namespace Ostra
