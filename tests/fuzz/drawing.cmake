zy_fuzz(png drawing)
zy_fuzz(tga drawing)
zy_fuzz(alpha_mask drawing)
zy_fuzz(font drawing)
