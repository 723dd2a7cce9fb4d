// Has moved to src/Services/content_table.h.
#pragma once

#include "src/Services/content_table.h"
