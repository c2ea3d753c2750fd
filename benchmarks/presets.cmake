zy_benchmark(presets presets/editor gui/style)
if(TARGET benchmark_presets)
    target_include_directories(benchmark_presets PRIVATE ${CMAKE_SOURCE_DIR}/tests)
endif()
