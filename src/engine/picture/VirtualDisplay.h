#pragma once

/// The renderer wants an X11 display even for pictures that nobody watches. Where there is none, this starts one without a screen.
class VirtualDisplay {
public:
    /// True when a display can be used. One that was started ends with the process.
    static bool Ensure();
};
