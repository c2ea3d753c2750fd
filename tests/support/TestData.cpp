/*
 * Finds test data in a folder fixed when compiling, and runs a Python script to make a style file.
 */
#include "support/TestData.h"

#include <cstdlib>

std::string GetTestData(const std::string& name) { return ZY_TEST_DATA "/" + name; }

bool MakeForeignStyle(const std::string& path)
{
    const std::string script = GetTestData("../gallery/foreign_style.py");
    // The quotes keep paths with spaces whole.
    return std::system(("python3 '" + script + "' '" + GetTestData("varied.ttf") + "' '" + path + "'").c_str()) == 0;
}
