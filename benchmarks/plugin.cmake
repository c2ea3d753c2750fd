zy_benchmark(plugin plugin)
