// What a letter is: a capital, a sign, a blank, or a mark upon the one before.
//
//     category(U'7') == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER
#pragma once

#include <hb.h>

inline hb_unicode_general_category_t category(char32_t letter) {
    return hb_unicode_general_category(hb_unicode_funcs_get_default(), letter);
}
