#include "core/utils/GameUtils.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/web/Http.h"

namespace {

struct Characters {
    char32_t first, last;
};
/// Decimal digits, then other numerals such as fractions, Roman and circled numbers.
constexpr Characters Numerals[] = {
    {'0', '9'},       {0x660, 0x669},   {0x6F0, 0x6F9},   {0x7C0, 0x7C9},   {0x966, 0x96F},   {0x9E6, 0x9EF},
    {0xA66, 0xA6F},   {0xAE6, 0xAEF},   {0xB66, 0xB6F},   {0xBE6, 0xBF2},   {0xC66, 0xC6F},   {0xCE6, 0xCEF},
    {0xD66, 0xD78},   {0xDE6, 0xDEF},   {0xE50, 0xE59},   {0xED0, 0xED9},   {0xF20, 0xF33},   {0x1040, 0x1049},
    {0x1369, 0x137C}, {0x17E0, 0x17E9}, {0x1810, 0x1819}, {0xFF10, 0xFF19}, {0xB2, 0xB3},     {0xB9, 0xB9},
    {0xBC, 0xBE},     {0x2070, 0x2070}, {0x2074, 0x2079}, {0x2080, 0x2089}, {0x2150, 0x2189}, {0x2460, 0x249B},
    {0x24EA, 0x24FF}, {0x2776, 0x2793}, {0x3007, 0x3007}, {0x3021, 0x3029}, {0x3220, 0x3229}, {0x3280, 0x3289},
};

bool IsNumeral(char32_t character) {
    return std::any_of(std::begin(Numerals), std::end(Numerals),
                       [&](const Characters& range) { return character >= range.first && character <= range.last; });
}

std::vector<ParticleSystem*> SystemsOf(SceneObject& object) {
    return object.GetAllInChildren<ParticleSystem>(true);
}

std::string_view Separator(std::string_view splitString) {
    return splitString == "_#" ? "_" : splitString;
}

}  // namespace

namespace GameUtils {

double GetCurrentUnixTimestamp() {
    return DateTime::UtcNow().UnixSeconds();
}

double GetUnixTimestampFromDateTime(const DateTime& dt) {
    if (dt.kind == DateKind::Unspecified)
        Log::Warning("Possible wrong conversion to Unix Timestamp due to unknown DateTimeKind: Unspecified");
    return (dt.kind == DateKind::Local ? dt.ToUtc() : dt).UnixSeconds();
}

DateTime GetDateTimeFromUnixTimestamp(double unixTimestamp, bool toLocalTime) {
    DateTime utc = DateTime::FromUnixSeconds(unixTimestamp);
    return toLocalTime ? utc.ToLocal() : utc;
}

std::string DateTimeToDateStr(const DateTime& date) {
    return Format("{}_{}_{}_{}_{}", date.Year(), date.Month(), date.Day(), date.Hour(), date.Minute());
}

std::optional<DateTime> DateStrToDateTime(std::string_view dateStr) {
    std::array<int, 5> parts{};
    for (int& part : parts) {
        std::optional<int> number = Numbers::ParseInt(TextParts::Take(dateStr, "_"));
        if (!number) return std::nullopt;
        part = *number;
    }
    return DateTime::From(parts[0], parts[1], parts[2], parts[3], parts[4]);
}

bool IsNumber(std::string_view str) {
    std::u32string characters = Utf8::Characters(str);
    return !characters.empty() && std::all_of(characters.begin(), characters.end(), IsNumeral);
}

std::string GetSubstringBeforeFirstOcurrenceOf(std::string_view name, std::string_view splitString) {
    return std::string(name.substr(0, name.find(Separator(splitString))));
}

std::string GetSubstringBeforeLastOcurrenceOf(std::string_view name, std::string_view splitString) {
    return std::string(name.substr(0, name.rfind(Separator(splitString))));
}

std::string GetFullName(const SceneObject& object) {
    return object.Parent() ? GetFullName(*object.Parent()) + "." + object.name : object.name;
}

std::string GetTag(const SceneObject& object) {
    return object.tag.empty() ? "Untagged" : object.tag;
}

void DestroyChildren(SceneObject& parent, bool immediate) {
    std::vector<SceneObject*> children = parent.Children();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (immediate) {
            (*child)->DestroyNow();
        } else {
            (*child)->Destroy();
        }
    }
}

