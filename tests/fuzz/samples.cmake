zy_fuzz(sample_files samples ROUNDS 3000)
