#pragma once

#include "engine/data/Json.h"

/// The nearest whole number; a half goes to the even one.
Json Rounded(double number);
/// What a product is about: cards of a club are the club.
int ItemOf(int productId);
