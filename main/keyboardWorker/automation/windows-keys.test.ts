import { expect, test } from 'vitest'
import { keyNames } from '#shared/devices/key-names'
import { distinctKeys, targetOf } from '../key-names.ts'
import { openKeys } from './windows-keys.ts'

/** Where some signs are in Germany; "]" needs two other keys there. */
const german = new Map([
  ['-', 0xbd],
  [']', 0x639],
])

test.each([
  ['z', 'Z', 0],
  ['pause', 0x13, 0],
  ['num_lock', 0x90, 1],
  ['divide', 0x6f, 1],
  ['left', 0x25, 1],
  ['f12', 0x7b, 0],
  ['numpad_7', 0x67, 0],
  ['-', 0xbd, 0],
  [']', 0xdd, 0],
])('the key "%s" is the one that people mean, and goes up again', (name, key, flags) => {
  const sent: number[][] = []
  const functions: Readonly<Record<string, (...values: never[]) => number>> = {
    SendInput: (count: number, record: Buffer) => {
      sent.push([record.readUInt16LE(8), record.readUInt32LE(12)])
      return count
    },
    VkKeyScanExW: (sign: number) => german.get(String.fromCharCode(sign)) ?? -1,
  }
  const keys = openKeys({
    func: (definition) => (functions[/(\w+)\(/.exec(definition)?.[1] ?? ''] ?? (() => 1)) as never,
  })
  keys.keyToggle(name, 'down')
  keys.keyToggle(name, 'up')
  const number = typeof key === 'string' ? key.charCodeAt(0) : key
  expect(sent).toEqual([
    [number, flags],
    [number, flags | 2],
  ])
  expect(() => keys.keyToggle('fn', 'down')).toThrow('"fn"')
})

test('every key of a profile is known', () => {
  const { keyToggle } = openKeys({ func: () => (() => 1) as never })
  for (const { key, platform } of keyNames) {
    const [name = ''] = distinctKeys([key])
    const target = targetOf(name, 'win32')
    if (platform !== 'MacOS' && 'key' in target && !key.startsWith('gamepad')) keyToggle(target.key, 'down')
  }
})
