/*
 * Checks the material at both ends of each range of levels, such as 106 and 120, and that 105 and
 * 171, just outside, give 0.
 */
#include "src/Rules/further_bonuses.h"

#include <gtest/gtest.h>

namespace {

TEST(FurtherBonusesTest, MaterialFollowsTheLevel) {
    const std::pair<int, int> cases[] = {
        {105, 0},
        {106, 39073},
        {120, 39073},
        {121, 39070},
        {140, 39070},
        {141, 39071},
        {154, 39071},
        {155, 39072},
        {170, 39072},
        {171, 0}};
    for (const auto& [level, material] : cases) EXPECT_EQ(FurtherBonuses::get_material_vnum(level), material) << level;
}

}  // namespace
