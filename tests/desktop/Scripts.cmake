# Every play script is a test of the whole program, which a warning in the log fails too. It starts on empty saves; its
# pictures stay in the build folder. A first line "# options: --language de" adds to the command line.
function(add_script_test name script)
    file(STRINGS ${script} options LIMIT_COUNT 1 REGEX "^# options: ")
    string(REPLACE "# options: " "" options "${options}")
    separate_arguments(options UNIX_COMMAND "${options}")
    add_test(NAME desktop/scripts/${name}
             COMMAND bubble_desktop --script ${script} --seed 1 --shots ${PROJECT_BINARY_DIR}/pictures/${name} ${options} ${ARGN})
    set_tests_properties(desktop/scripts/${name} PROPERTIES TIMEOUT 600 FAIL_REGULAR_EXPRESSION "(^|\n)[WE] [A-Za-z_]+: ")
endfunction()

file(GLOB scripts CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/scripts/*.play)
foreach(script IN LISTS scripts)
    cmake_path(GET script STEM name)
    add_script_test(${name} ${script})
endforeach()
math(EXPR levels_before_last "${level_count} - 1")
configure_file(${CMAKE_CURRENT_LIST_DIR}/last-level.play.in ${PROJECT_BINARY_DIR}/scripts/last-level.play @ONLY)
add_script_test(last-level ${PROJECT_BINARY_DIR}/scripts/last-level.play)
add_script_test(tour ${PROJECT_SOURCE_DIR}/desktop/tour.play --services)

# Two processes, one after the other, on the same saves.
set(saves ${PROJECT_BINARY_DIR}/saves/two-days)
add_test(NAME desktop/scripts/two-days/forget COMMAND ${CMAKE_COMMAND} -E rm -rf ${saves})
foreach(day first second)
    add_script_test(two-days/${day} ${CMAKE_CURRENT_LIST_DIR}/scripts/two-days/${day}.play --data ${saves})
endforeach()
set_tests_properties(desktop/scripts/two-days/forget PROPERTIES FIXTURES_SETUP noSaves)
set_tests_properties(desktop/scripts/two-days/first PROPERTIES FIXTURES_REQUIRED noSaves FIXTURES_SETUP firstDay)
set_tests_properties(desktop/scripts/two-days/second PROPERTIES FIXTURES_REQUIRED firstDay)

# The opening needs a first launch, whatever these saves hold.
add_test(NAME desktop/scripts/without-display
         COMMAND env -u DISPLAY -u WAYLAND_DISPLAY $<TARGET_FILE:bubble_desktop> --data ${saves}
                 --shots ${PROJECT_BINARY_DIR}/pictures/without-display)
set_tests_properties(desktop/scripts/without-display PROPERTIES TIMEOUT 600 FIXTURES_REQUIRED firstDay)

# The same second day on saves that a version without save spaces has written on the first.
set(saves ${PROJECT_BINARY_DIR}/saves/before-spaces)
add_test(NAME desktop/scripts/before-spaces/copy
         COMMAND sh -c "rm -rf \"$1\" && mkdir -p \"$1\" && cp -R \"$0\"/. \"$1\"" ${CMAKE_CURRENT_LIST_DIR}/saves/before-spaces ${saves})
add_script_test(before-spaces/second ${CMAKE_CURRENT_LIST_DIR}/scripts/two-days/second.play --data ${saves})
set_tests_properties(desktop/scripts/before-spaces/copy PROPERTIES FIXTURES_SETUP oldSaves)
set_tests_properties(desktop/scripts/before-spaces/second PROPERTIES FIXTURES_REQUIRED oldSaves)

# Four devices on one cloud, one process after the other. A script's first letter names its device. The last began as
# the first one.
set(saves ${PROJECT_BINARY_DIR}/saves/cloud)
add_test(NAME desktop/scripts/cloud/forget COMMAND ${CMAKE_COMMAND} -E rm -rf ${saves})
set_tests_properties(desktop/scripts/cloud/forget PROPERTIES FIXTURES_SETUP cloud-forget)
set(before forget)
foreach(step a-uploads d-loses-settings d-starts-anew b-takes-cloud b-restarts c-keeps-local)
    string(SUBSTRING ${step} 0 1 device)
    if(step STREQUAL d-loses-settings)
        add_test(NAME desktop/scripts/cloud/${step}
                 COMMAND sh -c "cp -R a d && rm -r d/preferences/*" WORKING_DIRECTORY ${saves})
    else()
        add_script_test(cloud/${step} ${CMAKE_CURRENT_LIST_DIR}/scripts/cloud/${step}.play
                        --data ${saves}/${device} --cloud ${saves}/shared)
    endif()
    set_tests_properties(desktop/scripts/cloud/${step} PROPERTIES FIXTURES_REQUIRED cloud-${before} FIXTURES_SETUP cloud-${step})
    set(before ${step})
endforeach()
# Stars and stored items, which a script cannot read off the screen.
add_test(NAME desktop/scripts/cloud/b-has-the-same
         COMMAND sh -c "of() { grep -E 'levelData2|powerNum' \"$1\"/preferences/*.xml; }; a=$(of a) && test \"$a\" = \"$(of b)\""
         WORKING_DIRECTORY ${saves})
set_tests_properties(desktop/scripts/cloud/b-has-the-same PROPERTIES FIXTURES_REQUIRED cloud-b-restarts)
