import { setTimeout as pause } from 'node:timers/promises'
import { eventually, type Norvanta } from '../../tests/harness/index.ts'
import { hearKeys, now } from './heard-keys.ts'
import { type Measurement, medianOf } from './measurement.ts'
import { busOf, startNorvanta } from './running-norvanta.ts'

const RUNS = 100
export const binding = { phrase: 'jump', key: 'f9' }

/** From the press, which tells its moment, until the key is heard, in the middle of many runs. */
const medianDelay = async (next: () => Promise<number>, press: () => Promise<number>): Promise<number> => {
  const delays: number[] = []
  for (let run = -10; run < RUNS; run++) {
    const [began, heard] = await Promise.all([press(), next()])
    if (run >= 0) delays.push(heard - began)
    await pause(10)
  }
  return medianOf(delays)
}

/** Gives what says the phrase in the panel, and tells when. */
export const findCommand = async (
  norvanta: Norvanta,
  next: () => Promise<number>,
): Promise<() => Promise<number>> => {
  /** The panel's page may still be on its way to its profile, or be loaded anew. */
  const say = await eventually('A panel that knows the phrase', async () => {
    const say = await busOf(await norvanta.window('panel')).catch(() => null)
    const heard = next()
    await say?.('voiceCommandFinal', { text: binding.phrase }).catch(() => undefined)
    return (await Promise.race([heard, pause(500, 0)])) > 0 ? say : null
  })
  return () => say('voiceCommandFinal', { text: binding.phrase })
}

const measure = async (norvanta: Norvanta) => {
  const { next, stop } = await hearKeys()
  try {
    const { default: library } = await import('@nut-tree-fork/libnut-linux')
    library.setKeyboardDelay(0)
    const direct = async () => {
      const began = now()
      library.keyToggle(binding.key, 'down', [])
      library.keyToggle(binding.key, 'up', [])
      return began
    }
    const command = await findCommand(norvanta, next)
    return { command: await medianDelay(next, command), direct: await medianDelay(next, direct) }
  } finally {
    stop()
  }
}

export const keyLatency: Measurement = {
  name: 'key-latency',
  about: 'From a phrase in the panel to its key in another program, beside a direct press',
  unit: 'ms more',
  goal: 5,
  async run() {
    const norvanta = await startNorvanta(binding)
    try {
      const { command, direct } = await measure(norvanta)
      return {
        value: command - direct,
        baseline: `${command.toFixed(2)} ms beside ${direct.toFixed(2)} ms`,
      }
    } finally {
      await norvanta.uninstall()
    }
  },
}
