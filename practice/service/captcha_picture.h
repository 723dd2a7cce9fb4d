// A number as a picture that people read more easily than programs, in a TGA file of 96 by 32 pixels.
#pragma once

#include "engine/core/bytes.h"

namespace practice {

Bytes captcha_picture(int number);  // of three digits: 7 shows as 007

}  // namespace practice
