# Language, warnings and sanitizers of every target.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# The same objects go into the shared library, which exports nothing but its native entries.
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)

# GCC 12 reports overlapping copies inside std::string's operator+ that cannot happen.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-restrict)
# Its optimiser also sees overruns in every move of a long string; the checked build finds the real ones.
add_compile_options("$<$<CONFIG:Release>:-Wno-array-bounds;-Wno-stringop-overflow;-Wno-stringop-overread>")
include_directories(${PROJECT_SOURCE_DIR} ${PROJECT_BINARY_DIR})

if(BUBBLE_SANITIZE STREQUAL "ON") # A build folder that was configured when this was a switch.
    set(BUBBLE_SANITIZE address,undefined)
endif()
if(BUBBLE_SANITIZE)
    add_compile_options(-fsanitize=${BUBBLE_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${BUBBLE_SANITIZE})
    # The checks' tables are full of addresses: at a fixed place a program is a third smaller and starts in half the time.
    add_link_options($<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:-no-pie>)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Paths count from the top of the checkout, so that all checkouts on a machine share what they compile.
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
            CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
    add_compile_options(-fpch-preprocess)
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
