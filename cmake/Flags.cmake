# How every file is compiled, whoever wrote it.

if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE Release)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")

find_program(CCACHE ccache)
if(CCACHE)
    # Paths are hashed relative to the checkout, so that a fresh clone elsewhere finds what another one compiled.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=time_macros,pch_defines ${CCACHE})
endif()

add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -fno-semantic-interposition
                    -fpch-preprocess  # so that the compiler cache knows of precompiled headers
                    -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
add_compile_options(-Wno-stringop-overread)  # a false alarm inside std::string_view::find
add_compile_definitions(_REENTRANT)          # some libraries ask for it, and precompiled headers want the same everywhere
add_link_options(-fuse-ld=mold -Wl,--no-as-needed)

if(SANITIZE)
    set(CMAKE_CXX_FLAGS_RELEASE "-O1 -g1")
    # Access through bad pointers is found by the address sanitizer: checking each of them twice costs a third of the time.
    add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,vptr -fno-sanitize-recover=undefined
                        -fno-omit-frame-pointer
                        -Wno-maybe-uninitialized -Wno-restrict -Wno-stringop-overflow -Wno-array-bounds)
    add_link_options(-fsanitize=address,undefined)
endif()
