# The standard library's headers, read once for all: that is a third of what compiling a file takes.
#
# quick_headers(<target>) gives them to a target. A file still includes what it uses, so that it can be read (and built) alone.

find_package(Threads REQUIRED)
file(WRITE ${CMAKE_BINARY_DIR}/headers.cpp.new "")
file(COPY_FILE ${CMAKE_BINARY_DIR}/headers.cpp.new ${CMAKE_BINARY_DIR}/headers.cpp ONLY_IF_DIFFERENT)

add_library(headers OBJECT ${CMAKE_BINARY_DIR}/headers.cpp)
target_link_libraries(headers PRIVATE Threads::Threads)
target_precompile_headers(headers PRIVATE
    <algorithm> <array> <charconv> <chrono> <cmath> <coroutine> <cstdint> <cstring> <deque> <functional> <limits> <map> <memory> <mutex>
    <optional> <set> <span> <sstream> <string> <string_view> <thread> <unordered_map> <utility> <variant> <vector>)

function(quick_headers target)
    target_precompile_headers(${target} REUSE_FROM headers)
endfunction()
