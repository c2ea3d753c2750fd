zy_benchmark(envelope modulation)
