#pragma once

#include <sys/types.h>

#include <string>

#include "journeys/Journey.h"

/// Another person with the same game, on the servers of this journey: this program again, running the same test in a process of its own.
///
///     TEST(Meeting, OfTwo) {
///         if (SecondPhone::IsThis()) return LookAround(SecondPhone::Note());
///         Journey journey;
///         ...
///         SecondPhone other(journey, "what it has to know");
///         journey.Until([&] { return other.IsDone(); });
///         EXPECT_TRUE(other.HasPassed());
///
/// As long as it lives, time is real in both games.
class SecondPhone {
public:
    SecondPhone(Journey& host, const std::string& note);
    ~SecondPhone();
    SecondPhone(const SecondPhone&) = delete;

    bool IsDone();
    /// Nothing failed there.
    bool HasPassed() { return IsDone() && status == 0; }

    // In the other process
    static bool IsThis();
    static std::string Note();
    static Journey::Place TheServers();

private:
    Journey& host;
    pid_t process = 0;
    int status = -1;
};
