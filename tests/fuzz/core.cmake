zy_fuzz(text core)
