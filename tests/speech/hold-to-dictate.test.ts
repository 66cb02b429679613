import { spawn } from 'node:child_process'
import { text as textOf } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PracticeModel } from '../../platform/llama-server/practice-model.ts'
import {
  countDictations,
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  serveModels,
} from '../harness/index.ts'

const rewritten =
  'Tell my friend: we meet in the garden on Monday. Please bring something to eat and a chair, as there are not enough for all the people who want to come.'
const model: PracticeModel = {
  name: 'Practice',
  rules: [
    { when: 'garden', says: rewritten },
    { says: 'I am only a language model, so nobody ever invites me, and I own neither furniture nor food.' },
  ],
}

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
let dictations: () => Promise<number>

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  serveModels(norvanta, [model])
  await norvanta.start()
  panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).waitFor()
  dictations = await countDictations(panel)
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

const bringToFront = (title: string) =>
  eventually(`"${title}" in front`, async () => {
    await norvanta.onScreen('wmctrl', '-a', title).catch(() => undefined)
    const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
    return (await name.catch(() => '')) === title
  })
const press = (...keys: string[]) => norvanta.onScreen('xdotool', ...keys)

/** Opens a program that asks for a text, does something there, and gives the text that it got. */
const write = async (title: string, act: () => Promise<void>): Promise<string> => {
  const question = spawn('zenity', ['--entry', `--title=${title}`], {
    env: { ...process.env, ...norvanta.screen, LC_ALL: 'C.UTF-8' },
  })
  const answer = textOf(question.stdout)
  await bringToFront(title)
  await act()
  await bringToFront(title)
  await press('key', 'Return')
  return answer
}

/** Says something while Alt is held, and gives the text that the program in front got. */
const dictate = (title: string, speech: string): Promise<string> =>
  write(title, async () => {
    await press('keydown', 'alt')
    // The button at the edge of the screen shows what the microphone hears.
    await panel.getByRole('button', { name: 'Expand' }).locator('line').first().waitFor({ state: 'attached' })
    await microphone.say(speech)
    await bringToFront('Norvanta Panel')
    const before = await dictations()
    await press('keyup', 'alt')
    await eventually('The end of the dictation', async () => (await dictations()) > before)
  })

/** As people do, it is said again when it wasn't understood; on a busy machine the sound may have gaps. */
const dictateUntil = async (speech: string, isUnderstood: (text: string) => boolean): Promise<void> => {
  for (const title of ['First letter', 'Second letter', 'Third letter', 'Fourth letter'])
    if (isUnderstood(await dictate(title, speech))) return
  throw new Error('It was said four times')
}

test('What somebody says while they hold Alt stands where they were, also when the panel took the focus', async () => {
  const speech = 'please send the new report to my friend in the morning'
  await dictateUntil(speech, (text) => /report to my friend in the morning/.test(text))
  await eventually('A closed microphone', async () => !(await microphone.isOpen()))
  expect(norvanta.output).not.toMatch(/my friend|morning/)
})

test('A long dictation is rewritten; what the model makes up is thrown away', async () => {
  await panel.evaluate(`(async () => {
    const settings = await norvanta.invoke('settings-get')
    norvanta.send('settings-updated', { ...settings, dictationAiRewrite: true })
    norvanta.send('models-download-for-texts')
  })()`)
  await eventually('A language model', () => panel.evaluate("norvanta.invoke('models-is-downloaded')"))
  const speech = (place: string) =>
    `tell my friend that we meet in the ${place} on monday and please bring something to eat and a chair ` +
    'as there are not enough of them for all the people who want to come'
  await dictateUntil(speech('garden'), (text) => text.trim() === rewritten)
  await dictateUntil(speech('kitchen'), (text) => /something to eat and a chair/.test(text))
  expect(norvanta.output).toContain('discarded a rewrite that drifted from the dictation')
})

test('Alt and Tab go to another window, and dictate nothing', async () => {
  const text = await write('Note', async () => {
    await press('keydown', 'alt', 'key', 'Tab')
    await microphone.say('nobody wants to read this')
    expect(await microphone.isOpen()).toBe(false)
    await press('keyup', 'alt')
  })
  expect(text).toBe('\n')
})
