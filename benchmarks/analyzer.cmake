zy_benchmark(measuring analyzer)
if(ZY_BENCHMARKS)
    target_link_libraries(benchmark_measuring PRIVATE ebur128)
endif()
