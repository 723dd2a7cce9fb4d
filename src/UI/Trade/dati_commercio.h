// What all windows that show items know about them.
//
//     picture_box{.picture = DatiCommercio::icona(item.vnum)}
#pragma once

#include "engine/ui/picture.h"

namespace DatiCommercio {

Picture icona(int vnum);  // nothing for an item without one

}  // namespace DatiCommercio
