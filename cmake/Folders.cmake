# The libraries, programs and tests of the tree. Files are found by their folder: a new file needs
# no entry anywhere.

# add_folder(FOLDER [PLAIN] LINK ...): the library of a folder (named after it, "/" as "_") and the
# tests in tests/FOLDER. PLAIN: no Qt in it, so no moc.
function(add_folder folder)
    cmake_parse_arguments(ARG "PLAIN" "" "LINK" ${ARGN})
    string(REPLACE "/" "_" name ${folder})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h ${folder}/*.ui ${folder}/*.qrc)
    if(NOT sources)
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${ARG_LINK})
        return()
    endif()

    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_LINK} Threads::Threads)
    if(NOT ARG_PLAIN)
        set_target_properties(${name} PROPERTIES AUTOMOC ON AUTOUIC ON AUTORCC ON)
        # Headers of windows include the header of their form.
        target_include_directories(${name} PUBLIC ${CMAKE_BINARY_DIR}/${name}_autogen/include)
    endif()
    add_folder_tests(${folder} ${name})
endfunction()

# One test program for each folder. It runs twice, the second time as a German user.
function(add_folder_tests folder library)
    file(GLOB sources CONFIGURE_DEPENDS tests/${folder}/*.cpp tests/${folder}/*.h)
    if(NOT sources)
        return()
    endif()
    set(test test_${library})
    add_executable(${test} ${sources} tests/main.cpp)
    set_target_properties(${test} PROPERTIES AUTOMOC ON)
    target_link_libraries(${test} PRIVATE ${library} GTest::gtest Qt5::Widgets)
    target_compile_definitions(${test} PRIVATE TEST_DATA="${CMAKE_SOURCE_DIR}/tests/${folder}/data")

    add_test(NAME ${library} COMMAND ${test})
    add_test(NAME ${library}_german COMMAND ${test})
    set_tests_properties(${library} PROPERTIES ENVIRONMENT "LC_ALL=C.UTF-8")
    set_tests_properties(${library}_german PROPERTIES ENVIRONMENT "LC_ALL=de_DE.UTF-8")
    # Never both at once: windows share the clipboard of their screen.
    set_tests_properties(${library} ${library}_german PROPERTIES TIMEOUT 300 RESOURCE_LOCK ${library})
endfunction()

# add_program(NAME FOLDER LINK ...)
function(add_program name folder)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h ${folder}/*.qrc)
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    set_target_properties(${name} PROPERTIES AUTOMOC ON AUTORCC ON)
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${name} PRIVATE ${ARG_LINK})
endfunction()

# add_program_tests(PROGRAM LINK ...): tests/program/PROGRAM, run inside the started program on the
# sample region, which is made before.
function(add_program_tests program)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS tests/program/${program}/*.cpp tests/program/${program}/*.h)
    if(NOT sources)
        return()
    endif()
    set(test test_${program})
    add_executable(${test} ${sources})
    set_target_properties(${test} PROPERTIES AUTOMOC ON)
    target_include_directories(${test} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${test} PRIVATE ${ARG_LINK} GTest::gtest Qt5::Test)
    target_compile_definitions(${test} PRIVATE MAKE_SAMPLE="$<TARGET_FILE:make-sample>")

    set(sample ${CMAKE_BINARY_DIR}/sample)
    add_test(NAME sample_region COMMAND make-sample ${sample})
    set_tests_properties(sample_region PROPERTIES FIXTURES_SETUP sample_region PROCESSORS 8)
    add_test(NAME ${program} COMMAND ${test} WORKING_DIRECTORY ${sample}/program)
    set_tests_properties(${program} PROPERTIES
        FIXTURES_REQUIRED sample_region TIMEOUT 300 RUN_SERIAL ON
        ENVIRONMENT "LC_ALL=de_DE.UTF-8;AEROLUX_INSTALL_VALUES=${sample}/install-values")
endfunction()
