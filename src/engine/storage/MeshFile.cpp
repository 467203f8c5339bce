#include "engine/storage/MeshFile.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/data/Log.h"
#include "engine/storage/GameFiles.h"

namespace {

static_assert(std::endian::native == std::endian::little, "mesh files are read as they lie in memory");
static_assert(sizeof(MeshFile::Vertex) == 36);

constexpr uint32_t version = 1;

struct Header {
    char magic[4];
    uint32_t version, vertexCount, indexCount, partCount;
    Vector3 lowest, highest;
};

struct PartRecord {
    char name[32], material[32];  // padded with zeros
    uint32_t firstIndex, indexCount;
};

template <typename T>
bool Take(std::string_view& bytes, std::vector<T>& items, uint32_t count) {
    const size_t size = size_t(count) * sizeof(T);
    if (bytes.size() < size) return false;
    items.resize(count);
    std::memcpy(static_cast<void*>(items.data()), bytes.data(), size);
    bytes.remove_prefix(size);
    return true;
}

template <typename T>
void Put(std::string& bytes, const T* items, size_t count) {
    bytes.append(reinterpret_cast<const char*>(items), count * sizeof(T));
}

std::string NameIn(const char (&field)[32]) {
    return {field, strnlen(field, sizeof field)};
}

}  // namespace

std::optional<MeshFile> MeshFile::Parse(std::string_view bytes) {
    Header header;
    if (bytes.size() < sizeof header) return {};
    std::memcpy(static_cast<void*>(&header), bytes.data(), sizeof header);
    bytes.remove_prefix(sizeof header);
    if (std::string_view(header.magic, 4) != "MESH" || header.version != version || header.vertexCount == 0) return {};

    MeshFile mesh;
    std::vector<PartRecord> records;
    if (!Take(bytes, mesh.vertices, header.vertexCount) || !Take(bytes, mesh.indices, header.indexCount) ||
        !Take(bytes, records, header.partCount))
        return {};
    if (std::ranges::any_of(mesh.indices, [&](uint32_t index) { return index >= header.vertexCount; })) return {};
    for (const PartRecord& record : records) {
        if (uint64_t(record.firstIndex) + record.indexCount > header.indexCount) return {};
        mesh.parts.push_back({NameIn(record.name), NameIn(record.material), record.firstIndex, record.indexCount});
    }
    mesh.lowest = header.lowest;
    mesh.highest = header.highest;
    return mesh;
}

std::optional<MeshFile> MeshFile::Load(const std::string& name) {
    std::optional<std::string> bytes = GameFiles::Read(name);
    std::optional<MeshFile> mesh;
    if (bytes) mesh = Parse(*bytes);
    if (!mesh) Log::Warning("{} is {}", name, bytes ? "no mesh, or a damaged one" : "missing");
    return mesh;
}

void MeshFile::Measure() {
    lowest = highest = vertices.empty() ? Vector3{} : vertices[0].position;
    for (const Vertex& vertex : vertices) {
        lowest = Vector3::Min(lowest, vertex.position);
        highest = Vector3::Max(highest, vertex.position);
    }
}

std::string MeshFile::ToBytes() const {
    Header header{
        {'M', 'E', 'S', 'H'}, version, uint32_t(vertices.size()), uint32_t(indices.size()), uint32_t(parts.size()), lowest, highest};
    std::string bytes;
    Put(bytes, &header, 1);
    Put(bytes, vertices.data(), vertices.size());
    Put(bytes, indices.data(), indices.size());
    for (const Part& part : parts) {
        PartRecord record{};
        part.name.copy(record.name, sizeof record.name - 1);
        part.material.copy(record.material, sizeof record.material - 1);
        record.firstIndex = part.firstIndex;
        record.indexCount = part.indexCount;
        Put(bytes, &record, 1);
    }
    return bytes;
}
