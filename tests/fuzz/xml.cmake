zy_fuzz(window_description gallery ROUNDS 150)
