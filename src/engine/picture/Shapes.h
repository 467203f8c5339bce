#pragma once

#include <memory>
#include <string_view>

class Mesh;

/// Makes the simple shapes that Mesh::Load knows by name; null for any other name.
std::unique_ptr<Mesh> MakeShape(std::string_view name);
