import { expect, test } from 'vitest'
import type { HandsFreeState } from '#shared/ipc'
import {
  ada,
  CloudPage,
  connectedComputer,
  eventually,
  installSignedIn,
  Microphone,
  Speaker,
} from '../harness/index.ts'

test('Whoever can only speak is heard after each press in the panel, and finds back from another device', async () => {
  const microphone = await Microphone.plugIn()
  const { norvanta, person } = await installSignedIn({ env: microphone.env })
  try {
    await norvanta.start()
    const computer = await connectedComputer(person)
    const panel = await norvanta.window('/panel')
    const speaker = await Speaker.before(panel, microphone)
    await panel.getByRole('button', { name: 'Expand' }).waitFor()
    await norvanta.onScreen('xdotool', 'key', 'alt+x')
    const openPanel = async () => {
      await speaker.isUnderstoodAs('show panel')
      await panel.getByRole('tab', { name: 'Control' }).waitFor()
    }
    await openPanel()
    await panel.evaluate("window.presses = 0; addEventListener('click', () => presses++, true)")
    const presses = () => panel.evaluate<number>('presses')
    const takesCommands = async () => {
      const senses = await panel.evaluate<HandsFreeState>("norvanta.invoke('panel-hands-free-now')")
      return senses.isListening && !senses.isPaused && !senses.isDictating
    }
    // Behind an open list the others are pressed, too.
    const names = [
      'Stop Microphone',
      'Pause Voice Controls',
      'Dictation',
      'Add context',
      'Commands',
      'Collapse',
    ]
    for (const name of names) {
      const before = await presses()
      await speaker.isUnderstoodAs(`tap ${name}`)
      await eventually(`A press on “${name}”`, async () => (await presses()) > before)
      await speaker.isUnderstoodAs('stop dictation')
      await speaker.isUnderstoodAs('start listening')
      await eventually(`Commands after “${name}”`, takesCommands)
      await openPanel()
    }

    const game = await CloudPage.open(norvanta, '/game', ada)
    await game.press('Add to my account')
    await game.page.getByText('Connected', { exact: true }).waitFor()
    const page = await norvanta.window()
    await speaker.isUnderstoodAs('open norvanta')
    await speaker.isUnderstoodAs('tap connections')
    await page.getByRole('button', { name: 'Practice game' }).waitFor()
    await speaker.isUnderstoodAs('tap practice game')
    await page.getByRole('button', { name: 'Control Practice game' }).waitFor()
    await speaker.isUnderstoodAs('tap control practice game')
    await panel.getByText(/^You control “Practice game” now. Say “tap this computer”/).waitFor()
    expect(panel.url()).not.toContain(computer.id)
    await speaker.isUnderstoodAs('tap this computer')
    await eventually('This computer again', () => panel.url().includes(computer.id))
    await game.switchOff()
  } finally {
    await norvanta.uninstall()
    microphone.unplug()
  }
})
