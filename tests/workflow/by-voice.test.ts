import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import {
  eventually,
  installSignedIn,
  Microphone,
  openLetter,
  Speaker,
  say,
  startAssistant,
  use,
} from '../harness/index.ts'

test('Somebody gives the assistant a goal, answers, refuses and stops it by voice, all from their letter', async () => {
  const microphone = await Microphone.plugIn()
  const { norvanta } = await installSignedIn({ env: microphone.env })
  const folder = join(norvanta.folder, 'work')
  mkdirSync(folder)
  const made = join(folder, 'friends')
  let isThinking = false
  const { panel } = await startAssistant(norvanta, ({ last }) => {
    if (last.includes('make a folder')) {
      const fields = [{ id: 'for', type: 'choice', title: 'For whom?', options: ['Friends', 'Family'] }]
      return use('request_user_input', { prompt: 'One question', fields })
    }
    if (last.includes('For whom?')) return use('run_command', { command: `mkdir ${made}` })
    if (!last.includes('write a poem')) return say('Nothing was made.')
    isThinking = true
    return new Promise(() => {})
  })
  const speaker = await Speaker.before(panel, microphone)
  const letter = await openLetter(norvanta)
  try {
    await norvanta.onScreen('xdotool', 'key', 'alt+x')
    await panel.getByText('Start speaking to see your voice controls here...').waitFor()
    await norvanta.isInFront('xterm')

    await speaker.isUnderstoodAs('automate make a folder')
    const card = panel.getByRole('group', { name: 'Your input is needed to continue.' })
    await card.getByText('For whom?').waitFor()
    await speaker.isUnderstoodAs('tap friends')
    await card.getByRole('button', { name: 'Friends', pressed: true }).waitFor()
    await speaker.isUnderstoodAs('tap send')
    await card.getByText(made).waitFor()
    await speaker.isUnderstoodAs('tap reject')
    await panel.getByText('Nothing was made.').waitFor()

    await speaker.isUnderstoodAs('automate write a poem')
    await eventually('A poem begun', () => isThinking)
    await speaker.isUnderstoodAs('stop everything')
    await panel.getByRole('button', { name: 'Stopped.' }).waitFor()

    const active = await norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowpid')
    expect([active, letter.text(), existsSync(made)]).toEqual([`${letter.pid}`, '', false])
  } finally {
    letter.close()
    await norvanta.uninstall()
    microphone.unplug()
  }
})
