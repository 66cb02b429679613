import { spawn } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { text as textOf } from 'node:stream/consumers'
import { setTimeout as pause } from 'node:timers/promises'
import { WhisperServerProvider } from '#main/whisperWorker/server'
import { signUp } from '../../platform/cloud/testing/index.ts'
import { practiceModel } from '../../platform/whisper-server/practice-model.ts'
import { connectedComputer, eventually, Microphone, type Norvanta } from '../../tests/harness/index.ts'
import { hearKeys, now } from './heard-keys.ts'
import { hearSound } from './heard-sound.ts'
import type { Measurement } from './measurement.ts'
import { account, startNorvanta } from './running-norvanta.ts'

const PORT = 18_438
const sentences = [
  'Please tell the people in the office that the meeting will be on monday in the afternoon.',
  'We want to talk about the new house and about the money that we need for the garden.',
  'My brother will bring some pictures of the river and of the bridge that they have built.',
  'After that everybody can ask questions and we will write down what they want to know.',
  'In the evening there is something to eat for all who have time to stay a little longer.',
  'See you there.',
]

/** Speaks for half a minute while the keys are held. Gives the time from their release to the first letter. */
const dictate = async (
  norvanta: Norvanta,
  microphone: Microphone,
  texts: readonly string[],
): Promise<number> => {
  const keys = await hearKeys()
  try {
    await norvanta.onScreen('xdotool', 'keydown', 'alt')
    await pause(2000)
    for (const text of texts) {
      await microphone.say(text)
      await pause(500)
    }
    const letter = keys.next()
    const releasedAt = now()
    await norvanta.onScreen('xdotool', 'keyup', 'alt')
    return (await letter) - releasedAt
  } finally {
    keys.stop()
  }
}

/** The same server by itself, which gets all of it at once. */
const transcribeAtOnce = async (folder: string, samples: readonly number[]): Promise<number> => {
  const model = join(folder, 'bare.bin')
  writeFileSync(model, practiceModel())
  const program = join(process.cwd(), 'platform/resources/whisper/win-cpu-x64/whisper-server.exe')
  const server = spawn(program, ['-m', model, '--port', String(PORT)], { stdio: 'ignore' })
  try {
    const provider = new WhisperServerProvider({ host: '127.0.0.1', port: PORT })
    await eventually('The bare server', () => provider.isHealthy())
    const { processingMs } = await provider.transcribe(
      Float32Array.from(samples, (sample) => sample / 32_768),
    )
    return processingMs
  } finally {
    server.kill()
  }
}

export const heldDictation: Measurement = {
  name: 'held-dictation',
  about:
    'After half a minute of held speech, from the release to the first letter, beside one request with all of it',
  unit: 'times as long',
  goal: 0.4,
  async run() {
    const microphone = await Microphone.plugIn()
    const norvanta = await startNorvanta({ phrase: 'jump', key: 'f9' }, microphone.env)
    const { heard, stop } = hearSound(microphone)
    try {
      const person = await signUp(norvanta.cloud, account.email)
      const computer = await connectedComputer(person)
      await person.devices.updateDevice(computer.id, { isEnhancedDictation: true })
      const panel = await norvanta.window('/panel')
      // Whisper is fetched with the first dictation after the panel has heard of the setting.
      await panel.getByRole('button', { name: 'Expand' }).waitFor()
      await panel.waitForFunction(`localStorage.DEVICES?.includes('"isEnhancedDictation":true')`)
      const env = { ...process.env, ...norvanta.screen }
      const letter = spawn('zenity', ['--entry', '--title=Letter'], { env })
      const written = textOf(letter.stdout)
      await eventually('A program to write into', () =>
        norvanta.onScreen('wmctrl', '-a', 'Letter').then(
          () => true,
          () => false,
        ),
      )
      // The first dictation fetches Whisper, and is written down by the panel meanwhile.
      await dictate(norvanta, microphone, ['hello there'])
      await eventually('Whisper', () => / runs on .* threads/.test(norvanta.output))
      heard.samples = []
      const delay = await dictate(norvanta, microphone, sentences)
      await norvanta.onScreen('wmctrl', '-a', 'Letter')
      await panel.getByRole('status').filter({ hasText: 'words in' }).waitFor({ state: 'attached' })
      await norvanta.onScreen('xdotool', 'key', 'Return')
      // The panel, which writes down what is said while there is no Whisper, knows no sentences.
      if (!/[a-z]\. [A-Z]/.test(await written)) throw new Error('Whisper wrote nothing down')
      const whole = await transcribeAtOnce(norvanta.folder, heard.samples)
      return {
        value: delay / whole,
        baseline: `${Math.round(delay)} ms beside ${Math.round(whole)} ms`,
      }
    } finally {
      stop()
      await norvanta.uninstall()
      microphone.unplug()
    }
  },
}
