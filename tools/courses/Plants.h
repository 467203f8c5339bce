#pragma once

#include "MeshBuilder.h"
#include "Palette.h"
#include "Scenery.h"

// Plants and stones that several lands have, and what closes the view there.

Color Darker(const Color& color, float share);

/// Something that grows or lies around. Plants bend in the wind.
struct Growing {
    Model model;
    const char* material = "plant";
};
void Grow(const Growing& kind, MeshBuilder& mesh, const Palette& colors);

void Trunk(MeshBuilder& mesh, const Palette& colors, float radius, float height);
/// A leaf that rises from the crown and bends down under its weight.
void Frond(MeshBuilder& mesh, const Palette& colors, const Vector3& crown, float round, float length, float rise);

void RoundTree(MeshBuilder& mesh, const Palette& colors);
void BlossomTree(MeshBuilder& mesh, const Palette& colors);
void Fir(MeshBuilder& mesh, const Palette& colors);
void Palm(MeshBuilder& mesh, const Palette& colors);
void Cactus(MeshBuilder& mesh, const Palette& colors);
void Bush(MeshBuilder& mesh, const Palette& colors);
void Rock(MeshBuilder& mesh, const Palette& colors);
void Tuft(MeshBuilder& mesh, const Palette& colors);
void Flower(MeshBuilder& mesh, const Palette& colors, const char* petals);
void Pebbles(MeshBuilder& mesh, const Palette& colors);
/// Large leaves from the ground.
void Fern(MeshBuilder& mesh, const Palette& colors);

inline const Growing roundTree{RoundTree}, blossomTree{BlossomTree}, fir{Fir}, palm{Palm}, cactus{Cactus, "prop"}, bush{Bush},
    rock{Rock, "prop"}, tuft{Tuft}, pebbles{Pebbles, "prop"}, fern{Fern};
inline Growing Blossom(const char* petals) {
    return {[petals](MeshBuilder& mesh, const Palette& colors) { Flower(mesh, colors, petals); }};
}

// Seen from afar only: few triangles.
void FarTree(MeshBuilder& mesh, const Palette& colors);
void FarFir(MeshBuilder& mesh, const Palette& colors);
/// A mountain with ridges and snow on it, some 16 wide.
void Peak(MeshBuilder& mesh, const Palette& colors);
