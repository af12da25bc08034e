# The standard headers that nearly every file needs, compiled once per layer.
set(BUBBLE_STANDARD_HEADERS
    <algorithm> <array> <chrono> <cmath> <functional> <map> <memory> <mutex> <optional> <set> <span> <string>
    <string_view> <unordered_map> <variant> <vector>)

# bubble_layer(<name> [ON <layer>...] [USES <library>...] [EXCLUDE <regex>])
#
# Compiles every source below the current folder into <name>_objects. Linking <name> brings all objects of the layer
# and of those it stands ON: native entries are found by name at run time, so the linker must not drop any.
function(bubble_layer name)
    cmake_parse_arguments(arg "" "EXCLUDE" "ON;USES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    if(arg_EXCLUDE)
        list(FILTER sources EXCLUDE REGEX ${arg_EXCLUDE})
    endif()

    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${arg_ON} ${arg_USES})
    if(NOT sources)
        return()
    endif()

    add_library(${name}_objects OBJECT ${sources})
    target_link_libraries(${name}_objects PRIVATE ${arg_ON} ${arg_USES})
    target_precompile_headers(${name}_objects PRIVATE ${BUBBLE_STANDARD_HEADERS})
    target_sources(${name} INTERFACE
        "$<$<NOT:$<STREQUAL:$<TARGET_PROPERTY:TYPE>,OBJECT_LIBRARY>>:$<TARGET_OBJECTS:${name}_objects>>")
endfunction()

# bubble_package(<target> <pkg-config module>...): an installed library as PkgConfig::<target>.
macro(bubble_package target)
    pkg_check_modules(${target} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${ARGN})
endmacro()
