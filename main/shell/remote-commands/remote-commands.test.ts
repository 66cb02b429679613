import { expect, it, vi } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { RecordingController } from '#shared/command-engine/testing'
import type { Macro, MacroEvent, UserDeviceProfile } from '#shared/devices'
import { RemoteCommands } from './remote-commands.ts'

it('a stop comes first, also before what still waits, and needs no profile', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const arrived: string[] = []
  const road = {
    tryCommandV2: async (command: string) => {
      arrived.push(command)
      return { addToVoiceChain: true, command }
    },
    tryCommandMacro: (command: string) => arrived.push(command) > 0,
    type: (text: string) => void arrived.push(text),
    stopAllOutputs: () => void arrived.push('stop'),
    releaseRemoteKeys: () => undefined,
  }
  const device = { isAllowed: true, currentProfile: {} as UserDeviceProfile | null }
  let makeWay = () => {}
  const isFree = new Promise<void>((resolve) => {
    makeWay = resolve
  })
  const commands = new RemoteCommands(road, device, () => isFree)
  commands.runCommand('walk on')
  commands.typeText('Hello')
  device.currentProfile = null
  commands.runCommand('stop_all_outputs')
  expect(arrived).toEqual(['stop'])
  commands.typeText('Here I am')
  makeWay()
  await expect.poll(() => arrived).toEqual(['stop', 'Here I am'])
  device.isAllowed = false
  commands.runCommand('stop_all_outputs')
  expect(arrived).toHaveLength(2)
})

it.each(['sprint', 'please sprint'])(
  'a key that the command "%s" holds goes up when its device is gone',
  async (command) => {
    vi.spyOn(console, 'info').mockReturnValue()
    const road = new RecordingController()
    const hold = (commands: string[], key: string) => ({
      commands,
      events: [{ eventType: 'KeyPress' as const, keys: [key], isKeyLatch: true }],
    })
    const macros = [hold(['please'], 'w'), hold(['sprint'], 'shift')]
    const commands = new RemoteCommands(road, {
      isAllowed: true,
      currentProfile: { name: 'Games', configuration: { macros } },
    })
    commands.runCommand(command)
    const keys = command === 'sprint' ? ['shift'] : ['w', 'shift']
    await expect.poll(() => road.taken().filter(([name]) => name === 'press')).toHaveLength(keys.length)
    commands.endConnection()
    expect(road.taken()).toEqual([['release', keys]])
  },
)

it('a key that a command presses only after its device has gone goes up, too', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const clock = new FakeClock()
  const road = new RecordingController({ clock })
  const hold: MacroEvent = { eventType: 'KeyPress', keys: ['w'], isKeyLatch: true }
  const macros: Macro[] = [
    { commands: ['walk'], events: [hold] },
    { commands: ['walk later'], events: [{ eventType: 'Pause', holdTimeMilliseconds: 1000 }, hold] },
  ]
  let makeWay = () => {}
  const isFree = new Promise<void>((resolve) => {
    makeWay = resolve
  })
  const device = { isAllowed: true, currentProfile: { name: 'Games', configuration: { macros } } }
  const commands = new RemoteCommands(road, device, () => isFree)
  const keys = () => road.outputs.flatMap(([name]) => (name === 'report' ? [] : name))

  commands.runCommand('walk')
  commands.endConnection()
  makeWay()
  await expect.poll(keys).toEqual(['press', 'release'])

  commands.runCommand('walk later')
  await expect.poll(() => road.isRunningMacro).toBe(true)
  commands.endConnection()
  await clock.pass(1000)
  await expect.poll(keys).toEqual(['press', 'release', 'press', 'release'])
})

it('of what is old only a stop counts, also by the phrase that the profile has for it', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const road = new RecordingController()
  const macros: Macro[] = [
    { commands: ['enough'], events: [{ eventType: 'StopOutputs' }] },
    { commands: ['enough for today'], events: [{ eventType: 'KeyPress', keys: ['f4'] }] },
  ]
  const currentProfile = { name: 'Writing', configuration: { macros } }
  const commands = new RemoteCommands(road, { isAllowed: true, currentProfile })
  for (const command of ['enough for today', 'hello', 'stop_all_outputs', 'Enough'])
    commands.run({ type: 'command', command }, true)
  await expect.poll(() => road.outputs.map(([name]) => name)).toEqual(['stop', 'stop', 'report'])
})
