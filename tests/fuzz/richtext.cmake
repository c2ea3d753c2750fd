zy_fuzz(markup richtext)
if(ZY_TESTS)
    target_link_libraries(fuzz_markup PRIVATE zy_test_support)
endif()
