# The libraries, programs and tests of the tree. Files are found by their folder: a new file or a
# new subfolder needs no entry anywhere.

# Generated files wait for nothing but their own sources.
set(CMAKE_AUTOGEN_ORIGIN_DEPENDS OFF)

# The folders below ROOTS, those included, that hold sources. Left out are the folders in WITHOUT
# and all that are named "program" or "module": they are linked by themselves.
function(find_topics result)
    cmake_parse_arguments(ARG "" "" "ROOTS;WITHOUT" ${ARGN})
    set(topics)
    foreach(root ${ARG_ROOTS})
        file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${root}/*.cpp ${root}/*.h)
        list(TRANSFORM files REPLACE "/[^/]*$" "")
        list(APPEND topics ${files})
    endforeach()
    list(REMOVE_DUPLICATES topics)
    list(FILTER topics EXCLUDE REGEX "/(program|module)(/|$)")
    foreach(folder ${ARG_WITHOUT})
        list(FILTER topics EXCLUDE REGEX "^(tests/)?${folder}(/|$)")
    endforeach()
    set(${result} ${topics} PARENT_SCOPE)
endfunction()

# moc runs again when a file that it has seen changes. It has to be told of new ones.
function(use_moc target sources)
    set_target_properties(${target} PROPERTIES AUTOMOC ON)
    if(NOT sources STREQUAL "${moc_sources_${target}}")
        file(REMOVE ${CMAKE_BINARY_DIR}/${target}_autogen/timestamp)
        set(moc_sources_${target} "${sources}" CACHE INTERNAL "")
    endif()
endfunction()

# The target NAME makes "ui_X.h" in build/forms for each "X.ui" in the folders.
function(add_forms name)
    set(headers)
    foreach(folder ${ARGN})
        file(GLOB forms CONFIGURE_DEPENDS ${folder}/*.ui)
        foreach(form ${forms})
            get_filename_component(class ${form} NAME_WE)
            set(header ${CMAKE_BINARY_DIR}/forms/ui_${class}.h)
            add_custom_command(OUTPUT ${header} COMMAND Qt5::uic -o ${header} ${form} DEPENDS ${form})
            list(APPEND headers ${header})
        endforeach()
    endforeach()
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/forms)
    add_custom_target(${name} DEPENDS ${headers})
endfunction()

# The target NAME makes "X.qm" in build/FOLDER for each "X.ts" in FOLDER; NAME_files lists them.
function(add_translations name folder)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.ts)
    set(files)
    foreach(source ${sources})
        get_filename_component(base ${source} NAME_WE)
        set(file ${CMAKE_BINARY_DIR}/${folder}/${base}.qm)
        add_custom_command(OUTPUT ${file} DEPENDS ${source}
                           COMMAND Qt5::lrelease -silent ${source} -qm ${file})
        list(APPEND files ${file})
    endforeach()
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/${folder})
    add_custom_target(${name} DEPENDS ${files})
    set(${name}_files ${files} PARENT_SCOPE)
endfunction()

# embed_files(LIBRARY NAME PREFIX FOLDER PATTERN ...): compiles the files of FOLDER that match a
# pattern in, as ":PREFIX/file". Q_INIT_RESOURCE(NAME) makes them known.
function(embed_files library name prefix folder)
    list(TRANSFORM ARGN PREPEND ${folder}/ OUTPUT_VARIABLE patterns)
    file(GLOB files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/${folder} ${patterns})
    if(NOT files)
        return()
    endif()
    list(TRANSFORM files REPLACE ".+" "<file alias=\"\\0\">${CMAKE_SOURCE_DIR}/${folder}/\\0</file>"
         OUTPUT_VARIABLE entries)
    list(JOIN entries "\n" entries)
    set(list ${CMAKE_BINARY_DIR}/embedded/${name})
    file(CONFIGURE OUTPUT ${list}.qrc CONTENT
         "<RCC><qresource prefix=\"${prefix}\">\n${entries}\n</qresource></RCC>\n")
    list(TRANSFORM files PREPEND ${CMAKE_SOURCE_DIR}/${folder}/)
    add_custom_command(OUTPUT ${list}.cpp DEPENDS ${list}.qrc ${files}
                       COMMAND Qt5::rcc --name ${name} -o ${list}.cpp ${list}.qrc)
    target_sources(${library} PRIVATE ${list}.cpp)
endfunction()

# add_folder(FOLDER [PLAIN] [WITH FOLDER ...] [WITHOUT SUBFOLDER ...] LINK ... [TEST_LINK ...]): the
# library of a folder and its subfolders (named after it, "/" as "_"), and the tests in tests/FOLDER.
#   PLAIN    no Qt in it, so no moc
#   WITH     folders that know each other and this one: they are all one library
#   WITHOUT  subfolders that are libraries of their own
function(add_folder folder)
    cmake_parse_arguments(ARG "PLAIN" "" "WITH;WITHOUT;LINK;TEST_LINK" ${ARGN})
    string(REPLACE "/" "_" name ${folder})
    find_topics(topics ROOTS ${folder} ${ARG_WITH} WITHOUT ${ARG_WITHOUT})
    if(NOT topics)
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${ARG_LINK})
        return()
    endif()

    add_library(${name} STATIC)
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_link_libraries(${name} PUBLIC ${ARG_LINK} Threads::Threads)
    add_forms(${name}.forms ${topics})
    add_dependencies(${name} ${name}.forms)
    # Topic by topic, so that a changed header has only its neighbours' moc files compiled again.
    foreach(topic ${topics})
        string(REPLACE "/" "_" objects ${topic}.objects)
        file(GLOB sources CONFIGURE_DEPENDS ${topic}/*.cpp ${topic}/*.h)
        add_library(${objects} OBJECT ${sources})
        set_target_properties(${objects} PROPERTIES LINKER_LANGUAGE CXX)
        if(NOT ARG_PLAIN)
            use_moc(${objects} "${sources}")
        endif()
        target_link_libraries(${objects} PRIVATE ${ARG_LINK})
        add_dependencies(${objects} ${name}.forms)
        target_sources(${name} PRIVATE $<TARGET_OBJECTS:${objects}>)
    endforeach()

    list(TRANSFORM ARG_WITH PREPEND tests/)
    find_topics(topics ROOTS tests/${folder} ${ARG_WITH} WITHOUT ${ARG_WITHOUT})
    foreach(topic ${topics})
        add_topic_tests(${topic} ${name} ${ARG_TEST_LINK})
    endforeach()
endfunction()

# The test program of a folder in tests/. Tests are compiled for quick building, not quick running.
function(add_test_program test folder)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
    add_executable(${test} ${sources})
    use_moc(${test} "${sources}")
    target_compile_options(${test} PRIVATE -O0)
    target_link_libraries(${test} PRIVATE ${ARGN} tests_support)
endfunction()

# One test program for each folder in tests/, on a screen of its own: "test_base_shapes" for
# tests/base/shapes. It runs twice, the second time as a German user.
function(add_topic_tests folder)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*Test.cpp)
    if(NOT sources)
        return()
    endif()
    string(REGEX REPLACE "^tests/" "" name ${folder})
    string(REPLACE "/" "_" name ${name})
    add_test_program(test_${name} ${folder} ${ARGN})

    set(command ${CMAKE_SOURCE_DIR}/tools/own-screen $<TARGET_FILE:test_${name}>)
    add_test(NAME ${name} COMMAND ${command})
    add_test(NAME ${name}_german COMMAND ${command})
    set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT "LC_ALL=C.UTF-8")
    set_tests_properties(${name}_german PROPERTIES TIMEOUT 300 ENVIRONMENT "LC_ALL=de_DE.UTF-8")
endfunction()

# add_program(NAME FOLDER LINK ...)
function(add_program name folder)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${ARG_LINK})
endfunction()

# add_module(NAME FOLDER LINK ...): build/lib/libNAME.so, which others load by name. A file
# "exports.map" in the folder says what it shows of itself.
function(add_module name folder)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
    if(NOT sources)
        return()
    endif()
    add_library(${name} MODULE ${sources})
    target_link_libraries(${name} PRIVATE ${ARG_LINK})
    target_link_options(${name} PRIVATE LINKER:--as-needed)
    if(NOT SANITIZE)
        target_link_options(${name} PRIVATE LINKER:--no-undefined)
    endif()
    set(exports ${CMAKE_SOURCE_DIR}/${folder}/exports.map)
    if(EXISTS ${exports})
        target_link_options(${name} PRIVATE LINKER:--version-script=${exports})
        set_target_properties(${name} PROPERTIES LINK_DEPENDS ${exports})
    endif()
endfunction()

# add_program_tests(PROGRAM LINK ...): the tests in tests/program/PROGRAM run inside the started
# program. Each file is a story with a start, a screen and a copy of the sample of its own; its
# tests are named like the file.
function(add_program_tests program)
    cmake_parse_arguments(ARG "" "" "LINK" ${ARGN})
    set(test test_${program})
    add_test_program(${test} tests/program/${program} ${ARG_LINK})
    add_dependencies(${test} make-sample)

    set(sample ${CMAKE_BINARY_DIR}/sample)
    add_test(NAME sample_region COMMAND make-sample ${sample})
    set_tests_properties(sample_region PROPERTIES FIXTURES_SETUP sample_region PROCESSORS 8)
    file(GLOB stories CONFIGURE_DEPENDS tests/program/${program}/*Test.cpp)
    foreach(story ${stories})
        get_filename_component(story ${story} NAME_WE)
        add_test(NAME ${program}_${story}
                 COMMAND ${CMAKE_SOURCE_DIR}/tools/own-screen ${CMAKE_SOURCE_DIR}/tools/own-sample
                         ${sample} $<TARGET_FILE:${test}> --gtest_filter=${story}.*)
        set_tests_properties(${program}_${story} PROPERTIES
            FIXTURES_REQUIRED sample_region TIMEOUT 300 PROCESSORS 4 ENVIRONMENT "LC_ALL=de_DE.UTF-8"
            FAIL_REGULAR_EXPRESSION "Running 0 tests")
    endforeach()
endfunction()
