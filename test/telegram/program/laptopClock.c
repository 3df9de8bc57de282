// Gives the programs of a test's laptop the clocks of a machine that was asleep: one of them stands still meanwhile.

#define _GNU_SOURCE
#include <dlfcn.h>
#include <fcntl.h>
#include <stdint.h>
#include <stdlib.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <time.h>

// In seconds, as Laptop.ts writes them.
static const volatile struct {
  int64_t asleep;
  int64_t ahead;
} *laptop;
static int (*machine_time)(clockid_t, struct timespec *);

__attribute__((constructor)) static void begin(void) {
  machine_time = dlsym(RTLD_NEXT, "clock_gettime");
  int file = open(getenv("LAPTOP_CLOCK"), O_RDONLY);
  void *memory = mmap(NULL, sizeof *laptop, PROT_READ, MAP_SHARED, file, 0);
  if (memory != MAP_FAILED) laptop = memory;
}

int clock_gettime(clockid_t clock, struct timespec *now) {
  if (!machine_time) machine_time = dlsym(RTLD_NEXT, "clock_gettime");
  int result = machine_time(clock, now);
  if (result != 0 || !laptop) return result;
  if (clock == CLOCK_REALTIME || clock == CLOCK_REALTIME_COARSE) now->tv_sec += laptop->asleep + laptop->ahead;
  if (clock == CLOCK_BOOTTIME) now->tv_sec += laptop->asleep;
  return 0;
}

int gettimeofday(struct timeval *restrict now, void *restrict zone) {
  struct timespec time;
  clock_gettime(CLOCK_REALTIME, &time);
  now->tv_sec = time.tv_sec;
  now->tv_usec = time.tv_nsec / 1000;
  return 0;
}

time_t time(time_t *now) {
  struct timespec time;
  clock_gettime(CLOCK_REALTIME, &time);
  if (now) *now = time.tv_sec;
  return time.tv_sec;
}
