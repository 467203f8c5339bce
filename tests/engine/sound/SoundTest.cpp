#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "TestWorld.h"
#include "engine/data/Log.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

std::string Wav(int channels, int bits, const std::string& data, int coding = 1) {
    std::string bytes = "RIFF....WAVEfmt ";
    auto put = [&](uint32_t value, int size) {
        for (int i = 0; i < size; i++) bytes += static_cast<char>(value >> (8 * i));
    };
    put(16, 4), put(static_cast<uint32_t>(coding), 2), put(static_cast<uint32_t>(channels), 2), put(100, 4);
    put(0, 4), put(0, 2), put(static_cast<uint32_t>(bits), 2);
    bytes += "LIST";
    put(3, 4);
    bytes += "abc.data";  // an odd chunk is filled up
    put(static_cast<uint32_t>(data.size()), 4);
    return bytes + data;
}

/// Everything has to hold with and without a device.
class SoundTest : public testing::TestWithParam<bool> {
protected:
    SoundTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        EXPECT_EQ(GetParam() && Sound::OpenDevice(), GetParam());
        SoundClip::Samples second{1, 1000, std::vector<int16_t>(1000, 100)};
        clip.SetSamples(second);
    }
    ~SoundTest() override {
        Sound::CloseDevice();
        Assets::UnloadAll();
    }
    SoundSource& Source() {
        auto& source = SceneObject::Create("Source").Add<SoundSource>();
        source.clip = &clip;
        return source;
    }

    TestWorld test;
    SoundClip& clip = Assets::Create<SoundClip>("second");
};

TEST_P(SoundTest, PlaysToItsEndOrForEver) {
    SoundSource& source = Source();
    source.Play();
    test.RunFor(0.5);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.PlaybackPosition(), 0.5f, 0.02f);
    source.Play();
    EXPECT_EQ(source.PlaybackPosition(), 0) << "from the start again";
    test.clocks.Advance(0.3);
    test.RunFrame();
    EXPECT_EQ(source.PlaybackPosition(), 0) << "a long frame doesn't cost its beginning";
    source.pitch = 2;
    test.RunFor(0.55);
    EXPECT_FALSE(source.IsPlaying()) << "twice as fast";
    EXPECT_EQ(source.PlaybackPosition(), 0);

    source.pitch = 1;
    source.loop = true;
    source.SetPlaybackPosition(0.7f);
    source.Play();
    test.RunFor(1.5);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.PlaybackPosition(), 0.2f, 0.02f);
    source.Object().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());

    SoundSource& silent = SceneObject::Create("Silent").Add<SoundSource>();
    silent.Play();
    test.RunFrame();
    EXPECT_FALSE(silent.IsPlaying()) << "without a clip";
}

TEST_P(SoundTest, StandsStillWhileTheGameIsAway) {
    SoundSource& source = Source();
    source.Play();
    test.RunFor(0.5);
    test.world.SetPaused(true);
    test.clocks.Advance(60);
    test.world.SetPaused(false);
    test.RunFor(0.2);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.PlaybackPosition(), 0.7f, 0.03f);
}

TEST_P(SoundTest, FadesAndManyAtOnce) {
    SoundSource& source = Source();
    source.loop = true;
    source.volume = 0.8f;
    source.Play();
    source.FadeTo(0.2f, 1);
    test.RunFor(0.5);
    EXPECT_NEAR(source.volume, 0.5f, 0.02f);
    test.RunFor(0.6);
    EXPECT_FLOAT_EQ(source.volume, 0.2f);
    source.FadeOut(0.5f);
    test.RunFor(0.4);
    EXPECT_TRUE(source.IsPlaying() && source.IsFading());
    test.RunFor(0.2);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_FLOAT_EQ(source.volume, 0.2f) << "ready for the next time";

    std::vector<Ref<SoundSource>> many;
    for (int i = 0; i < 200; i++) {
        many.push_back(&Source());
        many.back()->spatialBlend = 1;
        many.back()->Object().SetPosition({static_cast<float>(i), 0, 0});
        many.back()->Play();
    }
    SceneObject::Create("Camera").Add<SoundListener>();
    test.RunFor(0.5);
    for (const Ref<SoundSource>& each : many) EXPECT_TRUE(each->IsPlaying());
    for (int i = 0; i < 100; i++) many[static_cast<size_t>(i)]->Object().DestroyNow();
    test.RunFor(0.7);
    EXPECT_FALSE(many.back()->IsPlaying());
}

