#pragma once

/// While a list of friends shows, the faces of all of them stay in memory, and not only those that were seen last.
class MoreFaces {
public:
    MoreFaces();
    ~MoreFaces();
    MoreFaces(const MoreFaces&) = delete;

private:
    int before = 0, wanted = 0;
};
