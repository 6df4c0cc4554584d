/*
 * Plays a music track and a one-shot clip through one facade, then reads the two audio sources
 * under the root node to see what the calls did to them.
 */
#include "framework/tessel/audio.h"

#include "engine/audio/audio_source.h"
#include "framework/framework_test.h"

namespace {

using AudioTest = FrameworkTest;

TEST_F(AudioTest, TrackAndSoundsAreMutedApart) {
  const auto first = engine::LoadNow<engine::AudioClip>("Assets/Game/Audios/背景音乐_主界面.ogg");
  const auto second = engine::LoadNow<engine::AudioClip>("Assets/Game/Audios/钞票增加.ogg");
  Audio::SetMute(false);
  Audio::PlayBGM("no such clip");
  Audio::PlayBGM(first);
  Audio::PlaySound(second);
  const auto sources = (*Core::RootNode)->GetAll<engine::AudioSource>();
  ASSERT_EQ(sources.size(), 2);
  const engine::AudioSource& track = *sources[0];
  EXPECT_FALSE(sources[1]->mute);
  EXPECT_EQ(Audio::OneShotLength(), second->Length());

  Audio::SetMute(false);
  EXPECT_TRUE(sources[1]->mute);
  EXPECT_FALSE(track.mute);
  // Starting the clip that is already the track leaves the music mute in place; switching to
  // another clip lifts it.
  Audio::SetMuteBGM(true);
  Audio::PlayBGM(first);
  EXPECT_TRUE(track.mute);
  Audio::PlayBGM(second);
  EXPECT_FALSE(track.mute);
  Audio::ClearBGM();
  EXPECT_FALSE(track.IsPlaying());
  Audio::PlayBGM(second);
  EXPECT_TRUE(track.IsPlaying());
}

}  // namespace
