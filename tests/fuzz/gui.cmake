zy_fuzz(gallery_input gallery ROUNDS 60)
