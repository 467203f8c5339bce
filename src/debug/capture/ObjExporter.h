#pragma once

#include <string>

class MeshRenderer;

/// Meshes as text that modelling programs read.
namespace ObjExporter {
std::string MeshToString(const MeshRenderer& shown);
bool MeshToFile(const MeshRenderer& shown, const std::string& fileName);
}  // namespace ObjExporter
