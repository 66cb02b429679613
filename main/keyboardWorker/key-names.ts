import { canonicalKey } from '#shared/devices/key-names'
import type { MouseButton } from '#shared/outputs'

export type Target =
  | { readonly key: string }
  /** A button of the mouse that a profile presses like a key. */
  | { readonly button: MouseButton }

const mouseButtons: Readonly<Record<string, MouseButton>> = {
  mouse_left: 'left',
  mouse_right: 'right',
  mouse_middle: 'middle',
}

/** Where the automation library calls a key otherwise than our key table. */
const libraryNames: Readonly<Record<string, string>> = {
  enter: 'return',
  ctrl: 'control',
  rightcontrol: 'right_control',
  rightalt: 'right_alt',
  rightshift: 'right_shift',
  capslock: 'caps_lock',
  numlock: 'num_lock',
  scrolllock: 'scroll_lock',
  pausebreak: 'pause',
  numpad_add: 'add',
  numpad_subtract: 'subtract',
  numpad_multiply: 'multiply',
  numpad_divide: 'divide',
  numpad_enter: 'enter',
}

const windowsNames: typeof libraryNames = { ...libraryNames, cmd: 'win', rightcmd: 'right_win' }
const macNames: typeof libraryNames = { ...libraryNames, rightcmd: 'right_cmd' }

/** A modifier without a side is the left one. */
const leftKeys: Readonly<Record<string, string>> = {
  leftcontrol: 'ctrl',
  leftalt: 'alt',
  leftshift: 'shift',
  leftcmd: 'cmd',
}

/** What the system is told to press for a key of a profile. */
export const targetOf = (key: string, platform: NodeJS.Platform): Target => {
  const button = mouseButtons[key]
  if (button) return { button }
  return { key: (platform === 'darwin' ? macNames : windowsNames)[key] ?? key }
}

/** Each key once, under one name: callers say "control" as well as "ctrl". */
export const distinctKeys = (names: readonly string[]): string[] => {
  const keys = names.map(canonicalKey).map((key) => leftKeys[key] ?? key)
  return [...new Set(keys)]
}
