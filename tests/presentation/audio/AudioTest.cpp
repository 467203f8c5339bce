#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "TestWorld.h"
#include "engine/math/Random.h"
#include "engine/picture/Camera.h"
#include "engine/sound/Sound.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "presentation/audio/AudioRequestsManager.h"
#include "presentation/audio/GameAudioManager.h"
#include "presentation/audio/SceneAudioClips.h"
#include "presentation/audio/WorldAmbientRandomSoundsManager.h"
#include "presentation/audio/WorldAmbientSound.h"
#include "ui/RoomsAbove.h"

namespace {

class Match final : public IMatchState, public Tracked {
public:
    bool IsOffgame() const override { return offgame; }
    bool offgame = false;
};

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        for (const char* name : {"click", "coins", "step0", "step1", "step2", "step01", "step02", "step03", "bird", "gust"})
            AddClip(name, 1);
        for (const char* name : {"music_offgame", "music_match"}) AddClip(name, 60);
        Random::Shared().Seed(7);
        ServeRoomsBelow<IMatchState>(&match);
    }
    ~AudioTest() override { Assets::UnloadAll(); }

    static SoundClip& AddClip(const char* name, float seconds) {
        auto& clip = Assets::Create<SoundClip>(name);
        clip.SetSamples({1, 100, std::vector<int16_t>(static_cast<size_t>(seconds * 100), 9)});
        return clip;
    }
    GameAudioManager& Audio(int sources = 4) {
        SceneObject& object = SceneObject::Create("Audio");
        object.SetActive(false);
        auto& audio = object.Add<GameAudioManager>();
        audio.AUDIO_SOURCES = sources;
        object.SetActive(true);
        audio.EnableMusics(1);
        return audio;
    }

    TemporaryPlayerFolder folder;
    TestWorld test;
    Match match;
};

TEST_F(AudioTest, SharesItsSources) {
    GameAudioManager& audio = Audio(2);
    for (int i = 0; i < 2; i++) GameSounds::Play("click", 0.5f);  // in one frame: one click, and one source
    EXPECT_TRUE(audio.IsPlayingSound("click"));
    SoundSource* coins = audio.PlaySound("coins", {.pitch = 0, .pan = 0.5f, .loop = true});
    ASSERT_TRUE(coins);
    EXPECT_FLOAT_EQ(coins->pitch, 0.01f);
    EXPECT_FALSE(audio.PlaySound("step0")) << "all are busy";
    EXPECT_TRUE(audio.IsPlayingSound("click"));
    test.RunFor(1.1);
    EXPECT_FALSE(audio.IsPlayingSound("click"));
    EXPECT_TRUE(audio.IsPlayingSound("coins"));
    audio.StopSound("coins");
    EXPECT_FALSE(audio.IsPlayingSound("coins"));

    audio.PlaySound("no such sound");
    test.RunFrame();
    audio.PlaySoundDelayed("click", 0.5f);
    test.RunFor(0.4);
    EXPECT_FALSE(audio.IsPlayingSound("click"));
    test.RunFor(0.2);
    EXPECT_TRUE(audio.IsPlayingSound("click"));
    audio.StopAllSources();

    std::set<std::string> heard;
    for (int i = 0; i < 60; i++)
        for (SoundSource* source : {audio.PlaySoundRangeMinMax("step", 1, 3), audio.PlaySoundRangeMinMax("step", 3)}) {
            heard.insert(source->clip ? source->clip->name : "none");
            source->Stop();
        }
    EXPECT_EQ(heard, (std::set<std::string>{"step0", "step1", "step2", "step01", "step02", "step03"}));

    heard.clear();
    for (int i = 0; i < 30; i++) {
        SoundSource& source = *audio.PlaySoundRangeMinMaxWithPitch("step", 1, 3, 1, 1.5f);
        heard.insert(source.clip ? source.clip->name : "none");
        source.Stop();
    }
    EXPECT_EQ(heard, (std::set<std::string>{"step1", "step2"}));
}

TEST_F(AudioTest, AmbientLoopsLieUnderneath) {
    GameAudioManager& audio = Audio(2);
    audio.PlayAmbientSound("gust", 0.5f);
    audio.PlayAmbientSound("gust", 0.5f);
    EXPECT_TRUE(audio.PlaySound("click")) << "the same loop takes one source";
    audio.StopAmbientSounds();
    EXPECT_FALSE(audio.IsPlayingSound("gust"));
    EXPECT_TRUE(audio.IsPlayingSound("click"));
}

