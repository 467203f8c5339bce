#pragma once

#include <string>

/// An empty player's folder for a test, with empty settings. It goes away with everything in it, and the earlier folder is back.
class TemporaryPlayerFolder {
public:
    TemporaryPlayerFolder();
    ~TemporaryPlayerFolder();
    TemporaryPlayerFolder(const TemporaryPlayerFolder&) = delete;

    const std::string& Path() const { return path; }

private:
    std::string path, before;
};
