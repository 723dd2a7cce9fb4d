// The controls that windows are made of. A window is written as the tree that the player sees: options in
// braces, children in parentheses.
//
//     add(column{.gap = 8}(
//         label{.text = interfaccia("SHOP_TITLE"), .align = Align::centre},
//         _buy = button{.text = interfaccia("SHOP_BUY"), .pressed = {this, &ShopUI::_on_buy}}
//     ));
//     _buy->disabled = true;
//
// The small letter describes, the capital lives (`Ref<Button> _buy`). Options are given in the order in which
// they are listed, the common ones (CONTROL_OPTIONS) first. What code sets stays silent: signals tell only what
// the player did.
#pragma once

#include "engine/ui/boxes.h"
#include "engine/ui/buttons.h"
#include "engine/ui/containers.h"
#include "engine/ui/dragging.h"
#include "engine/ui/gauges.h"
#include "engine/ui/item_list.h"
#include "engine/ui/line_edit.h"
#include "engine/ui/popups.h"
#include "engine/ui/scrolling.h"
#include "engine/ui/texts.h"
