// The small markup of the client's own texts:
//
//     from_markup("[b]Arvid[/b] buys [color=#ffce00][url=item:19]Spada+9[/url][/color]")
//
// [b] bold, [s] struck through, [center], [color=#rrggbb], [url=what link_at() answers]. Whatever else stands in
// brackets is text. Nobody reads markup unless he calls from_markup().
#pragma once

#include <string>
#include <string_view>

#include "engine/text/runs.h"

TextRuns from_markup(std::string_view markup);
