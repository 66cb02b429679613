import { spawn } from 'node:child_process'
import { text as textOf } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { eventually, installSignedIn, Microphone, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let panel: Page

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  await norvanta.start()
  panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).waitFor()
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

const bringToFront = async (title: string) => {
  await norvanta.onScreen('wmctrl', '-a', title)
  await eventually(`"${title}" in front`, async () => {
    const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
    return (await name.catch(() => '')) === title
  })
}
const press = (...keys: string[]) => norvanta.onScreen('xdotool', ...keys)

/** Opens a program that asks for a text, does something there, and gives the text that it got. */
const write = async (title: string, act: () => Promise<void>): Promise<string> => {
  const question = spawn('zenity', ['--entry', `--title=${title}`], {
    env: { ...process.env, ...norvanta.screen, LC_ALL: 'C.UTF-8' },
  })
  const answer = textOf(question.stdout)
  await eventually(title, () =>
    bringToFront(title).then(
      () => true,
      () => false,
    ),
  )
  await act()
  await bringToFront(title)
  await press('key', 'Return')
  return answer
}

test('What somebody says while they hold Alt stands where they were, also when the panel took the focus', async () => {
  /** As people do, it is said again when it wasn't understood; on a busy machine the sound may have gaps. */
  const isWritten = async (title: string) => {
    const text = await write(title, async () => {
      await press('keydown', 'alt')
      // The button at the edge of the screen shows what the microphone hears.
      await panel
        .getByRole('button', { name: 'Expand' })
        .locator('line')
        .first()
        .waitFor({ state: 'attached' })
      await microphone.say('please send the new report to my friend in the morning')
      await bringToFront('Norvanta Panel')
      await press('keyup', 'alt')
      await panel.getByRole('status').filter({ hasText: 'words in' }).waitFor({ state: 'attached' })
    })
    return /report to my friend in the morning/.test(text)
  }
  const tries = ['First letter', 'Second letter', 'Third letter', 'Fourth letter']
  let isUnderstood = false
  for (const title of tries) isUnderstood ||= await isWritten(title)
  expect(isUnderstood).toBe(true)
  await eventually('A closed microphone', async () => !(await microphone.isOpen()))
  expect(norvanta.output).not.toMatch(/my friend|morning/)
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