SceneObject* FindChildRecursive(const SceneObject& node, std::string_view childName) {
    if (SceneObject* child = node.Find(childName)) return child;
    for (const SceneObject* child : node.Children())
        if (SceneObject* found = FindChildRecursive(*child, childName)) return found;
    return nullptr;
}

void DeactivateChildren(SceneObject& parent) {
    std::vector<SceneObject*> children = parent.Children();  // switching off may move them
    for (SceneObject* child : children) child->SetActive(false);
}

SceneObject* ActivateChild(SceneObject& parent, std::string_view childName) {
    DeactivateChildren(parent);
    SceneObject* child = parent.Find(childName);
    if (child) child->SetActive(true);
    return child;
}

SceneObject* ActivateRandomChild(SceneObject& parent) {
    DeactivateChildren(parent);
    SceneObject* child = RandomChild(parent);
    if (child) child->SetActive(true);
    return child;
}

SceneObject* RandomChild(const SceneObject& parent) {
    return parent.Children().empty() ? nullptr : Random(parent.Children());
}

void ClearParticles(SceneObject& object, bool disableObject) {
    for (ParticleSystem* system : SystemsOf(object)) {
        system->Clear(false);
        if (disableObject) system->Object().SetActive(false);
    }
}

void StopParticles(SceneObject& object) {
    for (ParticleSystem* system : SystemsOf(object)) system->Stop(false);
}

void PlayParticles(SceneObject& object, bool enableObject) {
    for (ParticleSystem* system : SystemsOf(object)) {
        if (enableObject) system->Object().SetActive(true);
        system->Play(false);
    }
}

void Reset(ClipPlayer& animation) {
    animation.Reset();
}
bool IsPlaying(const Animator& animator, std::string_view animName) {
    return animator.IsIn(animName);
}

int CurrencyTrim(uint64_t value) {
    return static_cast<int>(std::min<uint64_t>(value, MostCurrency));
}
int CurrencyTrim(int value) {
    return DataUtils::IsCurrencyOver(value) ? MostCurrency : value;
}

void DownloadFile(Component& caller, const std::string& url, std::function<void(const std::string& text)> onComplete, int version) {
    std::string fileName = url.substr(url.rfind('/') + 1);
    std::string path = Files::PlayerFolder() + "/ " + fileName;  // with the blank, as earlier versions stored it
    if (Settings::Player().GetInt(fileName, -1) >= version) {
        if (std::optional<std::string> copy = Files::Read(path)) return onComplete(*copy);
    }
    Http::Get(url, [=, caller = Ref<Component>(&caller)](const HttpRequest& request) {
        if (!caller) return;
        if (!request.Succeeded()) {
            Log::Warning("{} can't be downloaded: status {} {}", url, request.Status(), request.Error());
            return onComplete({});
        }
        onComplete(request.Body());
        if (Files::Write(path, request.Body())) Settings::Player().SetInt(fileName, version);
    });
}

}  // namespace GameUtils

bool DataUtils::IsCurrencyOver(uint64_t value) {
    return value > GameUtils::MostCurrency;
}
bool DataUtils::IsCurrencyOver(int value) {
    return value < 0 || value > GameUtils::MostCurrency;
}

void TransformExtension::DestroyChildrenRecursive(SceneObject& parent, bool immediate) {
    std::vector<SceneObject*> children = parent.Children();
    for (auto child = children.rbegin(); child != children.rend(); ++child) DestroyChildrenRecursive(**child, immediate);
    GameUtils::DestroyChildren(parent, immediate);
}
