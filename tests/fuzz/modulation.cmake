zy_fuzz(signal_generator modulation ROUNDS 3000)
