zy_fuzz(plugin_state analyzer ROUNDS 1000)
