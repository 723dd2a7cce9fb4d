// How long the calling thread has had a processor. Whatever else runs on the machine changes nothing of that, so it
// tells what a piece of work costs.
#pragma once

double processor_seconds();
