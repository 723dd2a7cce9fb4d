// Four bars with their numbers: vitality, intelligence, strength, dexterity.
//
//     _stats = add<ClassStats>(std::array{"AMBRA_STAT_VIT", ...});
//     _stats->show({slot.ht, slot.iq, slot.st, slot.dx}, 90);
#pragma once

#include <array>
#include <string_view>

#include "engine/ui/controls.h"

class ClassStats : public Grid {
public:
    using Keys = std::array<std::string_view, 4>;  // of texts
    explicit ClassStats(const Keys& names, const Keys& tooltips = {});

    void show(const std::array<int, 4>& values, int most);  // `most` fills a bar

private:
    std::array<Ref<Control>, 4> _bars;
    std::array<Ref<Label>, 4> _numbers;
};
