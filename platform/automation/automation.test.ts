import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { keyNames } from '#shared/devices/key-names'
import { removeFolder } from '#shared/lib/testing'
import { startScreen } from '../electron/start/virtual-screen.ts'
import type { Screen } from './screen.ts'

let library: typeof import('./index.ts')['default']
let user32: typeof import('./user32.ts')['default']
let screen: Screen
let folder: string
const programs: ChildProcess[] = []

beforeAll(async () => {
  const { display, bus } = await startScreen()
  Object.assign(process.env, { DISPLAY: display, DBUS_SESSION_BUS_ADDRESS: bus, LC_ALL: 'C.UTF-8' })
  folder = mkdtempSync(join(tmpdir(), 'automation-'))
  library = (await import('./index.ts')).default
  user32 = (await import('./user32.ts')).default
  screen = (await import('./hands.ts')).screen
})
afterAll(() => {
  for (const program of programs) program.kill()
  removeFolder(folder)
})

/** Waits until the window with this title is there and has the keyboard. */
const bringToFront = (title: string): Promise<unknown> =>
  vi.waitUntil(
    async () => {
      for (const window of await library.getWindows())
        if ((await library.getWindowTitle(window)) === title) return library.focusWindow(window)
      return false
    },
    { timeout: 30_000 },
  )

/** Opens a program and waits until it has the keyboard. */
const open = async (title: string, program: string, ...args: string[]): Promise<ChildProcess> => {
  const child = spawn(program, args, { stdio: ['ignore', 'pipe', 'ignore'] })
  programs.push(child)
  await bringToFront(title)
  return child
}

/** A terminal that keeps every character that arrives; gives what it has so far. */
const openSink = async (title: string): Promise<() => string> => {
  const file = join(folder, title)
  await open(title, 'xterm', '-T', title, '-e', 'sh', '-c', `stty raw -echo; exec cat > ${file}`)
  await vi.waitUntil(() => existsSync(file), { timeout: 30_000 })
  // A window that has closed meanwhile may have left the keyboard to another one.
  await bringToFront(title)
  return () => readFileSync(file, 'utf8')
}

/** As Windows is asked to, in pieces like those of the keyboard worker. */
const type = async (text: string): Promise<void> => {
  const sendInput = user32.load('user32.dll').func('uint32_t SendInput(uint32_t, void *, int)') as (
    count: number,
    records: Buffer,
    size: number,
  ) => Promise<number>
  for (const piece of text.match(/.{1,30}/gsu) ?? []) {
    const records = Buffer.alloc(piece.length * 40)
    for (let at = 0; at < piece.length; at++) {
      records.writeUInt16LE(piece.charCodeAt(at), at * 40 + 10)
      records.writeUInt32LE(4, at * 40 + 12)
    }
    await sendInput(piece.length, records, 40)
  }
}

const signs = 'Hello  "World" <ok> {x} ~`|\\ '
const scripts = 'wörld 你好 😀 ÄÖÜß€ Привет γειά שלום नमस्ते 한국어 '
/** Each of them has to get a key of its own for a while. */
const manyCharacters = Array.from({ length: 300 }, (_, at) => String.fromCodePoint(0x4e00 + at * 7)).join('')

test('text in any script arrives whole in a terminal and in a dialog', async () => {
  const text = signs + scripts + manyCharacters
  const typed = await openSink('Sink')
  await type(text)
  await expect.poll(() => typed().length).toBeGreaterThanOrEqual(text.length)
  expect(typed()).toBe(text)

  const dialog = await open('Entry', 'zenity', '--entry', '--title=Entry')
  let answer = ''
  dialog.stdout?.on('data', (data) => {
    answer += data
  })
  await type(scripts + scripts)
  await library.keyToggle('return', 'down')
  await library.keyToggle('return', 'up')
  await expect.poll(() => answer).toBe(`${scripts}${scripts}\n`)
  await vi.waitUntil(() => dialog.exitCode !== null, { timeout: 30_000 })
})

test('a window that has gone has no title, and fails nobody who looks through all', async () => {
  expect(await library.getWindowTitle(0x7fffff)).toBe('')
})

test('text is what it is, whatever is locked or held', async () => {
  const typed = await openSink('Locked')
  await library.keyToggle('caps_lock', 'down')
  await library.keyToggle('caps_lock', 'up')
  await library.keyToggle('shift', 'down')
  await type('aBc1ö')
  await library.keyToggle('shift', 'up')
  await library.keyToggle('caps_lock', 'down')
  await library.keyToggle('caps_lock', 'up')
  await type('.')
  await expect.poll(typed).toBe('aBc1ö.')
})

test('every key goes down and up, also those that the keyboard lacks', async () => {
  const names: Record<string, string> = { capslock: 'caps_lock', pausebreak: 'pause', numpad_add: 'add' }
  const keys = keyNames
    .map(({ key }) => key)
    .filter((key) => key.length === 1 || /^f\d/.test(key) || names[key])
  const keysDown = () =>
    new Promise<number>((resolve) =>
      screen.x.QueryKeymap((_error, bits) => resolve(bits.filter((byte) => byte !== 0).length)),
    )
  const stuck: string[] = []
  for (const key of keys) {
    await library.keyToggle(names[key] ?? key, 'down')
    const isDown = (await keysDown()) > 0
    await library.keyToggle(names[key] ?? key, 'up')
    if (!isDown || (await keysDown()) > 0) stuck.push(key)
  }
  expect(keys.length).toBeGreaterThan(70)
  expect(stuck).toEqual([])
  await expect(library.keyToggle('fn', 'down')).rejects.toThrow('Invalid key code')
})
