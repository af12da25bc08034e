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

# Two processes, one after the other, on the same saves.
set(saves ${PROJECT_BINARY_DIR}/saves/two-days)
add_test(NAME desktop/scripts/two-days/forget COMMAND ${CMAKE_COMMAND} -E rm -rf ${saves})
foreach(day first second)
    add_script_test(two-days/${day} ${CMAKE_CURRENT_LIST_DIR}/scripts/two-days/${day}.play --data ${saves})
endforeach()
set_tests_properties(desktop/scripts/two-days/forget PROPERTIES FIXTURES_SETUP noSaves)
set_tests_properties(desktop/scripts/two-days/first PROPERTIES FIXTURES_REQUIRED noSaves FIXTURES_SETUP firstDay)
set_tests_properties(desktop/scripts/two-days/second PROPERTIES FIXTURES_REQUIRED firstDay)
