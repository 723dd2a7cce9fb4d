// What reports tell of the game that is being played. Its controller answers, right below the tree's root.
#pragma once

#include <string>
#include <vector>

#include "engine/core/tree.h"
#include "engine/files/json.h"

class ReportedGame {
public:
    virtual int fase() const = 0;                                  // the last one of the session; -1 before the first
    virtual std::string schermata() const = 0;                     // "fase 5: in_gioco"
    virtual Json stato_gioco() const = 0;                          // who plays, where and on which server
    virtual std::vector<std::string> finestre_aperte() const = 0;  // their names
    virtual std::string hwid() = 0;                                // what the server knows this device by

protected:
    ~ReportedGame() = default;
};

// Null before the game has a controller.
inline ReportedGame* reported_game() { return tree().root().child<ReportedGame>(); }
