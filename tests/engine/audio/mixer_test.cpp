/*
 * Checks the mixer from two sides: which voices it reports in Mixer::Audible, and which samples
 * leave a loopback output. MixerTest owns a source that most sounds are played on; PlugInSpeakers
 * gives the mixer an output, and Listen then runs game frames and renders the same stretch of time
 * from it. Levels are judged by the loudest sample or, for the balance of music and work, by the
 * weighted energy that Ear measures. Sound comes out of the loopback output only when a test
 * renders it, so a hitch can be staged by rendering without frames.
 */
#include "engine/audio/mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/value_type.h"
#include "engine/audio/recording.h"
#include "engine/audio/sound_output.h"
#include "support/game_test.h"

namespace {

using engine::AudioClip;
using engine::AudioSource;
using engine::Mixer;

constexpr int kSampleRate = 48000;  // the filters of Ear are defined for this rate

// Weights sound as the ear does: treble counts more, and rumble hardly at all (ITU-R BS.1770).
class Ear {
 public:
  // The filters remember earlier samples, so an Ear must be fed one channel in order; mixing left
  // and right in one Ear would garble both.
  double Hear(double sample) { return rumble_.Next(presence_.Next(sample)); }

 private:
  struct Filter {
    double b0, b1, b2, a1, a2;  // filter coefficients, for a0 = 1
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

    // A second-order filter: the new output is made from this input, the last two inputs and the
    // last two outputs.
    double Next(double x) {
      const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      // The exchange stores the new value and returns the one it replaces, so both histories move
      // on by one step without a temporary.
      x2 = std::exchange(x1, x);
      y2 = std::exchange(y1, y);
      return y;
    }
  };

  // Five numbers fill the coefficients, and the histories keep their zeros, so a fresh Ear starts
  // from silence.
  Filter presence_{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
                   0.73248077421585};
  Filter rumble_{1, -2, 1, -1.99004745483398, 0.99007225036621};
};

class MixerTest : public GameTestBase {
 protected:
  // Makes SoundOutput::Open use OpenAL's device without speakers, which plays in real time.
  MixerTest() { setenv("ALSOFT_DRIVERS", "null", /*overwrite=*/1); }

  struct Loudness {
    int left = 0, right = 0;  // the loudest samples
    double energy = 0;        // of both channels, as the ear hears them
    // Counts pairs of left and right, so the energy of both channels is added up and not averaged.
    size_t samples = 0;

    // Gives the mean energy relative to full scale. If the weighted level of both channels is a
    // tenth of full scale, the mean is 0.01 + 0.01 = 0.02, which gives -17.0 - 0.7 = -17.7. Pure
    // silence gives minus infinity, and without any samples the result is not a number.
    float Decibels() const { return float(10 * std::log10(energy / samples / (32768.0 * 32768.0)) - 0.691); }
  };

  static std::shared_ptr<AudioClip> Clip(std::string_view name) {
    return engine::LoadNow<AudioClip>(Concat("Assets/Game/Audios/", name, ".ogg"));
  }

  void Loop(std::string_view name) {
    source->clip = Clip(name);
    source->loop = true;
    source->Play();
  }

  void PlugInSpeakers() {
    std::unique_ptr<engine::SoundOutput> output = engine::SoundOutput::OpenLoopback(kSampleRate);
    ASSERT_TRUE(output);
    // The mixer takes over the output, and this plain pointer is good only until the next
    // SetOutput. It is taken before the move, which empties the unique_ptr.
    speakers = output.get();
    Mixer::SetOutput(std::move(output));
  }

