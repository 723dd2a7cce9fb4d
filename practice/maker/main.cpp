// practice-content FOLDER: lays out the content of the practice world, from what lies in practice/.
#include <exception>

#include "engine/core/log.h"
#include "practice/maker/make_content.h"

using namespace practice;

int main(int count, char** arguments) {
    if (count != 2) {
        log_error("usage: practice-content FOLDER");
        return 2;
    }
    try {
        make_content("practice", arguments[1]);
    } catch (const std::exception& mistake) {
        log_error("%s", mistake.what());
        return 1;
    }
}
