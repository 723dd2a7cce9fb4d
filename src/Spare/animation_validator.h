// Tells which motions the characters' folders lack. Nobody asks: the game takes clips from the models themselves.
//
//     AnimationValidator validator;
//     validator.validate_all();
//     log_line("%s", validator.get_summary());
#pragma once

#include <string>

#include "engine/files/json.h"

class AnimationValidator {
public:
    // By character, "warrior_m": what was found, is missing and is there besides, and how complete it is.
    const Json& validate_all();
    std::string get_summary() const;  // of the last time

private:
    Json _report = Json::object();
};
