zy_benchmark(text core)
