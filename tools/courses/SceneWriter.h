#pragma once

#include <string>

#include "Terrain.h"

/// The scene of a hole as a layout: its meshes, cup, flag, spawn points, zones and moving things.
/// The elements that begin with "course_" are templates in assets/objects, where their components stand.
std::string WriteScene(const Course& course, const Terrain& terrain);

/// The way to the cup as a designer asset "NAME_graph": nodes about 3 units apart, each joined to its neighbours.
std::string WriteGraph(const Course& course, const Terrain& terrain);