TEST_F(AudioTest, MusicFadesAndStartsAtItsParts) {
    GameAudioManager& audio = Audio();
    audio.PlayOffgameMusic("music_offgame", 2, 0.3f);
    EXPECT_EQ(audio.CurrentMusicOffset(), 0);
    EXPECT_TRUE(audio.IsFadingInMusic());
    test.RunFor(0.3);
    EXPECT_NEAR(audio.GetMusicVolume(), 0.15f, 0.02f);
    test.RunFor(0.4);
    EXPECT_FLOAT_EQ(audio.GetMusicVolume(), 0.3f);
    EXPECT_FALSE(audio.IsFadingInMusic());
    audio.PlayOffgameMusic("music_offgame", 2, 1);
    EXPECT_FLOAT_EQ(audio.GetMusicVolume(), 0.3f) << "it plays already";

    audio.FadeOutMusic(1);
    test.RunFor(0.5);
    EXPECT_TRUE(audio.IsFadingOutMusic());
    EXPECT_NEAR(audio.GetMusicVolume(), 0.15f, 0.02f);
    EXPECT_TRUE(audio.IsPlayingMusic("music_offgame"));
    test.RunFor(0.6);
    EXPECT_EQ(audio.GetLastMusic(), "");
    EXPECT_FALSE(audio.IsFadingOutMusic());

    std::set<int> starts;
    for (int i = 0; i < 60; i++) {
        audio.StopMusic();
        audio.PlayOffgameMusic("music_match", 1, 1);
        starts.insert(static_cast<int>(std::lround(audio.CurrentMusicOffset() * 1000)));
    }
    EXPECT_EQ(starts, (std::set<int>{0, 7804, 15609, 31219, 46829}));

    audio.FadeOutMusic(1);
    audio.PlayMusic("music_offgame", 0.4f);
    test.RunFor(1.5);
    EXPECT_TRUE(audio.IsPlayingMusic("music_offgame")) << "the fade belonged to the one before";
    EXPECT_FLOAT_EQ(audio.GetMusicVolume(), 0.4f);
}

TEST_F(AudioTest, KeepsThePlayersSwitches) {
    GameAudioManager& audio = Audio();
    audio.PlayMusic("music_offgame", 1);
    SceneObject& ball = SceneObject::Create("Ball");
    EXPECT_TRUE(audio.Play3DSound(ball, "click", 0, 1, 1));
    audio.DisableSounds();
    audio.DisableMusics();
    EXPECT_FALSE(audio.PlaySound("click"));
    EXPECT_FALSE(audio.Play3DSound(ball, "click", 0, 1, 1));
    EXPECT_TRUE(ball.Get<SoundSource>()->mute);
    EXPECT_EQ(audio.GetMusicVolume(), 0);
    audio.Object().DestroyNow();

    SceneObject& next = SceneObject::Create("Audio");
    GameAudioManager& later = next.Add<GameAudioManager>();
    EXPECT_FALSE(later.SoundsEnabled);
    EXPECT_FALSE(later.MusicsEnabled);
    later.PlayOffgameMusic("music_offgame", 1, 0.3f);
    test.RunFor(0.2);
    EXPECT_EQ(later.CurrentMusicOffset(), 0);
    later.EnableMusics(0.3f);
    test.RunFor(0.2);
    EXPECT_GT(later.CurrentMusicOffset(), 0.1f) << "it begins with the music that belongs here";
    EXPECT_TRUE(later.IsPlayingMusic("music_offgame"));
}

TEST_F(AudioTest, SilentInThePauseButForWhatIsMeantForIt) {
    GameAudioManager& audio = Audio();
    audio.PlayMusic("music_offgame", 1);
    test.RunFor(1);
    test.world.SetPaused(true);
    audio.PlaySound("click");
    EXPECT_EQ(Sound::Volume(), 0);
    audio.PlaySound("coins", {.playInPause = true});
    EXPECT_EQ(Sound::Volume(), 1);
    test.clocks.Advance(30);
    test.world.SetPaused(false);
    test.RunFrame();
    EXPECT_EQ(Sound::Volume(), 1);
    EXPECT_NEAR(audio.CurrentMusicOffset(), 1, 0.05f);
}

TEST_F(AudioTest, ScenesBringSoundsOfTheirOwn) {
    GameAudioManager& audio = Audio();
    SoundClip& wave = AddClip("wave", 1);
    SceneObject& scene = SceneObject::Create("Scene");
    scene.SetActive(false);
    scene.Add<SceneAudioClips>().SceneClips = {&wave};
    scene.SetActive(true);
    EXPECT_FALSE(scene.Get<SceneAudioClips>());
    EXPECT_TRUE(audio.PlaySound("wave")->clip);
    audio.ReplaceSceneClips({});
    EXPECT_FALSE(audio.PlaySound("wave")->clip);
}

