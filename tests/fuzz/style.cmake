zy_fuzz(style_definition gui/style ROUNDS 100)
