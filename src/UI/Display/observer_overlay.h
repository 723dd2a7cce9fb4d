// Black bars above and below the screen, for whoever only watches. They stay on other maps.
//
//     set_observer_overlay(gc, true);
#pragma once

class Node;

void set_observer_overlay(Node& controller, bool active);
