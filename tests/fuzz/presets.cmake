zy_fuzz(preset_list presets ROUNDS 300)
if(TARGET fuzz_preset_list)
    target_include_directories(fuzz_preset_list PRIVATE ${CMAKE_SOURCE_DIR}/tests)
endif()
