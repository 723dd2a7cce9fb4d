#include "engine/application.h"

int main(int count, char** arguments) {
    return run_application(
        {.title = "Quenmar World", .folder = "quenmar-world"},
        {arguments + 1, arguments + count},
        [](Tree&) {}
    );
}