/// What the speaker gets, in a file: many loud sounds at once are held below full scale.
TEST(SoundDevice, LeavesRoomAboveTheLoudest) {
    TemporaryPlayerFolder folder;
    const std::string heard = folder.Path() + "/heard";
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    ASSERT_TRUE(Sound::OpenDevice());
    TestWorld test;
    auto& clip = Assets::Create<SoundClip>("loud");
    SoundClip::Samples samples{1, 44100, std::vector<int16_t>(44100)};
    for (size_t i = 0; i < samples.values.size(); i++)
        samples.values[i] = static_cast<int16_t>(32000 * std::sin(static_cast<double>(i) / 8));
    clip.SetSamples(samples);
    for (int i = 0; i < 8; i++) {
        auto& source = SceneObject::Create("Loud").Add<SoundSource>();
        source.clip = &clip;
        source.loop = true;
        source.Play();
    }
    test.RunFrame();
    const size_t second = 44100 * 2 * sizeof(float), before = Files::Size(heard);
    for (int wait = 0; wait < 5000 && Files::Size(heard) < before + second; wait++)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Sound::CloseDevice();
    Assets::UnloadAll();

    const std::string bytes = Files::Read(heard).value_or("");
    std::vector<float> values(bytes.size() / sizeof(float));
    std::memcpy(values.data(), bytes.data(), values.size() * sizeof(float));
    float peak = 0;
    for (float value : values) peak = std::max(peak, std::abs(value));
    EXPECT_GT(peak, 0.5f) << "somebody must hear it";
    EXPECT_LE(peak, std::pow(10.0f, -1 / 20.0f)) << "-1 dB";
}

INSTANTIATE_TEST_SUITE_P(WithAndWithoutDevice, SoundTest, testing::Bool());

TEST(SoundClip, ReadsWavFiles) {
    std::string four("\x01\x00\xff\xff\x00\x80\x10\x00", 8);
    auto samples = SoundClip::ParseWav(Wav(2, 16, four), "a.wav");
    ASSERT_TRUE(samples);
    EXPECT_EQ(samples->values, (std::vector<int16_t>{1, -1, -32768, 16}));
    EXPECT_FLOAT_EQ(samples->Length(), 0.02f);
    samples = SoundClip::ParseWav(Wav(1, 8, std::string("\x80\x00\xff", 3)), "b.wav");
    ASSERT_TRUE(samples);
    EXPECT_EQ(samples->values, (std::vector<int16_t>{0, -32768, 32512}));

    LogCapture log;
    std::string good = Wav(1, 16, four);
    for (const std::string& bad : {std::string(), std::string("RIFF"), good.substr(0, 30), good.substr(0, 44), Wav(3, 16, four),
                                   Wav(1, 24, four), Wav(1, 16, four, 85)})
        EXPECT_FALSE(SoundClip::ParseWav(bad, "bad.wav")) << bad.size();
    EXPECT_TRUE(SoundClip::ParseWav(good.substr(0, good.size() - 3), "cut.wav")) << "what is there can be heard";

    TemporaryPlayerFolder folder;
    for (const char* take : {"click.wav", "click.2.wav", "click.3.wav"}) Files::Write(folder.Path() + "/" + take, good);
    Sound::LoadFolder(folder.Path());
    const SoundClip& click = *Assets::Find<SoundClip>("click");
    EXPECT_GT(click.Length(), 0);
    for (const char* take : {"click", "click.2", "click.3", "click"}) EXPECT_EQ(click.NextTake().name, take);
    Assets::UnloadAll();
}

}  // namespace