TEST_F(AudioTest, CourseSoundsOnlyInAMatch) {
    Audio();
    SceneObject& ball = SceneObject::Create("Ball");
    auto& requests = ball.Add<AudioRequestsManager>();
    SoundSource* first = requests.Request3DSound(ball, "click", 0.2f, 1, 0.6f);
    ASSERT_TRUE(first);
    EXPECT_NEAR(first->pitch, 1, 0.2f);
    EXPECT_EQ(requests.Request3DSound(ball, "click", 0, 1, 1), first) << "one source for each clip";
    EXPECT_NE(requests.Request3DSound(ball, "coins", 0, 1, 1), first);

    test.RunFor(0.2);
    int heard = 0;
    for (float volume : {0.5f, 0.5f, 0.4f, 0.9f, 0.9f, 0.5f})
        heard += requests.Request3DSound(SceneObject::Create("Another ball"), "click", 0, 1, volume) != nullptr;
    EXPECT_EQ(heard, 2) << "the first, and the one that is louder";
    test.RunFor(0.2);
    EXPECT_TRUE(requests.Request3DSound(ball, "click", 0, 1, 0.1f));
    match.offgame = true;
    EXPECT_FALSE(requests.Request3DSound(ball, "click", 0, 1, 1));
    EXPECT_FALSE(requests.RequestAmbientSound("click", 1));
}

TEST_F(AudioTest, TheLandIsHeardNowAndThen) {
    GameAudioManager& audio = Audio();
    SceneObject& object = SceneObject::Create("Land");
    object.Add<AudioRequestsManager>();
    auto& land = object.Add<WorldAmbientRandomSoundsManager>();
    land.randomSoundPerEnvironment = {{"forest", {Assets::Find<SoundClip>("bird"), Assets::Find<SoundClip>("gust")}}};
    land.SetCurrentEnvironment("forest");
    test.RunFor(9.9);
    EXPECT_EQ(land.LastPlayedClip(), "");
    std::string last;
    for (int i = 0; i < 10; i++) {
        test.RunFor(11);
        EXPECT_NE(land.LastPlayedClip(), last) << "never twice in a row";
        last = land.LastPlayedClip();
    }
    audio.DisableMusics();
    test.RunFor(30);
    EXPECT_EQ(land.LastPlayedClip(), last);
}

TEST_F(AudioTest, LoopsOfTheCourseRunWhileTheCameraIsNear) {
    GameAudioManager& audio = Audio();
    SceneObject& camera = SceneObject::Create("Camera");
    camera.tag = "MainCamera";
    camera.Add<Camera>();
    camera.SetPosition({50, 0, 0});
    SceneObject& brook = SceneObject::Create("Brook");
    auto& source = brook.Add<SoundSource>();
    source.clip = Assets::Find<SoundClip>("gust");
    source.loop = true;
    source.maximumDistance = 20;
    brook.Add<WorldAmbientSound>();
    for (bool near : {false, true, false}) {
        camera.SetPosition({near ? 10.0f : 30.0f, 0, 0});
        test.RunFor(0.2);
        EXPECT_EQ(source.IsPlaying(), near);
    }
    audio.DisableSounds();
    test.RunFrame();
    EXPECT_TRUE(source.mute);
}

TEST(Recordings, AreNeverTooLoudAndEndWithoutAClick) {
    TestWorld test;
    Sound::LoadFolder(ASSETS "/sounds");
    EXPECT_GT(Assets::All<SoundClip>().size(), 70u);
    for (SoundClip* clip : Assets::All<SoundClip>()) {
        SCOPED_TRACE(clip->name);
        auto samples = clip->Load();
        ASSERT_TRUE(samples);
        auto [lowest, highest] = std::ranges::minmax(samples->values);
        EXPECT_LT(std::max(-lowest, +highest), 32000);
        EXPECT_GT(std::max(-lowest, +highest), 3000);
        const double sum = std::accumulate(samples->values.begin(), samples->values.end(), 0.0);
        EXPECT_NEAR(sum / static_cast<double>(samples->values.size()), 0, 300) << "it holds the loudspeaker to one side";
        EXPECT_NEAR(samples->values.front(), samples->values[samples->values.size() - static_cast<size_t>(samples->channels)], 1500);
    }
    Assets::UnloadAll();
}

}  // namespace
