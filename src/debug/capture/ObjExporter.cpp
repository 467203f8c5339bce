#include "debug/capture/ObjExporter.h"

#include "engine/data/Text.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/storage/Files.h"

std::string ObjExporter::MeshToString(const MeshRenderer& shown) {
    std::string text = "g " + shown.Object().name + "\n";
    if (!shown.GetMesh()) return text;
    const Mesh& mesh = *shown.GetMesh();
    for (const auto& vertex : mesh.vertices) text += Format("v {} {} {}\n", vertex.position.x, vertex.position.y, vertex.position.z);
    text += "\n";
    for (const auto& vertex : mesh.vertices) text += Format("vn {} {} {}\n", vertex.normal.x, vertex.normal.y, vertex.normal.z);
    text += "\n";
    for (const auto& vertex : mesh.vertices) text += Format("vt {} {}\n", vertex.uv.x, vertex.uv.y);
    for (const auto& part : mesh.parts) {
        text += Format("\nusemtl {}\nusemap {}\n", part.material, part.material);
        for (uint32_t i = part.firstIndex; i + 2 < part.firstIndex + part.indexCount; i += 3) {
            const uint32_t a = mesh.indices[i] + 1, b = mesh.indices[i + 1] + 1, c = mesh.indices[i + 2] + 1;
            text += Format("f {}/{}/{} {}/{}/{} {}/{}/{}\n", a, a, a, b, b, b, c, c, c);
        }
    }
    return text;
}

bool ObjExporter::MeshToFile(const MeshRenderer& shown, const std::string& fileName) {
    return Files::Write(fileName, MeshToString(shown));
}