  // Plays frames and measures what comes out of the speakers.
  Loudness Listen(float seconds) {
    Loudness loudest;
    // Left and right alternate, hence twice the rate. A frame of 0.02 s makes 960 pairs, which are
    // 1920 values.
    std::vector<int16_t> samples(2 * RoundToInt(kSampleRate * kFrame));
    Ear leftEar, rightEar;
    // Rounding matters: a quotient that comes out as 4.9999 would otherwise lose a frame.
    for (int frames = RoundToInt(seconds / kFrame); frames > 0; --frames) {
      // The frame goes first, so that the mixer has passed on changes to the source before the
      // sound of that frame is rendered.
      Frames();
      speakers->Render(samples);
      for (size_t i = 0; i < samples.size(); i += 2) {
        loudest.left = std::max(loudest.left, std::abs(samples[i]));
        loudest.right = std::max(loudest.right, std::abs(samples[i + 1]));
        const double left = leftEar.Hear(samples[i]), right = rightEar.Hear(samples[i + 1]);
        loudest.energy += left * left + right * right;
        loudest.samples++;
      }
    }
    return loudest;
  }

  Ref<AudioSource> source = SceneObject::Create("source")->Add<AudioSource>();
  engine::SoundOutput* speakers = nullptr;
};

// Far above kSilent on purpose: a level between the two counts as neither, so a sound that is half
// faded can't pass for either.
constexpr int kAudible = 300;
constexpr int kSilent = 3;  // the loudest sample that counts as silence: the mixer adds a little noise

TEST_F(MixerTest, AClipEndsAfterItsLengthWithoutADeviceAndAtAnyTimeScale) {
  source->Play();
  EXPECT_FALSE(source->IsPlaying());

  // Sound doesn't follow the game's time scale. At scale 0 the clip of about 1.2 s must still be
  // playing after 1.1 s and be over after 1.3 s.
  Time::SetScale(0);
  source->clip = Clip("特殊任务_恐龙_吼声_剑龙");
  EXPECT_NEAR(source->clip->Length(), 1.2f, 0.05f);
  source->Play();
  RunFor(1.1f);
  EXPECT_TRUE(source->IsPlaying());
  RunFor(0.2f);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(MixerTest, SoundsOverlapFollowTheMuteAndEndWithTheirObject) {
  Loop("割草坪");
  source->PlayOneShot(Clip("角色欢呼"));
  source->PlayOneShot(Clip("角色欢呼"));
  Frames();
  // The loop and one cheer: the same clip started twice at the same moment counts as one voice.
  EXPECT_EQ(Mixer::Audible().size(), 2);
  source->PlayOneShot(Clip("角色欢呼"));
  EXPECT_EQ(Mixer::Audible().size(), 2) << "nobody can tell three from two";
  RunFor(0.06f);
  source->PlayOneShot(Clip("角色欢呼"));
  // After 0.06 s the same clip is far enough from the last one to be a voice of its own.
  EXPECT_EQ(Mixer::Audible().size(), 3);
  auto* other = SceneObject::Create("in step")->Add<AudioSource>();
  other->PlayOneShot(Clip("角色欢呼"));
  // The rule holds across sources too, so a second object cheering at the same moment adds
  // nothing.
  EXPECT_EQ(Mixer::Audible().size(), 3);
  EXPECT_EQ(CountAllocations([&] { Frames(); }), 0);

  source->mute = true;
  Frames();
  EXPECT_THAT(Mixer::Audible(), IsEmpty());
  // Mute takes the loop off the audible list but lets it go on playing, whereas an inactive object
  // can't play at all.
  EXPECT_TRUE(source->IsPlaying());
  source->Object()->SetActive(false);
  source->Play();
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(MixerTest, QuickRepeatsClimbTheScaleAndStartAgainAfterAPause) {
  std::vector<float> speeds;
  for (const float pause : {0.f, 0.2f, 0.7f, 0.2f, 0.2f, 0.2f, 0.2f, 0.9f}) {
    RunFor(pause);
    source->PlayOneShot(Clip("草垛堆叠"));
    speeds.push_back(Mixer::Audible().back().speed);
  }
  // The speeds rise by 0, 2, 4, 7, 9 and 12 semitones; 2^(2/12) is 1.122, for example. At twice
  // the speed the climb stays where it is. A pause of 0.7 s still continues it, and 0.9 s starts
  // it again.
  EXPECT_THAT(speeds, ElementsAre(1, 1.122f, 1.26f, 1.498f, 1.682f, 2, 2, 1));

  // 400 days are 34,560,000 s, where neighbouring floats lie 4 s apart. A clock kept as a float
  // would lose pauses of 0.1 s.
  Time::Skip(400 * 86400);  // even after 400 days, short pauses must be measured exactly
  RunFor(2);
  int heard = 0;
  for (int coin = 0; coin < 10; ++coin) {
    const size_t before = Mixer::Audible().size();
    source->PlayOneShot(Clip("草垛堆叠"));
    if (Mixer::Audible().size() > before) ++heard;
    RunFor(0.1f);
  }
  // At 0.1 s apart this clip comes too fast for every coin to be heard, so half of the ten add no
  // voice.
  EXPECT_EQ(heard, 5);
}

TEST_F(MixerTest, TheTuneBehindTheResultBeginsAgainUntilSomebodyGoesHome) {
  source->PlayOneShot(Clip("角色欢呼"));
  RunFor(60);
  // This one-shot is still sounding after a minute, and it takes Stop to end it.
  ASSERT_THAT(Mixer::Audible(), testing::SizeIs(1));
  source->Stop();
  RunFor(1);
  EXPECT_THAT(Mixer::Audible(), IsEmpty());
}

TEST_F(MixerTest, ADoorIsHeardToShutWhenItDoes) {
  PlugInSpeakers();
  source->PlayOneShot(Clip("关门"));
  // The two windows, 0 to 0.24 s and 0.24 to 0.32 s, lie around the moment of 0.28 s, so a sound
  // that comes too early or too late fails one of them.
  EXPECT_LT(Listen(0.24f).left, kSilent) << "the door takes 0.28 s to swing shut";
  EXPECT_GT(Listen(0.08f).left, kAudible);
}

TEST_F(MixerTest, EverySoundThatIsVariedExists) {
  const auto rules = engine::ReadContentJson("Assets/Game/Audios/repeats.json");
  for (const char* rule : {"climbs", "loose"}) {
    std::vector<std::string> names;
    EXPECT_TRUE(engine::ReadMember(names, *rules, rule, {}));
    for (const std::string& name : names) EXPECT_TRUE(Clip(name));
  }
  OrderedMap<std::string, float> parts;
  EXPECT_TRUE(engine::ReadMember(parts, *rules, "parts", {}));
  for (const auto& [name, seconds] : parts) {
    // A clip must divide into whole parts: 60 s in parts of 8 s would give 7.5 and fail, as the
    // last part would be cut short.
    const float count = Clip(name)->Length() / seconds;
    EXPECT_NEAR(count, std::round(count), 0.01f) << name;
  }
}

TEST_F(MixerTest, InSpaceTheLastListenerHearsByDistance) {
  // This listener comes first and is 100 away, far beyond maxDistance. If it were the one that
  // counted, the rows that are fully in space would be silent.
  SceneObject::Create("camera")->Add<engine::AudioListener>()->Object()->SetPosition({0, 100, 0});
  engine::AudioListener* player = SceneObject::Create("player")->Add<engine::AudioListener>();
  source->minDistance = 2;
  source->maxDistance = 10;
  Loop("环境_流水声");

  const struct {
    // Between the distances 2 and 10 the gain falls evenly: at 6 it is (10 - 6) / (10 - 2) = 0.5.
    // The blend mixes this with plain playback: at 50 the gain in space is 0, and half of 0 plus
    // half of 1 is 0.5. A spread of 180 takes away the direction but not the distance.
    float x, blend, spread, gain, pan;
  } cases[] = {{1, 1, 0, 1, 1},
               {-6, 1, 0, 0.5f, -1},
               {6, 1, 180, 0.5f, 0},
               {50, 0.5f, 0, 0.5f, 0.5f},
               {50, 0, 0, 1, 0}};
  for (const auto& row : cases) {
    source->Object()->SetPosition({row.x, 0, 0});
    source->spatialBlend = row.blend;
    source->spread = row.spread;
    Frames();
    ASSERT_EQ(Mixer::Audible().size(), 1);
    EXPECT_FLOAT_EQ(Mixer::Audible()[0].gain, row.gain) << row.x;
    EXPECT_FLOAT_EQ(Mixer::Audible()[0].pan, row.pan) << row.x;
  }
  source->spatialBlend = 1;
  source->Object()->SetPosition(kZero);
  // With the player gone the camera listens again, from 100 away, where nothing can be heard.
  DestroyNow(player);
  Frames();
  EXPECT_THAT(Mixer::Audible(), IsEmpty());
}

TEST_F(MixerTest, ALoopComesOutOfTheRightSpeakerGoesOnAndFadesWhenStopped) {
  PlugInSpeakers();
  SceneObject::Create("ear")->Add<engine::AudioListener>();
  source->spatialBlend = 1;
  source->Object()->SetPosition({1, 0, 0});
  Loop("灰尘回收");
  Listen(1.5f);
  const Loudness secondRound = Listen(0.5f);
  EXPECT_GT(secondRound.right, kAudible);
  EXPECT_LT(secondRound.left, secondRound.right / 2);

  source->Stop();
  EXPECT_FALSE(source->IsPlaying());
  // The source counts as stopped at once, but its sound fades out, since cutting a wave short
  // would click. It has to be gone 0.34 s later.
  EXPECT_GT(Listen(0.04f).right, kSilent);
  Listen(0.3f);
  EXPECT_LT(Listen(0.1f).right, kSilent);
}

TEST_F(MixerTest, MutedMusicFadesAndOtherSoundsFallSilentAtOnce) {
  PlugInSpeakers();
  Loop("背景音乐_工作中");
  Listen(1);
  source->mute = true;
  Listen(0.1f);
  // Heard from 0.1 to 0.2 s after the mute, the music is still fading; from 0.4 s on it must be
  // silent.
  EXPECT_GT(Listen(0.1f).left, kAudible);
  Listen(0.2f);
  EXPECT_LT(Listen(0.1f).left, kSilent);
  source->mute = false;
  const int returning = Listen(0.04f).left;
  Listen(0.3f);
  // The first 0.04 s after the return must be less than half as loud as the music is later, which
  // shows that it fades in too.
  EXPECT_LT(returning, Listen(0.2f).left / 2);

  source->Stop();
  Listen(0.4f);
  source->PlayOneShot(Clip("角色欢呼"));
  EXPECT_GT(Listen(0.5f).left, kAudible);
  source->mute = true;
  // Other sounds get just two frames to fall silent, unlike the music above.
  Listen(2 * kFrame);
  EXPECT_LT(Listen(0.1f).left, kSilent);
}

TEST_F(MixerTest, TheMusicPausesWhileTheGameIsLeft) {
  Mixer::SetOutput(engine::SoundOutput::Open());
  Loop("背景音乐_工作中");
  // The device's own clock tells whether sound is being played, which works without rendering any
  // samples. It needs the real-time output opened above.
  const auto nanosecondsPlayed = [] {
    ALCint64SOFT time = 0;
    alcGetInteger64vSOFT(alcGetContextsDevice(alcGetCurrentContext()), ALC_DEVICE_CLOCK_SOFT, 1, &time);
    return time;
  };
  game->SetPaused(true);
  const auto before = nanosecondsPlayed();
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  EXPECT_EQ(nanosecondsPlayed(), before) << "the music plays on";

  game->SetPaused(false);
  // The device starts again in its own time, so this waits up to 10 s in small steps instead of
  // trusting one fixed sleep.
  for (int tries = 0; nanosecondsPlayed() == before && tries < 1000; ++tries)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_GT(nanosecondsPlayed(), before) << "it stays silent when the player returns";
}

TEST_F(MixerTest, AnMpegClipIsHeardToItsEnd) {
  PlugInSpeakers();
  std::ifstream file(engine::ShippedContentFolder() / "../tests/support/tone.mp3", std::ios::binary);
  source->clip = AudioClip::FromMpeg({std::istreambuf_iterator<char>(file), {}});
  source->Play();
  Listen(0.3f);
  EXPECT_GT(Listen(0.1f).left, kAudible);
  Listen(0.3f);
  EXPECT_LT(Listen(0.1f).left, kSilent);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(MixerTest, PlayingALoopAgainDoesNotRestartIt) {
  const auto heardAfterASecond = [&](const std::function<void(int frame)>& touch) {
    // Closing the output first gives each run fresh speakers and no leftover sound, so the runs
    // differ only in what touch does.
    Mixer::SetOutput(nullptr);
    PlugInSpeakers();
    source->Stop();
    Loop("割草坪");
    for (int frame = 0; frame < 50; ++frame) {
      touch(frame);
      Listen(kFrame);
    }
    // After 50 frames the loop is a second in. A restart on the way would put another part of the
    // clip here, with another loudest sample.
    return Listen(0.1f).left;
  };
  const int unbroken = heardAfterASecond([](int) {});
  EXPECT_NEAR(heardAfterASecond([&](int) { source->Play(); }), unbroken, kSilent);
  // The loop is stopped for 5 frames, 0.1 s, at a time. The last Play comes at frame 47, so it is
  // running again when it is measured.
  const auto pauses = [&](int frame) {  // like a mower between two patches of grass
    if (frame % 12 == 6) source->Stop();
    if (frame % 12 == 11) source->Play();
  };
  EXPECT_NEAR(heardAfterASecond(pauses), unbroken, kSilent);
}

TEST_F(MixerTest, ATuneBeginsWithAnotherPartEachTime) {
  PlugInSpeakers();
  std::set<std::vector<int16_t>> beginnings;
  for (int day = 0; day < 7; ++day) {
    Loop("背景音乐_工作中");
    Listen(0.2f);
    // 9600 values are 4800 pairs, or 0.1 s. The set keeps equal stretches once, so seven entries
    // mean seven different beginnings.
    std::vector<int16_t> samples(kSampleRate / 5);
    speakers->Render(samples);
    beginnings.insert(samples);
    source->Stop();
    Listen(0.4f);
  }
  EXPECT_EQ(beginnings.size(), 7);
}

TEST_F(MixerTest, ARecordingHoldsWhatWasHeard) {
  const std::string path =
      (std::filesystem::temp_directory_path() / Concat("ear", getpid(), ".wav")).string();
  {
    const std::unique_ptr<engine::Recording> recording = engine::Recording::Begin(path);
    ASSERT_TRUE(recording);
    Loop("割草坪");
    for (int frame = 0; frame < 50; ++frame) {
      Frames();
      recording->Add(kFrame);
    }
    EXPECT_TRUE(recording->Finish());
  }
  std::ifstream file(path, std::ios::binary);
  const std::string bytes{std::istreambuf_iterator<char>(file), {}};
  std::filesystem::remove(path);
  // A header of 44 bytes and one second of 44100 pairs, 4 bytes each for two 16-bit channels. The
  // check below looks at the second half of it.
  ASSERT_EQ(bytes.size(), 44 + 44100 * 4);
  const auto* samples = reinterpret_cast<const int16_t*>(bytes.data() + 44);
  EXPECT_GT(*std::max_element(samples + 44100, samples + 88200), kAudible);
  EXPECT_FALSE(engine::Recording::Begin("/no such folder/ear.wav"));
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(MixerTest, StreamedMusicPlaysThroughItsSeamAndAfterRunningDry) {
  PlugInSpeakers();
  // At four times the speed the 14 s below cover 56 s of the tune, which brings its seam into a
  // short test.
  source->pitch = 4;
  Loop("背景音乐_恐龙关卡");
  for (int second = 0; second < 14; ++second) EXPECT_GT(Listen(1).left, kAudible) << second;

  // Three seconds are rendered without a frame, so the mixer gets no chance to supply more music.
  // It has to recover in the frames after that.
  std::vector<int16_t> longHitch(2 * kSampleRate * 3);
  speakers->Render(longHitch);
  EXPECT_GT(Listen(0.5f).left, kAudible);
}

TEST_F(MixerTest, MusicPlaysThroughALongFirstFrame) {
  PlugInSpeakers();
  Loop("背景音乐_工作中");
  Listen(0.06f);
  // After three frames, 1.4 s are rendered in one go. Enough music must be waiting by then to be
  // heard in the last 0.1 s.
  std::vector<int16_t> hitch(2 * kSampleRate * 14 / 10);
  speakers->Render(hitch);
  EXPECT_GT(std::ranges::max(std::span(hitch).last(kSampleRate / 5)), kAudible);
}

TEST_F(MixerTest, TheMusicIsQuieterThanTheWorkAndAPurchaseStaysBelowFullScale) {
  PlugInSpeakers();
  const auto decibelsOf = [&](std::string_view name) {
    Loop(name);
    // Skips the start, then measures for the length of the clip, so that loud and soft passages
    // both count.
    Listen(0.2f);
    const float decibels = Listen(Clip(name)->Length()).Decibels();
    source->Stop();
    Listen(0.2f);
    return decibels;
  };
  const float mower = decibelsOf("割草坪");
  EXPECT_GT(mower, -24);
  for (const char* tune : {"背景音乐_工作中", "背景音乐_主界面"}) {
    const float music = decibelsOf(tune);
    // The sounds are mixed 3.5 dB apart. With less, the tune drowns the work; with more, a phone's speaker
    // loses the tune.
    EXPECT_NEAR(mower - music, 3.5f, 0.5f) << tune;
    EXPECT_GT(music, -30) << tune;
  }

  Loop("背景音乐_主界面");
  for (const char* name : {"主界面家具", "家具进度", "喷彩带"}) source->PlayOneShot(Clip(name));
  // 29000 of 32767 is about 1 dB below full scale, for the music and three effects that start
  // together.
  EXPECT_LT(Listen(1).left, 29000) << "the limiter must have nothing to do";
}

TEST_F(MixerTest, ChannelsAreUsedAgain) {
  PlugInSpeakers();
  for (int click = 0; click < 50; ++click) {
    source->PlayOneShot(Clip("按钮点击"));
    // If channels were not given back when a click ends, they would run out at some point and the
    // later clicks would be silent.
    ASSERT_GT(Listen(0.12f).left, kAudible) << click;
  }
}

TEST_F(MixerTest, ABrokenFileIsReportedAndPlaysNothing) {
  const std::string whole(Clip("开门")->Bytes());
  engine::SetContent("text.ogg", "OggS is all that fits");
  EXPECT_FALSE(engine::LoadNow<AudioClip>("text.ogg"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("text.ogg")));

  PlugInSpeakers();
  // Every page of an Ogg file begins with "OggS". Joining the first 100 bytes to the last page
  // makes a file that starts and ends like a real one but has hardly anything in between.
  engine::SetContent("hollow.ogg", whole.substr(0, 100) + whole.substr(whole.rfind("OggS")));
  source->PlayOneShot(engine::LoadNow<AudioClip>("hollow.ogg"));
  EXPECT_LT(Listen(0.1f).left, kSilent);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("hollow cannot be decoded")));
}

}  // namespace
