# A room is a folder below src/ with a CMakeLists.txt that names what it may use. It becomes one static library,
# its folder below tests/ one test program.

add_library(zy_flags INTERFACE)
target_compile_features(zy_flags INTERFACE cxx_std_20)
target_compile_options(zy_flags INTERFACE
    -Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual
    -fvisibility=hidden -fvisibility-inlines-hidden
    -fstack-protector-strong)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    if(CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
        target_compile_options(zy_flags INTERFACE -Werror)
    else()
        # These see a reference left dangling wherever a name leads to a thing, and faults inside copied vectors.
        target_compile_options(zy_flags INTERFACE
            -Wno-dangling-reference -Wno-maybe-uninitialized -Wno-array-bounds -Wno-stringop-overflow)
    endif()
    # GCC 12 finds overlaps in std::string where there are none.
    target_compile_options(zy_flags INTERFACE -fno-gnu-unique -Wno-restrict)
endif()

set_property(GLOBAL PROPERTY ZY_ROOMS "")

# The room's files below src/ or tests/, without those of the rooms inside it.
function(zy_room_files variable side room pattern)
    set(base ${CMAKE_SOURCE_DIR}/${side})
    file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${base} ${base}/${room}/${pattern})
    file(GLOB_RECURSE nested CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/${room}/*/CMakeLists.txt)
    foreach(list IN LISTS nested)
        get_filename_component(inner ${list} DIRECTORY)
        list(FILTER found EXCLUDE REGEX "^${inner}/")
    endforeach()
    list(TRANSFORM found PREPEND ${base}/)
    set(${variable} ${found} PARENT_SCOPE)
endfunction()

# Every header must compile alone. One with a source of its own name is that source's first include, which proves it.
function(zy_headers_to_verify variable room sources)
    zy_room_files(headers src ${room} *.h)
    list(TRANSFORM sources REPLACE "[.]cpp$" ".h")
    list(REMOVE_ITEM headers ${sources})
    set(${variable} ${headers} PARENT_SCOPE)
endfunction()

# Sources below tests/ that are not noted here are an error: their tests would never run.
function(zy_note_tests)
    foreach(source IN LISTS ARGN)
        cmake_path(ABSOLUTE_PATH source NORMALIZE)
        set_property(GLOBAL APPEND PROPERTY ZY_TEST_SOURCES ${source})
    endforeach()
endfunction()

# Makes the program test_NAME. To ctest, its tests are PREFIX:Suite.Test.
function(zy_test name prefix)
    cmake_parse_arguments(arg "" "" "SOURCES;LIBRARIES" ${ARGN})
    add_executable(test_${name} ${arg_SOURCES})
    zy_note_tests(${arg_SOURCES})
    target_compile_options(test_${name} PRIVATE "SHELL:-include support/Printers.h")
    target_link_libraries(test_${name} PRIVATE ${arg_LIBRARIES} zy_test_support GTest::gmock GTest::gtest_main)
    gtest_discover_tests(test_${name} TEST_PREFIX ${prefix}: DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 1200)
endfunction()

# zy_room(gui/base USES richtext)
# LIGHTLY_OPTIMIZED is for rooms that only answer the user: they build a third faster, and nobody can tell.
function(zy_room room)
    cmake_parse_arguments(arg "LIGHTLY_OPTIMIZED" "" "USES" ${ARGN})
    string(REPLACE "/" "_" name ${room})
    zy_room_files(sources src ${room} *.cpp)
    zy_headers_to_verify(headers ${room} "${sources}")
    add_library(zy_${name} STATIC ${sources})
    target_sources(zy_${name} PUBLIC FILE_SET HEADERS BASE_DIRS ${CMAKE_SOURCE_DIR}/src FILES ${headers})
    set_target_properties(zy_${name} PROPERTIES VERIFY_INTERFACE_HEADER_SETS ON)
    target_link_libraries(zy_${name} PUBLIC zy_flags)
    if(arg_LIGHTLY_OPTIMIZED)
        target_compile_options(zy_${name} PRIVATE $<$<CONFIG:Release>:-O1>)
    endif()
    foreach(used IN LISTS arg_USES)
        string(REPLACE "/" "_" used ${used})
        target_link_libraries(zy_${name} PUBLIC zy_${used})
    endforeach()
    list(JOIN arg_USES "," uses)
    set_property(GLOBAL APPEND PROPERTY ZY_ROOMS "${room}:${uses}")

    zy_room_files(tests tests ${room} *.cpp)
    if(ZY_TESTS AND tests)
        zy_test(${name} ${room} SOURCES ${tests} LIBRARIES zy_${name})
    endif()
endfunction()
