import { expect, test } from 'vitest'
import { shortcutOf } from './shortcuts.ts'

const press = (keys: string) => {
  const held = keys.split(' ')
  const key = held.pop() ?? ''
  const [control, meta, alt, shift] = ['Control', 'Meta', 'Alt', 'Shift'].map((name) => held.includes(name))
  return { type: 'keyDown', key, control, meta, alt, shift } as Parameters<typeof shortcutOf>[0]
}

test.each([
  ['Control Tab', 'next-tab', 'next-tab'],
  ['Control Shift Tab', 'previous-tab', 'previous-tab'],
  ['Tab', null, null],
  ['F5', 'reload', 'reload'],
  ['Control T', 'new-tab', null],
  ['Meta t', null, 'new-tab'],
  ['Control Shift +', 'zoom-in', null],
  ['Control Alt 0', null, null],
  ['Control c', null, null],
  ['w', null, null],
])('%s means %s on Windows and %s on macOS', (keys, onWindows, onMac) => {
  expect([shortcutOf(press(keys), 'win32'), shortcutOf(press(keys), 'darwin')]).toEqual([onWindows, onMac])
  expect(shortcutOf({ ...press(keys), type: 'keyUp' }, 'win32')).toBeNull()
})
