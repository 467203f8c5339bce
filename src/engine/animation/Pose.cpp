#include "engine/animation/Pose.h"

#include <charconv>
#include <unordered_map>

#include "engine/animation/Clip.h"
#include "engine/data/Log.h"
#include "engine/math/Color.h"
#include "engine/objects/SceneObject.h"

namespace {

enum class Place { Nowhere, Active, Position, Rotation, Scale, Field };

/// Designer assets named in a clip are there already.
struct AssetsAtHand final : LateBinding {
    SceneObject* Here() override { return nullptr; }
    void BindObject(std::string, int, std::function<bool(SceneObject&)>) override {}
    void BindAsset(std::string name, int, std::function<bool(Asset&)> use) override {
        if (Asset* asset = Assets::Find<Asset>(name)) use(*asset);
    }
};

const TypeInfo::Field* FindField(const TypeInfo& type, std::string_view name, const TypeInfo*& owner) {
    for (owner = &type; owner; owner = owner->base)
        for (const TypeInfo::Field& field : owner->fields)
            if (field.name == name) return &field;
    return nullptr;
}

/// "0.5 1 0" without the cost of a stream: fields are read from text.
std::string_view Write(const Vector4& value, int parts, char (&buffer)[96]) {
    char* end = buffer;
    for (int i = 0; i < parts; i++) {
        if (i > 0) *end++ = ' ';
        end = std::to_chars(end, std::end(buffer), (&value.x)[i]).ptr;
    }
    return {buffer, static_cast<size_t>(end - buffer)};
}

void SetPart(Vector3& whole, const Vector4& value, int parts, int axis) {
    if (axis >= 0)
        (&whole.x)[axis] = value.x;
    else if (parts == 1)
        whole = {value.x, value.x, value.x};
    else
        whole = {value.x, value.y, parts > 2 ? value.z : whole.z};
}

}  // namespace

/// What a track moves.
struct PoseWriter::Target {
    Place place = Place::Nowhere;
    int axis = -1;  // of a vector; below 0 all of it
    Ref<SceneObject> object;
    Ref<Component> component;
    const TypeInfo::Field* field = nullptr;
    const TypeInfo* owner = nullptr;

    bool IsThere() const { return object && (place != Place::Field || component); }
    void WriteField(const Value& value);
};

struct PoseWriter::Value {
    const ClipTrack* track;
    Vector4 value;
    const std::string* text;
};

struct PoseWriter::State {
    std::vector<Value> values;
    std::unordered_map<const ClipTrack*, Target> targets;
};

PoseWriter::PoseWriter() : state(std::make_unique<State>()) {}
PoseWriter::PoseWriter(PoseWriter&&) noexcept = default;
PoseWriter& PoseWriter::operator=(PoseWriter&&) noexcept = default;
PoseWriter::~PoseWriter() = default;

void PoseWriter::Forget() {
    state->targets.clear();
}

void PoseWriter::Add(const AnimationClip& clip, float time, float weight) {
    if (weight <= 0) return;
    for (const ClipTrack& track : clip.tracks) {
        if (track.keys.empty()) continue;
        Value value{&track, track.kind == ClipTrack::Text ? Vector4() : track.At(time),
                    track.kind == ClipTrack::Text ? &track.TextAt(time) : nullptr};
        Value* covered = nullptr;
        if (weight < 1)
            for (Value& earlier : state->values)
                if (earlier.track->kind == track.kind && earlier.track->what == track.what && earlier.track->path == track.path)
                    covered = &earlier;
        if (!covered) {
            state->values.push_back(value);
        } else if (track.kind == ClipTrack::Text) {
            if (weight >= 0.5f) *covered = value;
        } else {
            for (int i = 0; i < 4; i++) (&covered->value.x)[i] += ((&value.value.x)[i] - (&covered->value.x)[i]) * weight;
        }
    }
}

