zy_benchmark(files dialogs)
