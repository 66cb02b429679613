import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { beforeEach, expect, it } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import type { DriverLibrary } from './driver-client.ts'
import { GamepadService } from './gamepad-service.ts'

/** What a game sees: everything that isn't at rest. */
let state: Record<string, unknown>
let hasDriver: boolean
let clock: FakeClock
let run: (program: string) => void

/** How games read the report of a controller. */
const buttons = [
  'UP',
  'DOWN',
  'LEFT',
  'RIGHT',
  'START',
  'BACK',
  'L3',
  'R3',
  'L1',
  'R1',
  '',
  '',
  'A',
  'B',
  'X',
  'Y',
]
const read = (report: Buffer) => {
  const pressed = buttons.filter((_, at) => report.readUInt16LE() & (1 << at)).map((name) => [name, true])
  const sticks = ['leftX', 'leftY', 'rightX', 'rightY'].map((name, at) => [
    name,
    report.readInt16LE(4 + at * 2),
  ])
  const moved = [['L2', report[2]], ['R2', report[3]], ...sticks].filter(([, value]) => value !== 0)
  return Object.fromEntries([...pressed, ...moved])
}
const [DONE, NO_DRIVER] = [0x20000000, 0xe0000001]
const library: DriverLibrary = {
  func: (definition) => {
    const name = /vigem_\w+/.exec(definition)?.[0]
    return (_client, _controller, report) => {
      if (name === 'vigem_connect') return hasDriver ? DONE : NO_DRIVER
      if (name === 'vigem_target_x360_update') state = read(report as Buffer)
      return DONE
    }
  },
}
const make = (platform: NodeJS.Platform = 'win32', driver = { url: '', digest: null as string | null }) =>
  new GamepadService({
    loadLibrary: () => library,
    system: { platform, arch: 'x64' },
    driver,
    runTool: async (program) => {
      run(program)
      return ''
    },
    clock,
  })

beforeEach(() => {
  state = {}
  hasDriver = true
  clock = new FakeClock()
  run = () => undefined
})

it('taps, holds, latches and toggles buttons', async () => {
  const gamepad = make()
  gamepad.pressGamepadButtons(['gamepad_button_1', 'gamepad_button_17'])
  gamepad.pressGamepadButtons(['gamepad_button_7'], 500)
  expect(state).toEqual({ A: true, L2: 255 })
  await clock.pass(50)
  expect(state).toEqual({ L2: 255 })
  await clock.pass(450)
  expect(state).toEqual({})

  const seen = [1, 2, 3].map(() => {
    gamepad.toggleGamepadButtons(['gamepad_button_13'])
    return state.UP
  })
  expect(seen).toEqual([true, undefined, true])
  gamepad.pressGamepadButtons(['gamepad_button_14', 'gamepad_button_4'], 0, true)
  expect(state).toEqual({ DOWN: true, Y: true })
  gamepad.releaseGamepadButtons(['gamepad_button_13'])
  expect(state).toEqual({ Y: true })
  gamepad.stopAllOutputs()
  expect(state).toEqual({})
})

it('moves the sticks as far as it is told', () => {
  const gamepad = make()
  gamepad.moveJoystick(50, -200, 0, 25)
  expect(state).toEqual({ leftX: 16384, leftY: -32767, rightY: 8192 })
  expect(gamepad.isHeld, 'Somebody who says "stop" means it').toBe(true)
  gamepad.moveJoystick(0, 0, 0, 0)
  expect(gamepad.isHeld).toBe(false)
})

it.each([true, false])('answers those who wait, with a driver or without: %s', async (isInstalled) => {
  hasDriver = isInstalled
  const gamepad = make()
  const answers = [
    gamepad.pressGamepadButtonsAsync(['gamepad_button_1', 'gamepad_button_2'], 0, true),
    gamepad.releaseGamepadButtonsAsync(['gamepad_button_2']),
    gamepad.toggleGamepadButtonsAsync(['gamepad_button_3']),
    gamepad.moveJoystickAsync(100, 0, 0, 0),
  ]
  expect(await Promise.all(answers)).toEqual([true, true, true, true])
  expect(state).toEqual(isInstalled ? { A: true, X: true, leftX: 32767 } : {})
})

it('without a driver, or on another system, nothing happens and nothing breaks', async () => {
  hasDriver = false
  const gamepad = make()
  expect([gamepad.isPlatformSupported(), gamepad.isDriverInstalled()]).toEqual([true, false])
  const mac = make('darwin')
  mac.pressGamepadButtons(['gamepad_button_1'])
  expect([mac.isPlatformSupported(), mac.isDriverInstalled(), state]).toEqual([false, false, {}])
  await expect(mac.downloadAndInstallDriver()).rejects.toThrow('only supported on Windows x64')
})

it('only the genuine installer runs, and it is gone afterwards', async () => {
  const installer = 'the installer'
  const server = createServer((_request, response) => response.end(installer)).listen(0, '127.0.0.1')
  await new Promise((resolve) => server.once('listening', resolve))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const digest = createHash('sha256').update(installer).digest('hex')
  hasDriver = false
  const ran: string[] = []
  let file = ''
  run = (program) => {
    file = program
    ran.push(readFileSync(program, 'utf8'))
    hasDriver = true
  }
  await expect(make('win32', { url, digest: null }).downloadAndInstallDriver()).rejects.toThrow(
    'configuration',
  )
  await expect(make('win32', { url, digest: 'a'.repeat(64) }).downloadAndInstallDriver()).rejects.toThrow(
    'Checksum mismatch',
  )
  expect(ran).toEqual([])
  expect(await make('win32', { url, digest }).downloadAndInstallDriver()).toBe(true)
  expect([ran, existsSync(file)]).toEqual([[installer], false])
  server.close()
})