PoseWriter::Target* PoseWriter::Find(SceneObject& root, const ClipTrack& track) {
    auto [entry, isNew] = state->targets.try_emplace(&track);
    Target& target = entry->second;
    if (!isNew && (target.place == Place::Nowhere || target.IsThere())) return target.place == Place::Nowhere ? nullptr : &target;

    target = {};
    SceneObject* object = track.path.empty() ? &root : root.Find(track.path);
    if (!object) {
        Log::Warning("A clip moves {}/{}, which isn't there", root.name, track.path);
        return nullptr;
    }
    target.object = object;

    std::string_view what = track.what;
    if (what.size() > 2 && what[what.size() - 2] == '.' && what.back() >= 'x' && what.back() <= 'z') {
        target.axis = what.back() - 'x';
        what.remove_suffix(2);
    }
    if (what == "active")
        target.place = Place::Active;
    else if (what == "rotation")
        target.place = Place::Rotation;
    else if (what == "scale")
        target.place = Place::Scale;
    if (target.place != Place::Nowhere) return &target;

    size_t dot = what.find('.');
    std::string_view type = dot == std::string_view::npos ? "" : what.substr(0, dot),
                     name = dot == std::string_view::npos ? what : what.substr(dot + 1);
    for (Component* component : object->Components()) {
        if (!type.empty() && component->Type().name != type) continue;
        target.field = target.axis < 0 ? FindField(component->Type(), name, target.owner) : nullptr;
        if (!target.field) continue;
        target.component = component;
        target.place = Place::Field;
        return &target;
    }
    if (what == "position")
        target.place = Place::Position;
    else
        Log::Warning("A clip moves \"{}\" of {}, which no component there has", track.what, object->name);
    return target.place == Place::Nowhere ? nullptr : &target;
}

/// Fields are read from text.
void PoseWriter::Target::WriteField(const Value& value) {
    char buffer[96];
    std::string colour;
    std::string_view text;
    if (value.text)
        text = *value.text;
    else if (value.track->kind == ClipTrack::Colour)
        text = colour = "#" + Color{value.value.x, value.value.y, value.value.z, value.value.w}.ToHexWithAlpha();
    else
        text = ::Write(value.value, value.track->parts, buffer);
    AssetsAtHand assets;
    if (field->read(owner->ofComponent(*component), {text, nullptr, 0, "a clip", &assets})) return;
    Log::Warning("A clip gives \"{}\" to {} of {}, which wants {}", text, value.track->what, object->name, field->expected);
    place = Place::Nowhere;
}

void PoseWriter::Write(SceneObject& root) {
    std::vector<Value> values;
    values.swap(state->values);
    for (const Value& value : values) {
        Target* target = Find(root, *value.track);
        if (!target) continue;
        SceneObject& object = *target->object;
        int parts = value.track->parts;
        switch (target->place) {
            case Place::Active: object.SetActive(value.text ? *value.text == "true" : value.value.x >= 0.5f); break;
            case Place::Position: {
                Vector3 position = object.LocalPosition();
                SetPart(position, value.value, parts, target->axis);
                object.SetLocalPosition(position);
                break;
            }
            case Place::Rotation: {
                Vector3 angles = target->axis >= 0 ? object.LocalEulerAngles() : Vector3();
                if (parts == 1 && target->axis < 0)
                    angles.z = value.value.x;  // flat things turn about z
                else
                    SetPart(angles, value.value, parts, target->axis);
                object.SetLocalEulerAngles(angles);
                break;
            }
            case Place::Scale: {
                Vector3 scale = object.LocalScale();
                SetPart(scale, value.value, parts, target->axis);
                object.SetLocalScale(scale);
                break;
            }
            case Place::Field: target->WriteField(value); break;
            case Place::Nowhere: break;
        }
    }
    if (state->values.empty()) {  // keep the memory for the next frame
        values.clear();
        state->values.swap(values);
    }
}
