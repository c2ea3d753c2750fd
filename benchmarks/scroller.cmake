zy_benchmark(scroller gui/controls gui/style)
