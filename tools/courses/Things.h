#pragma once

#include "MeshBuilder.h"
#include "Palette.h"
#include "Terrain.h"

/// Trees, bushes and rocks around the course, where nobody plays.
void GrowPlants(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors);

/// What stands on the course and doesn't move, as its text lists it: seen in `look`, hit in `collider`.
void PlaceThings(MeshBuilder& look, MeshBuilder& collider, const Course& course, const Terrain& terrain, const Palette& colors);

/// Whether there is anything of it that doesn't move; what moves is an object of its own in the scene, see Obstacles.h.
bool Stands(const Course::Thing& thing);
/// Whether it can stand between camera and ball: then it is a part of its own, which may become see-through.
bool Hides(const Course::Thing& thing);
/// The name of that part, counted from 0 in the order of the things.
constexpr const char* coverPrefix = "cover";
inline std::string CoverName(int number) {
    return coverPrefix + std::to_string(number);
}
/// The tag of what a ball hits there; empty when it hits nothing.
std::string TagOf(const Course::Thing& thing);

/// A mesh of its own that scenes and templates show and move, round the origin.
struct LooseThing {
    std::string name;
    MeshBuilder look{MeshBuilder::For::Seen}, collider;
};
/// What moves on this course and looks as its land has it: see Land::moving. It is hit like everywhere.
std::vector<LooseThing> BuildMovingThings(const Course& course, const Palette& colors);
/// Where scenes find the look of a thing that moves.
std::string MeshOfMoving(const std::string& kind, const Course& course);
/// Common to all lands: sails, slider, pendulum, gate, the flag, and the boxes of rewards.
std::vector<LooseThing> BuildLooseThings(const Palette& colors);
