#include "engine/sound/SoundSystem.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/Log.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundSource.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"

namespace {
std::unique_ptr<SoundDevice> device;
float mainVolume = 1;
}  // namespace

bool Sound::OpenDevice() {
    if (!device) device = SoundDevice::Open();
    if (device)
        device->SetVolume(mainVolume);
    else
        Log::Warning("There is no sound on this machine; the game stays silent");
    return device != nullptr;
}

void Sound::CloseDevice() {
    device.reset();
}
float Sound::Volume() {
    return mainVolume;
}

void Sound::SetVolume(float volume) {
    mainVolume = Scalar::Clamp01(volume);
    if (device) device->SetVolume(mainVolume);
}

void Sound::LoadFolder(const std::string& folder) {
    std::vector<const SoundClip*> takes;
    for (const std::string& file : Files::List(folder)) {
        const std::filesystem::path path(file);
        if (path.extension() != ".wav") continue;
        auto& clip = Assets::Create<SoundClip>(path.stem());
        clip.path = folder + "/" + file;
        if (path.stem().has_extension()) takes.push_back(&clip);
    }
    for (const SoundClip* take : takes)
        if (auto* first = Assets::Find<SoundClip>(std::filesystem::path(take->name).stem().string())) first->otherTakes.emplace_back(take);
}

SoundSystem::SoundSystem() {
    World::Current().Paused.Add(this, &SoundSystem::OnPaused);
}

SoundSystem::~SoundSystem() {
    if (!device) return;
    for (int voice = 0; voice < device->VoiceCount(); voice++) device->Stop(voice);
}

double SoundSystem::Now() const {
    return (pausedAt < 0 ? RealTime::Now() : pausedAt) - pausedFor;
}

void SoundSystem::OnPaused(bool paused) {
    if (device) device->SetPaused(paused);
    if (!paused) pausedFor += RealTime::Now() - pausedAt;
    pausedAt = paused ? RealTime::Now() : -1;
}

void SoundSystem::Start(SoundSource& source) {
    if (std::ranges::find(playing, &source) == playing.end()) playing.push_back(&source);
    if (device) device->StopOwner(&source);  // starts anew with this frame
}

void SoundSystem::End(SoundSource& source) {
    std::ranges::replace(playing, &source, nullptr);
    if (device) device->StopOwner(&source);
}

struct SoundSystem::Heard {
    SoundSource* source;
    SoundDevice::Setting setting;
};

/// How a source sounds at the listener's ears.
SoundSystem::Heard SoundSystem::Hear(SoundSource& source) const {
    Heard heard{&source,
                {source.mute ? 0 : Scalar::Clamp01(source.volume), std::max(source.pitch, 0.01f), std::clamp(source.pan, -1.0f, 1.0f),
                 source.loop}};
    float blend = Scalar::Clamp01(source.spatialBlend);
    if (blend <= 0 || listeners.empty()) return heard;

    const SceneObject& ears = listeners.back()->Object();
    Vector3 way = ears.ToLocalDirection(source.Object().Position() - ears.Position());
    float distance = way.Length(), farthest = std::max(source.maximumDistance, 0.01f), near = farthest / 10;
    // As in the open air, shifted so that nothing is left at the farthest point.
    float loudness = distance <= near ? 1 : distance >= farthest ? 0 : (near / distance - near / farthest) / (1 - near / farthest);
    float side = distance > 0.01f ? way.x / distance * std::min(1.0f, distance / near) : 0;
    heard.setting.volume *= Scalar::Lerp(1, loudness, blend);
    heard.setting.pan = Scalar::Lerp(heard.setting.pan, side, blend);
    return heard;
}

void SoundSystem::OnDrawing() {
    double now = Now();
    for (size_t i = 0; i < playing.size(); i++)
        if (playing[i]) playing[i]->Advance(now);
    std::erase(playing, nullptr);
    if (!device) return;

    std::vector<Heard> loudest;
    for (SoundSource* source : playing) loudest.push_back(Hear(*source));
    std::ranges::stable_sort(loudest, std::ranges::greater(), [](const Heard& heard) { return heard.setting.volume; });
    size_t voices = static_cast<size_t>(device->VoiceCount());
    for (size_t i = voices; i < loudest.size(); i++) device->StopOwner(loudest[i].source);  // goes on unheard
    loudest.resize(std::min(loudest.size(), voices));

    for (const Heard& heard : loudest) {
        int voice = device->VoiceOf(heard.source);
        if (voice >= 0)
            device->Change(voice, heard.setting);
        else
            device->Start(device->VoiceOf(nullptr), heard.source, heard.source->clip->NextTake(), heard.source->position, heard.setting);
    }
}
