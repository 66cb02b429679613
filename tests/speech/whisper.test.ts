import { execFileSync } from 'node:child_process'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  countDictations,
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  openLetter,
} from '../harness/index.ts'

let norvanta: Norvanta
let microphone: Microphone
let panel: Page
let letter: Awaited<ReturnType<typeof openLetter>>

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  // The model begins to come, and then the line goes quiet.
  norvanta.cloud.setDownloads({ stallsAfter: 20 })
  await norvanta.start()

  const window = await norvanta.window()
  await window.getByRole('menuitem', { name: 'Settings' }).click()
  await window.getByRole('searchbox', { name: 'Search' }).fill('enhanced dictation')
  await window.getByRole('switch', { name: 'Enhanced dictation' }).click()
  // Among commands the recogniser hears the names of languages better so.
  await window.getByRole('searchbox', { name: 'Search' }).fill('faster voice controls')
  await window.getByRole('switch', { name: 'Optimistic Faster Voice Controls' }).click()
  await window.getByRole('button', { name: 'Close' }).click()
  panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).click()
  letter = await openLetter(norvanta)
})
afterAll(async () => {
  letter.close()
  await norvanta.uninstall()
  microphone.unplug()
})

/** The processes that write down speech. */
const servers = (): number[] => {
  try {
    const found = execFileSync('pgrep', ['-f', `whisper-server.* -m ${norvanta.userData}`])
    return found.toString().trim().split('\n').map(Number)
  } catch {
    return []
  }
}

/** Says it again when it wasn't understood, as people do; on a busy machine the sound may have gaps. */
const dictate = async (text: string, written: RegExp, say = () => microphone.say(text)) => {
  for (let attempt = 1; ; attempt++) {
    // A press on the panel may have given it the keyboard only after the letter had it.
    await eventually('The letter in front', async () => {
      await norvanta.onScreen('wmctrl', '-a', 'Letter')
      return (await norvanta.onScreen('xdotool', 'getwindowfocus', 'getwindowname')).trim() === 'Letter'
    })
    const before = letter.text().length
    await say()
    const isWritten = () => written.test(letter.text().slice(before))
    if (await eventually(`"${text}" was written`, isWritten, 15_000).catch(() => false)) return
    if (attempt === 4) throw new Error(`"${text}" was said four times, and there stands "${letter.text()}"`)
  }
}

test('What somebody dictates is written down by Whisper as soon as it is there, and nothing gets lost', async () => {
  await panel.getByRole('button', { name: 'Start Microphone' }).click()
  await panel.getByRole('button', { name: 'Dictation', exact: true }).click()
  const preparing = panel.getByText('Getting enhanced dictation ready…')
  await panel.getByText('Start speaking to type what you say...').waitFor()
  await preparing.waitFor()
  await norvanta.onScreen('wmctrl', '-a', 'Letter')
  await dictate('please send the letter to my mother', /^ [a-z ]*mother$/)
  expect(servers()).toEqual([])
  await preparing.waitFor()

  norvanta.cloud.setDownloads({})
  // The quiet line breaks, and the next one brings the rest.
  await norvanta.cloud.setReachable(false)
  await norvanta.cloud.setReachable(true)
  await preparing.waitFor({ state: 'detached' })
  await dictate('she will be there tomorrow', /^ [A-Z].*tomorrow.*\.$/)
  expect(norvanta.output).toMatch(/win-vulkan-x64 loaded but failed an inference probe/)

  // Whoever pauses at once doesn't lose what they have just said.
  const beforePause = letter.text().length
  await microphone.say('please bring your notes')
  await panel.getByRole('button', { name: 'Pause Voice Controls' }).press('Enter')
  await eventually('The sentence before the pause', () => letter.text().length > beforePause + 10)
  await panel.getByRole('button', { name: 'Resume Voice Controls' }).press('Enter')

  const before = letter.text().length
  const said = microphone.say('we can have lunch together on sunday')
  const server = await eventually('The server', () => servers()[0])
  process.kill(server, 'SIGKILL')
  await said
  await eventually('The sentence', () => letter.text().length > before + 10)
  await dictate('this is the end of my letter', /^ [A-Z].*letter.*\.$/)
  expect(servers()).not.toContain(server)

  await panel.getByRole('button', { name: 'Stop Microphone' }).click()
  await eventually('A closed microphone', async () => !(await microphone.isOpen()))
  expect(norvanta.output).not.toMatch(/mother|tomorrow|sunday|lunch/i)
})

test('Whisper writes down what is said while keys are held, too', async () => {
  norvanta.cloud.setDownloads({})
  await norvanta.onScreen('wmctrl', '-a', 'Letter')
  const dictations = await countDictations(panel)
  // The first try gets the server ready, and has the recogniser's words.
  await dictate('i will call you tomorrow', / [A-Z].*tomorrow.*\.$/, async () => {
    await norvanta.onScreen('xdotool', 'keydown', 'alt')
    await panel.getByText('Dictating.').waitFor()
    await microphone.say('i will call you tomorrow')
    const before = await dictations()
    await norvanta.onScreen('xdotool', 'keyup', 'alt')
    await eventually('The end of the dictation', async () => (await dictations()) > before)
  })
})

test('People change the language that they dictate in by saying so', async () => {
  norvanta.cloud.setDownloads({})
  await panel.getByRole('button', { name: 'Start Microphone' }).click()
  await panel.getByText('Start speaking to see your voice controls here...').waitFor()
  await panel.getByText('Getting enhanced dictation ready…').waitFor({ state: 'detached' })
  const ask = async (text: string, answer: string) => {
    for (let attempt = 1; ; attempt++) {
      const isAnswered = panel.getByText(answer, { exact: true }).waitFor({ timeout: 10_000 })
      const outcome = isAnswered.then(
        () => true,
        () => false,
      )
      await microphone.say(text)
      if (await outcome) return
      if (attempt === 4) throw new Error(`"${text}" was said four times`)
    }
  }
  await ask('dictate in italian', 'Dictating in Italian')
  await ask('switch language', 'Dictating in English')
  await panel.getByRole('button', { name: 'Stop Microphone' }).click()
})
