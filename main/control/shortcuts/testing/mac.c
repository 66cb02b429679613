/* Plays the functions of macOS that tell which keys are down. Written from Apple's documentation. */
#include <stdbool.h>
#include <stdint.h>

enum { LEFT_BUTTON = 1, KEY_DOWN = 10, KEY_UP = 11, MODIFIERS_CHANGED = 12 };
static bool is_down[128];
/* Of everybody, and of the hardware alone. */
static uint32_t counts[2][32];

bool CGEventSourceKeyState(int source, uint16_t key) { return !source && is_down[key]; }
uint32_t CGEventSourceCounterForEventType(int source, uint32_t type) { return counts[source][type]; }

static void count(int type) { counts[0][type]++, counts[1][type]++; }
static bool is_modifier(int key) { return key >= 54 && key <= 62 && key != 57; }
void play_key(int key, bool goes_down) {
  is_down[key] = goes_down;
  count(is_modifier(key) ? MODIFIERS_CHANGED : goes_down ? KEY_DOWN : KEY_UP);
}
void play_click(void) { count(LEFT_BUTTON); }
/* A program types it. */
void play_text(void) { counts[0][KEY_DOWN]++, counts[0][KEY_UP]++; }
