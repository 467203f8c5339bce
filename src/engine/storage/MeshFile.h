#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"

/// Triangles as the course builder writes them: what is seen (.mesh) and what is hit (.collider).
/// A triangle a b c faces along cross(b - a, c - a).
struct MeshFile {
    struct Vertex {
        Vector3 position, normal;
        Vector2 uv;
        Color32 color;
    };
    /// A run of indices with one name and one material.
    struct Part {
        std::string name, material;
        uint32_t firstIndex = 0, indexCount = 0;
    };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;
    Vector3 lowest, highest;

    /// One of the game's files. Nothing, and a log line, when there is no such file or it is damaged. Works on any thread.
    static std::optional<MeshFile> Load(const std::string& name);
    static std::optional<MeshFile> Parse(std::string_view bytes);
    std::string ToBytes() const;
    /// Sets the lowest and the highest corner by the vertices.
    void Measure();
};
