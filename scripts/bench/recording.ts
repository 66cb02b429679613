import { setTimeout as pause } from 'node:timers/promises'
import { Desk } from '../../main/recorder/testing.ts'
import { hearKeys } from './heard-keys.ts'
import { binding, findCommand } from './key-latency.ts'
import { type Measurement, medianOf, medianTimes } from './measurement.ts'
import { startNorvanta } from './running-norvanta.ts'

const ROUNDS = 10
const RUNS = 20
const LINE = 200
const CALLS = 2

const inMicroseconds = (time: number) => `${((time * 1000) / CALLS).toFixed(1)} µs`

const recordedKey: Measurement = {
  name: 'recorded-key',
  about: 'From a phrase in the panel to its key while a recording runs, beside without one',
  unit: 'times as long',
  goal: 1.2,
  async run() {
    const norvanta = await startNorvanta(binding)
    const { next, stop } = await hearKeys()
    try {
      const command = await findCommand(norvanta, next)
      const panel = await norvanta.window('panel')
      const delays: Record<'recorder-start' | 'recorder-cancel', number[]> = {
        'recorder-cancel': [],
        'recorder-start': [],
      }
      // By turns, since a machine is not equally fast all the time.
      for (let round = -1; round < ROUNDS; round++)
        for (const state of ['recorder-cancel', 'recorder-start'] as const) {
          await panel.evaluate(`norvanta.invoke('${state}')`)
          await pause(100)
          for (let run = 0; run < RUNS; run++) {
            const [said, heard] = await Promise.all([command(), next()])
            if (round >= 0) delays[state].push(heard - said)
            await pause(10)
          }
        }
      const [recorded, plain] = [medianOf(delays['recorder-start']), medianOf(delays['recorder-cancel'])]
      return { value: recorded / plain, baseline: `${recorded.toFixed(2)} ms beside ${plain.toFixed(2)} ms` }
    } finally {
      stop()
      await norvanta.uninstall()
    }
  },
}

/** Somebody who has pressed so many keys, with an Enter after each line. */
const busyDesk = (keys: number): Desk => {
  const desk = new Desk()
  desk.recorder.start()
  for (let key = 1; key <= keys; key++) desk.press(key % LINE === 0 ? 'Enter' : 'a')
  return desk
}

const recorderStatus: Measurement = {
  name: 'recorder-status',
  about: 'The status of a recording after 10,000 events, beside after 100',
  unit: 'times as long',
  goal: 2,
  async run() {
    /** After one more event each time: nothing new would cost nothing. */
    const ask = (desk: Desk) => () => {
      for (let time = 0; time < CALLS; time++) {
        desk.press('Enter')
        desk.recorder.getStatus()
      }
    }
    const [long, short] = await medianTimes(RUNS, ask(busyDesk(10_000)), ask(busyDesk(100)))
    return { value: long / short, baseline: `${inMicroseconds(long)} beside ${inMicroseconds(short)}` }
  },
}

export const recording: readonly Measurement[] = [recordedKey, recorderStatus]
