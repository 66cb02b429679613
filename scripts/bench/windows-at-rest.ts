import { readdirSync, readFileSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { eventually, installSignedIn, Microphone, openLetter } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

/** What a start leaves to do is done by then. */
const SETTLING_MS = 45_000
const IDLE_S = 60
const SILENCE_S = 10

interface TraceEvent {
  readonly name: string
  readonly pid: number
  readonly args: { readonly data?: { readonly frames?: { processId: number }[] } }
}

/** What the browser notes of the page for some time: the process that draws it, and each of its frames. */
const watch = async (page: Page, seconds: number): Promise<{ process: number; frames: number }> => {
  const session = await page.context().newCDPSession(page)
  const traceEvents: TraceEvent[] = []
  session.on('Tracing.dataCollected', ({ value }) => traceEvents.push(...(value as unknown as TraceEvent[])))
  const isComplete = new Promise<void>((resolve) => session.once('Tracing.tracingComplete', () => resolve()))
  const includedCategories = [
    'disabled-by-default-devtools.timeline',
    'disabled-by-default-devtools.timeline.frame',
  ]
  await session.send('Tracing.start', { traceConfig: { includedCategories }, transferMode: 'ReportEvents' })
  await pause(seconds * 1000)
  await session.send('Tracing.end')
  await isComplete
  await session.detach()
  const [process] = traceEvents
    .flatMap(({ args }) => args.data?.frames ?? [])
    .map(({ processId }) => processId)
  if (!process) throw new Error('No process draws the page')
  const frames = traceEvents.filter(({ name, pid }) => name === 'DrawFrame' && pid === process)
  return { process, frames: frames.length }
}

/** How often a process has gone to sleep until now: it was woken up as often. */
const sleepsOf = (process: number): number =>
  readdirSync(`/proc/${process}/task`)
    .map((thread) => readFileSync(`/proc/${process}/task/${thread}/status`, 'utf8'))
    .reduce((sum, status) => sum + Number(/^voluntary_ctxt_switches:\s+(\d+)/m.exec(status)?.[1]), 0)

export const windowsAtRest: readonly Measurement[] = [
  {
    name: 'idle-window',
    about: 'How often the main window’s process wakes up while somebody works in another program',
    unit: 'times a second',
    goal: 2,
    async run() {
      const { norvanta } = await installSignedIn()
      try {
        await norvanta.start()
        const page = await norvanta.window()
        const panel = await norvanta.window('/panel')
        await panel.getByRole('button', { name: 'Expand' }).waitFor()
        const letter = await openLetter(norvanta)
        await norvanta.isInFront('xterm')
        const processes = [(await watch(page, 1)).process, (await watch(panel, 1)).process]
        // Whoever looks into a page wakes it up.
        await page.context().browser()?.close()
        await pause(SETTLING_MS)
        const before = processes.map(sleepsOf)
        await pause(IDLE_S * 1000)
        const [main = Number.NaN, other = Number.NaN] = processes.map(
          (process, index) => (sleepsOf(process) - (before[index] ?? 0)) / IDLE_S,
        )
        letter.close()
        return { value: main, baseline: `the panel’s: ${other.toFixed(2)}` }
      } finally {
        await norvanta.uninstall()
      }
    },
  },
  {
    name: 'silent-room',
    about: `What the panel draws in ${SILENCE_S} s with voice on, while nobody speaks`,
    unit: 'frames',
    goal: 0,
    async run() {
      const microphone = await Microphone.plugIn()
      const { norvanta } = await installSignedIn({ env: microphone.env })
      try {
        await norvanta.start()
        const panel = await norvanta.window('/panel')
        await panel.getByRole('button', { name: 'Expand' }).click()
        await panel.getByRole('button', { name: 'Start Microphone' }).click()
        await eventually('Somebody who listens', () => microphone.isOpen())
        await pause(SETTLING_MS)
        const silent = await watch(panel, SILENCE_S)
        const talk = microphone.say('one two three four five six seven eight nine ten')
        const { frames } = await watch(panel, SILENCE_S)
        await talk
        if (frames === 0) throw new Error('Even who speaks isn’t seen')
        return { value: silent.frames, baseline: `while somebody speaks: ${frames}` }
      } finally {
        await norvanta.uninstall()
        microphone.unplug()
      }
    },
  },
]
