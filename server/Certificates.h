#pragma once

#include <string>

/// The practice server's own root and the certificate that it signs for this machine. Made at the first start; the root's key is
/// thrown away at once, so nobody can make further certificates that the game would trust.
struct Certificates {
    std::string root;         // PEM files: what the game must trust,
    std::string certificate;  // what a server shows,
    std::string key;          // and its key, readable by its owner only

    /// Those in the folder; new ones when there are none or they run out soon. Throws when the folder can't be written.
    static Certificates In(const std::string& folder);
};
