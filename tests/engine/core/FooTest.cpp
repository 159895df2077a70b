/*
 * Compares a std::string with a literal in a single assertion.
 */
#include <gtest/gtest.h>
TEST(Foo, Bar) { EXPECT_EQ(std::string("a"), "a"); }
