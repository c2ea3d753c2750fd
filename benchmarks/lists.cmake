zy_benchmark(lists gui/lists)
