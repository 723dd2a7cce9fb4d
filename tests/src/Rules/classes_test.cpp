/*
 * Checks which class and sex belong to a race: 0 to 7 go through four classes twice, 8 is the
 * fifth, 9 gives 0.
 */
#include "src/Rules/classes.h"

#include <gtest/gtest.h>

namespace {

TEST(ClassesTest, RacesAreClassesInTwoSexes) {
    const int classes[] = {0, 1, 2, 3, 0, 1, 2, 3, 4, 0};
    for (int race = 0; race < 10; ++race) EXPECT_EQ(classe_di_race(race), classes[race]) << race;
    for (const int race : {1, 3, 4, 6}) EXPECT_TRUE(race_donna(race)) << race;
    for (const int race : {-1, 0, 2, 5, 7, 8, 9}) EXPECT_FALSE(race_donna(race)) << race;
}

}  // namespace
