// The screens before the game.
#include "tests/kit/picture_test.h"
