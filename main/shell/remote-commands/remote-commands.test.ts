import { expect, it, vi } from 'vitest'
import { RecordingController } from '#shared/command-engine/testing'
import type { UserDeviceProfile } from '#shared/devices'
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
