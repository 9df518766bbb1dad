// content/sounds.json -> GameAssets/Sound/<Name>.wav and the like
//
//   "Sound/SOUND_HIT": [{"instrument": "drum", "beat": 0.2, "volume": 0.8, "notes": "A2"}]
//
// Each part is an instrument with its notes. "A4" lasts one beat, "A4:2" two, "." is a rest, and "A3+E4" are played
// together. Music is played in a loop. The client never plays a sound twice at once, so rests at the end of a sound
// keep it from being repeated too soon.

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "StrictContentReader.h"
#include "reflection/Type.h"

namespace Ostra {

struct InstrumentPart {
  std::string instrument, notes;
  float beat = 0.25f;  // duration of a beat in seconds
  float volume = 0.5f;
};

const MemberTable<InstrumentPart> kInstrumentPart = {
    {"instrument", &InstrumentPart::instrument},
    {"notes", &InstrumentPart::notes},
    {"beat", &InstrumentPart::beat},
    {"volume", &InstrumentPart::volume},
};

}  // namespace Ostra

using Ostra::Error, Ostra::InstrumentPart;

namespace {

constexpr int kRate = 22050;
constexpr int kOvertones = 6;
// The notes of a drum begin with a higher pitch, which falls to the final one. With each sample, the difference is
// multiplied by this factor.
constexpr double kFalling = 0.99864;

struct Instrument {
  const char* name;
  double attack;      // seconds to the full volume
  double decay;       // speed of fading; higher: shorter notes
  double brightness;  // volume of each overtone, as a fraction of the previous one's volume
  double stretch;     // how much the overtones are out of tune
  double fall;        // how much higher the note begins, as a fraction of its final frequency
  bool isSustained;   // wind or bowed instrument: keeps its volume for most of the note
};
constexpr Instrument kInstruments[] = {
    {"zither", 0.004, 2.2, 0.55, 0, 0, false},
    {"pluck", 0.004, 7, 0.55, 0, 0, false},
    {"bell", 0.002, 7, 0.5, 0.17, 0, false},
    {"wood", 0.002, 28, 0.35, 0.3, 0, false},
    {"flute", 0.07, 10, 0.12, 0, 0, true},
    {"drum", 0.002, 11, 0.25, 0.25, 1.5, false},
    {"string", 0.1, 7, 0.45, 0, 0, true},
};

const Instrument& instrumentNamed(const std::string& name) {
  for (const Instrument& instrument : kInstruments)
    if (name == instrument.name) return instrument;
  throw Error("unknown instrument '{}'", name);
}

// Returns the frequency in Hz. "A4" is 440 Hz, "C#5" a semitone above C5.
double pitchOf(const std::string& note) {
  constexpr std::string_view kNames = "C D EF G A B";
  const size_t step = note.empty() ? std::string::npos : kNames.find(note[0]);
  const bool isSharp = note.size() == 3 && note[1] == '#';
  if (step == std::string::npos || note[0] == ' ' || note.size() != (isSharp ? 3 : 2) || !std::isdigit(note.back()))
    throw Error("'{}' isn't a note such as A4 or C#5", note);
  const int semitones = static_cast<int>(step) + isSharp + 12 * (note.back() - '4') - 9;
  return 440 * std::exp2(semitones / 12.0);
}

class Synthesizer {
public:
  explicit Synthesizer(bool isLoop) : isLoop_(isLoop) {}

  void play(const InstrumentPart& part) {
    const Instrument& instrument = instrumentNamed(part.instrument);
    if (part.notes.empty()) throw Error("the {} has no notes", part.instrument);
    if (!(part.beat > 0.01f && part.beat < 10)) throw Error("a beat must last 0.01 to 10 seconds, not {}", part.beat);
    std::vector<std::pair<double, std::pair<double, double>>> notes;
    double time = 0;
    std::istringstream words(part.notes);
    for (std::string word; words >> word;) {
      const size_t colon = word.find(':');
      const double beats = colon == std::string::npos ? 1 : std::atof(word.c_str() + colon + 1);
      if (!(beats > 0 && beats < 100)) throw Error("the length of '{}' must be between 0 and 100 beats", word);
      std::istringstream chord(word.substr(0, colon));
      for (std::string note; std::getline(chord, note, '+');)
        if (note != ".") notes.push_back({time, {pitchOf(note), beats * part.beat}});
      time += beats * part.beat;
    }
    length_ = std::max(length_, static_cast<size_t>(time * kRate));
    for (const auto& [begin, note] : notes) add(instrument, begin, note.first, note.second, part.volume);
    samples_.resize(std::max(samples_.size(), length_));
  }

