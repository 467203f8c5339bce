#include "bots/ShotText.h"

#include <charconv>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"
#include "engine/math/Scalar.h"

namespace {

/// Without zeros at the end.
std::string Number(float value, int decimals) {
    char text[32];
    auto [end, error] = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals);
    std::string number(text, end);
    number.erase(number.find_last_not_of('0') + 1);
    if (number.back() == '.') number.pop_back();
    return number == "-0" ? "0" : number;
}

constexpr int PlaceDecimals = 3, AngleDecimals = 3, ForceDecimals = 4, PhaseDecimals = 3;

std::string Places(const Vector3& place) {
    return Number(place.x, PlaceDecimals) + "," + Number(place.y, PlaceDecimals) + "," + Number(place.z, PlaceDecimals);
}

std::string Text(const MonkeyShot& shot) {
    float angle = std::atan2(shot.Direction.x, shot.Direction.z) * Scalar::radiansToDegrees;
    std::string text = Places(shot.Position) + "," + Number(angle, AngleDecimals) + "," + Number(shot.Force, ForceDecimals);
    const MovingElementTriggerData& watched = shot.MovingElementTriggerData;
    if (watched.MovingObstacleDataArray.empty()) return text;
    text += "/" + std::to_string(watched.TriggerId);
    for (const MonkeyMovingObstacleData& phase : watched.MovingObstacleDataArray)
        text += "," + std::to_string(phase.Id) + "," + Number(phase.AnimationCursor, PhaseDecimals) + (phase.Direction ? ",1" : ",0");
    return text;
}

bool ReadNumbers(std::string_view text, std::vector<float>& numbers) {
    numbers.clear();
    while (!text.empty()) {
        const std::string_view part = TextParts::Take(text, ",");
        float number = 0;
        auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
        if (error != std::errc() || end != part.data() + part.size() || !std::isfinite(number)) return false;
        numbers.push_back(number);
    }
    return true;
}

Vector3 Direction(float degrees) {
    const float angle = degrees * Scalar::degreesToRadians;
    return {std::sin(angle), 0, std::cos(angle)};
}

bool ReadShot(std::string_view text, MonkeyShot& shot) {
    std::vector<float> numbers;
    if (!ReadNumbers(TextParts::Take(text, "/"), numbers) || numbers.size() != 5) return false;
    shot.Position = {numbers[0], numbers[1], numbers[2]};
    shot.Direction = Direction(numbers[3]);
    shot.Force = numbers[4];
    if (text.empty()) return true;
    if (!ReadNumbers(text, numbers) || numbers.size() % 3 != 1) return false;
    shot.MovingElementTriggerData.TriggerId = static_cast<int>(numbers[0]);
    for (size_t i = 1; i < numbers.size(); i += 3)
        shot.MovingElementTriggerData.MovingObstacleDataArray.push_back(
            {.Id = static_cast<int>(numbers[i]), .AnimationCursor = numbers[i + 1], .Direction = numbers[i + 2] != 0});
    return true;
}

bool ReadShots(std::string_view text, MonkeyRecord& record) {
    while (!(text = Utf8::Trimmed(text)).empty()) {
        MonkeyShot shot;
        if (!ReadShot(TextParts::Take(text, " \t\r\n"), shot)) return false;
        record.Path.AddShot(std::move(shot));
    }
    record.Status = MonkeyRecordStatus::Tested;
    record.Path.Init();
    return !record.Path.shots.empty();
}

/// Everything before the shots: whole words of numbers.
bool ReadHead(std::string_view& text, size_t count, std::vector<float>& numbers) {
    return ReadNumbers(TextParts::Take(text, " "), numbers) && numbers.size() == count;
}

}  // namespace

std::string ShotText::Write(const std::vector<MonkeyRecord>& records) {
    std::string text;
    for (const MonkeyRecord& record : records) {
        text += std::to_string(record.SpawnPointId);
        for (const MonkeyShot& shot : record.Path.shots) text += " " + Text(shot);
        text += ";\n";
    }
    return text;
}

std::string ShotText::Write(const std::vector<MonkeyRecordShootout>& records) {
    std::string text;
    for (const MonkeyRecordShootout& entry : records) {
        text += std::to_string(entry.record.SpawnPointId) + "," + Number(entry.flagDist, PlaceDecimals) + "," + Places(entry.finalPos) +
                "," + std::to_string(entry.statsPower);
        for (const MonkeyShot& shot : entry.record.Path.shots) text += " " + Text(shot);
        text += ";\n";
    }
    return text;
}

std::vector<MonkeyRecord> ShotText::Read(std::string_view text, std::string_view source) {
    std::vector<MonkeyRecord> records;
    std::vector<float> head;
    while (!(text = Utf8::Trimmed(text)).empty()) {
        std::string_view line = TextParts::Take(text, ";");
        MonkeyRecord record;
        if (ReadHead(line, 1, head) && ReadShots(line, record)) {
            record.SpawnPointId = static_cast<int>(head[0]);
            records.push_back(std::move(record));
        } else {
            Log::Warning("{}: shots that can't be read", source);
        }
    }
    return records;
}

std::vector<MonkeyRecordShootout> ShotText::ReadShootouts(std::string_view text, std::string_view source) {
    std::vector<MonkeyRecordShootout> records;
    std::vector<float> head;
    while (!(text = Utf8::Trimmed(text)).empty()) {
        std::string_view line = TextParts::Take(text, ";");
        MonkeyRecordShootout entry;
        if (ReadHead(line, 6, head) && ReadShots(line, entry.record)) {
            entry.record.SpawnPointId = static_cast<int>(head[0]);
            entry.flagDist = head[1];
            entry.finalPos = {head[2], head[3], head[4]};
            entry.statsPower = static_cast<int>(head[5]);
            records.push_back(std::move(entry));
        } else {
            Log::Warning("{}: a shootout's shot that can't be read", source);
        }
    }
    return records;
}

MonkeyShot ShotText::Rounded(const MonkeyShot& shot) {
    MonkeyShot rounded;
    ReadShot(Text(shot), rounded);
    return rounded;
}
