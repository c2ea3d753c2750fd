zy_benchmark(style gui/style)
