zy_fuzz(host_calls module hosting ROUNDS 1000)
