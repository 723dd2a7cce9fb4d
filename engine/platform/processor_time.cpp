/*
 * Adds up the seconds and nanoseconds of the calling thread's own clock.
 */
#include "engine/platform/processor_time.h"

#include <ctime>

double processor_seconds() {
    timespec time = {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
