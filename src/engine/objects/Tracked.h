#pragma once

#include <cstdint>

class Tracked;

/// Says, for everybody who refers to an object, whether it is still there. Made when the first one asks.
struct LifeMark {
    Tracked* object;
    uint32_t users;
};

/// Anything that a Ref can point at and that an Event can call. Copies are new objects that nobody refers to yet.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { MarkGone(); }

    LifeMark* Mark() const;

protected:
    /// From now on every reference reads as empty, though the memory may stay a little.
    void MarkGone();

private:
    mutable LifeMark* mark = nullptr;
};
