zy_benchmark(gui gui/base)
