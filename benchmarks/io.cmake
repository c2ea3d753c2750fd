zy_benchmark(xml io)
if(ZY_BENCHMARKS)
    target_link_libraries(benchmark_xml PRIVATE expat)
endif()
