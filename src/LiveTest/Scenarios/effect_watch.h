// Tells of every effect that begins while a live test runs, on whom and where, and keeps pictures of the first ones.
#pragma once

#include <set>
#include <string>

#include "src/World/Effects/effetto_kalvo.h"

class EffectWatch : public Node {
public:
    EffectWatch() : Node("EffectWatch") {}
    bool takes_pictures = true;

private:
    void entered() override;
    void leaving() override { EffettoKalvo::osservatore = nullptr; }
    void tell(const std::string& path, const EffettoKalvo* effect);
    void photograph(const std::string& path);

    std::set<std::string> _foto_effetti;  // their names
};
