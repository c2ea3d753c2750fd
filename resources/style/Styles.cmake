# Makes the style files in the folder "styles" of the build, and embeds "Default" in the room that includes this file.

find_path(ZY_INTER_FOLDER Inter-Regular.otf PATHS /usr/share/fonts/opentype/inter REQUIRED)
set(ZY_INTER_LICENCE /usr/share/doc/fonts-inter/copyright CACHE FILEPATH "The licence that travels with the fonts")

set(artwork ${CMAKE_CURRENT_LIST_DIR})
set(styles ${CMAKE_BINARY_DIR}/styles)
set(pack Python3::Interpreter ${artwork}/pack.py
    --converter $<TARGET_FILE:convert-picture> --fonts ${ZY_INTER_FOLDER} --licence ${ZY_INTER_LICENCE})
file(GLOB pictures CONFIGURE_DEPENDS ${artwork}/*/*.svg)
file(GENERATE OUTPUT ${styles}/pictures.txt CONTENT "${pictures}") # Changes with their names, also when one is gone.

function(zy_style name scale)
    add_custom_command(
        OUTPUT ${styles}/${name}.zyrf
        COMMAND ${pack} --scale ${scale} ${styles}/${name}.zyrf
        DEPENDS ${artwork}/pack.py ${artwork}/definition.xml ${pictures} ${styles}/pictures.txt
            ${CMAKE_SOURCE_DIR}/tools/convert-picture/main.cpp
        COMMENT "Packing the style ${name}"
        VERBATIM)
endfunction()

zy_style(Default 1)
target_sources(zy_gui_style PRIVATE ${styles}/Default.zyrf)
set_source_files_properties(ZyGetEmbeddedStyle.cpp PROPERTIES
    OBJECT_DEPENDS ${styles}/Default.zyrf
    COMPILE_DEFINITIONS ZY_EMBEDDED_STYLE="${styles}/Default.zyrf")

zy_style(Large 2)
add_custom_target(large_style ALL DEPENDS ${styles}/Large.zyrf)

if(ZY_TESTS)
    # For tests that know pixels or places. As a folder of XDG_DATA_DIRS, "steady" gives them to a whole program.
    set(steady ${CMAKE_BINARY_DIR}/steady/Tarvelon/ZyTexturedStyles)
    set(ZY_STEADY_STYLES ${steady} CACHE INTERNAL "")
    set(write_steady ${CMAKE_SOURCE_DIR}/tests/support/steady_style.py)
    foreach(name IN ITEMS Default Large)
        add_custom_command(
            OUTPUT ${steady}/${name}.zyrf
            COMMAND ${CMAKE_COMMAND} -E make_directory ${steady}
            COMMAND Python3::Interpreter ${write_steady} ${styles}/${name}.zyrf ${steady}/${name}.zyrf
            DEPENDS ${write_steady} ${styles}/${name}.zyrf
            VERBATIM)
    endforeach()
    add_custom_target(steady_styles ALL DEPENDS ${steady}/Default.zyrf ${steady}/Large.zyrf)

    add_test(NAME gui/style:pack
        COMMAND Python3::Interpreter ${CMAKE_SOURCE_DIR}/tests/gui/style/pack_test.py
            $<TARGET_FILE:convert-picture> ${ZY_INTER_FOLDER} ${ZY_INTER_LICENCE})
endif()
