#pragma once

#include "MeshBuilder.h"
#include "Palette.h"
#include "Terrain.h"

/// Trees, bushes and rocks around the course, where nobody plays.
void GrowPlants(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors);

/// What stands on the course and doesn't move, as its text lists it: seen in `look`, hit in `collider`.
void PlaceThings(MeshBuilder& look, MeshBuilder& collider, const Course& course, const Terrain& terrain, const Palette& colors);

/// Whether a thing moves, and so is an object of its own in the scene that shows a loose thing.
bool Moves(const Course::Thing& thing);
/// The tag of what a ball hits there.
std::string TagOf(const Course::Thing& thing);

/// A mesh of its own that scenes and templates show and move, round the origin.
struct LooseThing {
    std::string name;
    MeshBuilder look, collider;
};
/// Sails, slider, pendulum, gate, the flag, chests and their lids.
std::vector<LooseThing> BuildLooseThings(const Palette& colors);
