#pragma once

/// Everything that is configured, from the sheets that came with the game: for a single course, tools and tests, without a session.
void UseBuiltInConfiguration();
