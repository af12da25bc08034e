# The tests that need a real Java virtual machine: the one whose jni.h the library is built with.
cmake_path(GET JNI_HEADERS PARENT_PATH jdk)
target_link_libraries(java_jvm_tests PRIVATE ${jdk}/lib/server/libjvm.so)

file(GLOB_RECURSE java_sources ${CMAKE_CURRENT_LIST_DIR}/*.java)
set(classes ${CMAKE_CURRENT_BINARY_DIR}/java_classes)
add_custom_command(OUTPUT ${classes}/LinkCheck.class DEPENDS ${java_sources}
                   COMMAND ${jdk}/bin/javac -d ${classes} ${java_sources})
add_custom_target(java_classes ALL DEPENDS ${classes}/LinkCheck.class)

add_test(NAME java/jvm/TheLibraryLoadsAndItsNativesLink
         COMMAND ${jdk}/bin/java -Xcheck:jni -cp ${classes} LinkCheck $<TARGET_FILE:bubble_library>)

add_library(hosted_game SHARED ${CMAKE_CURRENT_LIST_DIR}/HostedGame.cpp)
target_link_libraries(hosted_game PRIVATE engine_support desktop)
add_dependencies(hosted_game assets)
# Run from its source, so that the app's classes lie on no path that the system's loader knows.
add_test(NAME java/jvm/APhonePlaysOnThreadsOfItsOwnAndSavesToTheCloud
         COMMAND ${jdk}/bin/java -Xcheck:jni ${CMAKE_CURRENT_LIST_DIR}/Phone.java ${classes} $<TARGET_FILE:hosted_game>
                 ${PROJECT_BINARY_DIR}/assets)
if(BUBBLE_SANITIZE)
    # The sanitizer's runtime must be the first library of the process, and leave the machine its signals.
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libasan.so
                    OUTPUT_VARIABLE sanitizer OUTPUT_STRIP_TRAILING_WHITESPACE)
    set_tests_properties(java/jvm/TheLibraryLoadsAndItsNativesLink
                         java/jvm/APhonePlaysOnThreadsOfItsOwnAndSavesToTheCloud PROPERTIES
        ENVIRONMENT "LD_PRELOAD=${sanitizer};ASAN_OPTIONS=detect_leaks=0:handle_segv=0")
endif()
