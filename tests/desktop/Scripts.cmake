# Every play script is a test of the whole program. It starts on empty saves; its pictures stay in the build folder.
# A first line "# options: --language de" adds to the command line.
file(GLOB scripts CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/scripts/*.play)
foreach(script IN LISTS scripts)
    cmake_path(GET script STEM name)
    file(STRINGS ${script} options LIMIT_COUNT 1 REGEX "^# options: ")
    string(REPLACE "# options: " "" options "${options}")
    separate_arguments(options UNIX_COMMAND "${options}")
    add_test(NAME desktop/scripts/${name}
             COMMAND bubble_desktop --script ${script} --seed 1 --shots ${PROJECT_BINARY_DIR}/pictures/${name} ${options})
    set_tests_properties(desktop/scripts/${name} PROPERTIES TIMEOUT 600)
endforeach()
