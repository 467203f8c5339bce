#pragma once

/// What every canvas is drawn with: sprites, fonts, the colours of the palette, and the templates for layouts.
class CanvasAssets {
public:
    /// Reads sprites/, fonts/, palette.txt and templates/ in the game's folder. Once, before the first layout is read.
    static void Load();
};
