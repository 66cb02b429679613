import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  PanelPointer,
  Speaker,
} from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
let speaker: Speaker
const programs: ChildProcess[] = []

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  await norvanta.start()
  panel = await norvanta.window('/panel')
  speaker = await Speaker.before(panel, microphone)
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('button', { name: 'Start Microphone' }).press('Enter')
  await panel.getByText('Start speaking to see your voice controls here...').waitFor()
})
afterAll(async () => {
  for (const program of programs) program.kill()
  await norvanta.uninstall()
  microphone.unplug()
})

const open = async (program: string, ...args: string[]) => {
  const child = spawn(program, args, {
    env: { ...process.env, ...norvanta.screen },
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  programs.push(child)
  await eventually(`${program} in front`, async () => {
    const pid = await norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowpid').catch(() => '')
    return pid === `${child.pid}`
  })
  return child
}
const choice = (name: 'Commands' | 'Dictation') => panel.getByRole('button', { name, exact: true })
const isDictating = async () => (await choice('Dictation').getAttribute('aria-pressed')) === 'true'

test.each(['rms', 'kal16'])(
  'Somebody dictates a note, says that it is over, and sends it by name (%s)',
  async (voice) => {
    const note = await open('zenity', '--entry', '--text=Note', '--ok-label=Continue')
    const sent = text(note.stdout)
    const closed = once(note, 'exit')
    await choice('Dictation').press('Enter')
    const typed = [
      await speaker.utter('we will see you on sunday', voice),
      await speaker.utter('please bring your notes', voice),
    ]
    const isOver = async () => !(await isDictating())
    for (let attempt = 1; ; attempt++) {
      const heard = await speaker.utter('stop dictation', voice)
      if (await eventually('The end of the dictation', isOver, 10_000).catch(() => false)) break
      // On a busy machine the sound may have gaps.
      typed.push(heard)
      if (attempt === 4) throw new Error(`"stop dictation" was said four times, last heard as "${heard}"`)
    }
    await speaker.say('go to continue', () => note.exitCode !== null, voice)
    expect(await closed).toEqual([0, null])
    expect((await sent).trimEnd(), 'without the phrase that ended it').toBe(typed.join(' '))
  },
)

test('What is said after a press on “Dictation” with the mouse stands in the program', async () => {
  const file = join(norvanta.userData, 'letter')
  await open('xterm', '-e', 'sh', '-c', `stty raw -echo; exec cat > ${file}`)
  await eventually('A letter', () => existsSync(file))
  await new PanelPointer(norvanta, panel).press(choice('Dictation'))
  await eventually('Dictation', isDictating)
  const understood = await speaker.utter('i will call you tomorrow')
  await eventually('The sentence', () => readFileSync(file, 'utf8').trim() === understood)
  expect(understood).not.toBe('')
})

test('Whoever goes on at once after “start dictation”, or in the same breath, finds all their words', async () => {
  await choice('Commands').press('Enter')
  const file = join(norvanta.userData, 'card')
  await open('xterm', '-e', 'sh', '-c', `stty raw -echo; exec cat > ${file}`)
  await eventually('A card', () => existsSync(file))
  const stands = (words: string) =>
    eventually(`"${words}"`, () => readFileSync(file, 'utf8').trim() === words).catch(() =>
      expect(readFileSync(file, 'utf8')).toBe(words),
    )
  for (const words of ['start dictation', 'dear mia']) await speaker.isUnderstoodAs(words)
  await stands('dear mia')
  await speaker.isUnderstoodAs('stop dictation')
  await eventually('The end of the dictation', async () => !(await isDictating()))
  await speaker.isUnderstoodAs('start dictation see you on monday')
  await stands('dear mia see you on monday')
  expect(await isDictating()).toBe(true)
})

test('Somebody who writes in Norvanta itself presses "Dictation" with the mouse, and goes on there', async () => {
  if (await isDictating()) await choice('Commands').press('Enter')
  const page = await norvanta.window()
  await page.evaluate("location.hash = '/use-cases'")
  const field = page.getByRole('searchbox').first()
  await field.waitFor()
  await field.focus()
  await norvanta.onScreen('xdotool', 'search', '--onlyvisible', '--name', '^Norvanta$', 'windowactivate')
  await norvanta.isInFront('norvanta')
  await new PanelPointer(norvanta, panel).press(choice('Dictation'))
  await eventually('Dictation', isDictating)
  const understood = await speaker.utter('i will call you tomorrow')
  await eventually('The sentence', async () => (await field.inputValue()).trim() === understood)
})
