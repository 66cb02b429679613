import { RecordingController } from '#shared/command-engine/testing'
import type { Macro, UserDeviceProfile } from '#shared/devices'
import { type Measurement, medianTime } from './measurement.ts'

const verbs = ['open', 'close', 'jump to', 'send', 'print', 'scroll', 'write', 'read']
const things = ['mail', 'the left window', 'my address', 'page', 'next tab', 'a letter', 'the file']

/** What somebody may have who automates everything: a phrase and a shorter one for each macro. */
const macros: Macro[] = Array.from({ length: 5000 }, (_, index) => ({
  commands: [`${verbs[index % verbs.length]} ${things[index % things.length]} ${index}`, `Do ${index}`],
  events: [],
}))
const profile: UserDeviceProfile = { name: 'Everything', configuration: { macros } }
/** Found early, found late, begun by many, and nothing at all, which takes the longest. */
const phrases = ['do 12', 'write a letter 4990', 'open', 'write a letter to somebody']

export const matching: Measurement = {
  name: 'matching',
  about: 'Find out what a phrase means among 5,000 macros, for the slowest of several phrases',
  unit: 'ms',
  goal: 1,
  async run() {
    const controller = new RecordingController()
    const times = []
    for (const phrase of phrases)
      times.push(await medianTime(300, () => controller.tryCommandV2(phrase, profile, true, false)))
    const commands = macros.flatMap((macro) => macro.commands)
    const lowering = await medianTime(300, () => commands.map((command) => command.toLowerCase()))
    return {
      value: Math.max(...times),
      baseline: `writing all commands in lower case: ${lowering.toFixed(2)} ms`,
    }
  },
}
