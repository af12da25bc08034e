# Tests and benchmarks mirror the source folders. The first folder of the path names the layer that a program links,
# together with the fixtures in tests/support/<layer> and those of the layers below.

function(bubble_test_support layer)
    cmake_parse_arguments(arg "" "" "ON" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/support/${layer}/*.cpp)
    list(TRANSFORM arg_ON APPEND _support)
    add_library(${layer}_support INTERFACE)
    target_link_libraries(${layer}_support INTERFACE ${layer} GTest::gmock ${arg_ON})
    if(sources)
        add_library(${layer}_support_objects OBJECT ${sources})
        target_link_libraries(${layer}_support_objects PRIVATE ${layer} GTest::gmock ${arg_ON})
        target_sources(${layer}_support INTERFACE
            "$<$<NOT:$<STREQUAL:$<TARGET_PROPERTY:TYPE>,OBJECT_LIBRARY>>:$<TARGET_OBJECTS:${layer}_support_objects>>")
    endif()
endfunction()

bubble_test_support(engine)
bubble_test_support(tools ON engine)
bubble_test_support(runtimes ON tools)
bubble_test_support(java ON engine)
bubble_test_support(nimbrel ON runtimes java)
bubble_test_support(gorvan_sdk ON nimbrel)
bubble_test_support(Classes ON gorvan_sdk)
bubble_test_support(desktop ON Classes)

# The folders below the current one that hold a file matching the pattern.
function(bubble_folders_with pattern result)
    file(GLOB_RECURSE folders CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${pattern})
    list(TRANSFORM folders REPLACE "/[^/]*$" "")
    list(REMOVE_DUPLICATES folders)
    set(${result} ${folders} PARENT_SCOPE)
endfunction()

# The program <folder>_<suffix> of one folder's sources.
function(bubble_folder_program folder suffix result)
    string(REPLACE "/" "_" program ${folder}_${suffix})
    string(REGEX MATCH "^[^/]+" layer ${folder})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    add_executable(${program} ${sources})
    target_link_libraries(${program} PRIVATE ${layer}_support)
    set_target_properties(${program} PROPERTIES ENABLE_EXPORTS ON)
    if(TARGET assets AND layer MATCHES "^(gorvan_sdk|Classes|desktop)$")
        add_dependencies(${program} assets)
    endif()
    set(${result} ${program} PARENT_SCOPE)
endfunction()

# GoogleTest's headers take longer than most tests' own code, so each layer's first program compiles them for all.
function(bubble_share_test_headers program folder)
    string(REGEX MATCH "^[^/]+" layer ${folder})
    if(layer STREQUAL tools) # Its programs differ in their compiler options.
        return()
    endif()
    set_target_properties(${program} PROPERTIES DEFINE_SYMBOL "")
    get_property(first GLOBAL PROPERTY ${layer}_test_headers)
    if(first)
        target_precompile_headers(${program} REUSE_FROM ${first})
    else()
        target_precompile_headers(${program} PRIVATE ${BUBBLE_STANDARD_HEADERS} <gtest/gtest.h> <gmock/gmock.h>)
        set_property(GLOBAL PROPERTY ${layer}_test_headers ${program})
    endif()
endfunction()