  std::string wav() const {
    std::string bytes;
    const auto add = [&](uint32_t number, size_t size) {
      for (size_t i = 0; i < size; ++i) bytes += static_cast<char>(number >> 8 * i);
    };
    const auto size = static_cast<uint32_t>(samples().size() * 2);
    bytes += "RIFF", add(36 + size, 4), bytes += "WAVEfmt ", add(16, 4);
    add(1, 2), add(1, 2), add(kRate, 4), add(kRate * 2, 4), add(2, 2), add(16, 2);
    bytes += "data", add(size, 4);
    for (const double sample : samples())
      add(static_cast<uint32_t>(static_cast<int32_t>(std::tanh(sample) * 32000)), 2);
    return bytes;
  }

private:
  // In a loop, notes that sound beyond the end are continued at the beginning.
  std::vector<double> samples() const {
    if (!isLoop_ || samples_.size() <= length_) return samples_;
    std::vector<double> loop(length_);
    for (size_t i = 0; i < samples_.size(); ++i) loop[i % length_] += samples_[i];
    return loop;
  }

  void add(const Instrument& instrument, double begin, double pitch, double seconds, double volume) {
    const double held = instrument.isSustained ? seconds * 0.9 : 0;
    const double whole = held + 4 / instrument.decay;
    const auto first = static_cast<size_t>(begin * kRate), count = static_cast<size_t>(whole * kRate);
    samples_.resize(std::max(samples_.size(), first + count));
    for (int overtone = 1; overtone <= kOvertones; ++overtone) {
      const double frequency = pitch * overtone * (1 + instrument.stretch * (overtone - 1));
      if (frequency > kRate / 2.2) break;
      const double loudness = volume * std::pow(instrument.brightness, overtone - 1) * 0.6;
      const double fading = std::exp(-instrument.decay * std::sqrt(overtone) / kRate);
      double turns = 0, fade = 1, fall = instrument.fall;
      for (size_t i = 0; i < count; ++i) {
        const double time = static_cast<double>(i) / kRate;
        const double rise = std::min(1.0, time / instrument.attack), end = std::min(1.0, (whole - time) * 20);
        if (time > held) fade *= fading;
        turns += frequency / kRate * (1 + fall);
        fall *= kFalling;
        samples_[first + i] += sine(turns) * loudness * rise * end * fade;
      }
    }
  }

  // Returns the sine of an angle in full turns. Uses a table, because a sound needs many millions of values.
  static double sine(double turns) {
    static const std::vector<double> kWave = [] {
      std::vector<double> wave(4096);
      for (size_t i = 0; i < wave.size(); ++i)
        wave[i] = std::sin(2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(wave.size()));
      return wave;
    }();
    return kWave[static_cast<size_t>(turns * static_cast<double>(kWave.size())) % kWave.size()];
  }

  bool isLoop_;
  size_t length_ = 0;
  std::vector<double> samples_;
};

}  // namespace

void packSounds(Packing& packing) {
  const char* const kFile = "sounds.json";
  const std::string text = packing.read(kFile);
  if (text.empty()) return;
  StrictContentReader reading(packing, kFile);
  Ostra::OrderedMap<std::string, std::vector<InstrumentPart>> sounds;
  Ostra::TypeConverter<decltype(sounds)>::read(Ostra::parseJson(text, kFile), sounds, reading);
  for (const auto& [name, parts] : sounds) {
    try {
      Synthesizer synthesizer(name.starts_with("Music/"));
      for (const InstrumentPart& part : parts) synthesizer.play(part);
      packing.files["GameAssets/" + name + ".wav"] = synthesizer.wav();
    } catch (const std::exception& error) {
      packing.fault(fmt::format("{}: {}: {}", kFile, name, error.what()));
    }
  }
}
