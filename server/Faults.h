#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Something that goes wrong once, at one byte of a connection. Counted before encryption, in the direction that it strikes.
struct Fault {
    enum Kind { Drop, Repeat, Delay, Cut };
    enum Direction { ToClient, ToServer };

    Kind kind = Cut;
    Direction direction = ToClient;
    std::uint64_t at = 0;
    size_t count = 1;    // bytes to drop or to repeat
    double seconds = 0;  // of delay
};

/// Bytes on their way through the faults of one direction.
class FaultyStream {
public:
    struct Step {
        std::string bytes = {};
        double delay = 0;  // before the bytes
        bool cut = false;  // the connection ends here
    };

    void Add(const Fault& fault) { faults.push_back(fault); }
    std::vector<Step> Pass(std::string_view bytes);

private:
    std::vector<Fault> faults;
    std::uint64_t position = 0;
    size_t toDrop = 0;
};
