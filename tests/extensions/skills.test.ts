import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { unzipSync, zipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import {
  type Assistant,
  ada,
  chooseFile,
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  Speaker,
  say,
  signIn,
  signOut,
  signUp,
  startAssistant,
  use,
} from '../harness/index.ts'

let microphone: Microphone
let norvanta: Norvanta
let page: Page
let assistant: Assistant
let speaker: Speaker
/** What the model read last, as a whole. */
let read = ''
let think: (last: string) => PracticeRule = () => say('Done.')

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  ;({ norvanta } = await installSignedIn({ env: microphone.env }))
  assistant = await startAssistant(norvanta, ({ last, messages }) => {
    read = JSON.stringify(messages)
    return think(last)
  })
  page = await norvanta.window()
  speaker = await Speaker.before(assistant.panel, microphone)
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

const at = (name: string) => join(norvanta.folder, name)
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: typeof name === 'string' })
const openSkills = async () => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Extensions', exact: true }).click()
  await page.getByRole('main').getByRole('link', { name: 'Skills' }).click()
}
const card = (name: string) => page.getByRole('article').filter({ hasText: name })
const focused = () =>
  page.evaluate(() => {
    const { activeElement: element } = document
    const label = (element as HTMLInputElement | null)?.labels?.[0]?.textContent
    return element?.getAttribute('aria-label') ?? label ?? element?.textContent ?? ''
  })
/** Goes on with the Tab key, as far as it takes. */
const tabTo = async (what: string) => {
  for (let stops = 0; stops < 60; stops++) {
    if ((await focused()).startsWith(what)) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`"${what}" isn't reached by the Tab key`)
}
test('Somebody writes a skill by keyboard alone, and the assistant follows it where it fits', async () => {
  const script = at('hours.js')
  writeFileSync(script, 'console.log(30 + 8, "hours")')
  await page.bringToFront()
  await page.getByRole('menubar').first().waitFor()
  await tabTo('Extensions')
  await page.keyboard.press('Enter')
  await tabTo('Skills')
  await page.keyboard.press('Enter')
  await button('Create skill').waitFor()
  await tabTo('Create skill')
  await page.keyboard.press('Enter')
  await expect.poll(focused).toBe('Name')
  await page.keyboard.type('Weekly report')
  await tabTo('Description')
  await page.keyboard.type('Writes what was done this week. Use it for my weekly report.')
  await page.keyboard.press('Tab')
  await page.keyboard.press('ArrowLeft')
  await tabTo('Instructions')
  await page.keyboard.type('1. Count the hours.\n2. Write one line.')
  await tabTo('Add script')
  await chooseFile(norvanta, script, () => page.keyboard.press('Enter'), page.getByText('hours.js'))
  await tabTo('Save')
  await page.keyboard.press('Enter')
  await card('weekly-report').getByText('Auto').waitFor()

  const { panel, ask } = assistant
  think = (last) =>
    last.includes('38 hours')
      ? say('38 hours this week.')
      : use('run_skill_script', { skill: 'weekly-report', script: 'scripts/hours.js' })
  await ask('Write my weekly report')
  const question = panel.getByRole('group', { name: 'Your input is needed to continue.' })
  await question.getByText('Run this skill’s script on your computer?').waitFor()
  await panel.getByText('Using skills:').waitFor()
  await panel.getByText('weekly-report', { exact: true }).last().waitFor()
  expect(read).toContain('Count the hours.')
  await question.getByRole('button', { name: 'Run script' }).click()
  await panel.getByText('38 hours this week.').waitFor()

  think = () => say('It is four.')
  await panel.getByRole('button', { name: 'New chat' }).click()
  await ask('What is two and two?')
  await panel.getByText('It is four.').waitFor()
  expect([await panel.getByText('Using skills:').count(), read.includes('Count the hours.')]).toEqual([
    0,
    false,
  ])
})

test('Somebody writes a skill by voice alone, and has it used when they choose it', async () => {
  const { panel } = assistant
  await panel.getByRole('button', { name: 'Start Microphone' }).press('Enter')
  await page.bringToFront()
  const hear = (text: string) => speaker.isUnderstoodAs(text)
  const isFocused = (name: string | RegExp) =>
    page.getByRole('textbox', { name }).and(page.locator(':focus')).waitFor()
  const dictate = async (field: string, text: string) => {
    await hear(`tap ${field}`)
    await isFocused(new RegExp(field, 'i'))
    await hear('start dictation')
    await panel.getByRole('button', { name: 'Dictation', exact: true, pressed: true }).waitFor()
    // What is said while dictation only begins can go unheard, and people say it again then.
    await eventually(`"${text}" in its field`, async () => {
      await hear(text)
      const isThere = async () =>
        (await page.locator(':focus').inputValue()).toLowerCase().includes(text) || undefined
      return eventually('The words', isThere, 8000).catch(() => null)
    })
    await hear('stop dictation')
    await panel.getByRole('button', { name: 'Commands', exact: true, pressed: true }).waitFor()
  }
  await hear('tap create skill')
  await isFocused('Name')
  await dictate('name', 'physio booking')
  await dictate('description', 'books my next appointment')
  await dictate('instructions', 'call the practice in the morning')
  await hear('tap save')
  await card('physio-booking').getByText('Manual').waitFor()

  think = () => say('I have called them.')
  await hear('show panel')
  await hear('tap add context')
  await panel.getByRole('menuitemradio', { name: 'Skill…' }).waitFor()
  await hear('tap skill')
  await panel.getByRole('option', { name: /physio-booking/ }).waitFor()
  // The page of skills shows one of that name, too.
  await hear('tap physio booking')
  await hear('two')
  await panel.getByRole('button', { name: /physio-booking/ }).waitFor()
  await hear('automate find me a time')
  await panel.getByText('I have called them.').waitFor()
})

test('Somebody takes over the skills of others, changes one and hands it on', async () => {
  await openSkills()
  const skill =
    '---\nname: letters\ndescription: Writes letters\n---\n\nWrite <script>alert(1)</script> them.'
  mkdirSync(at('letters'))
  writeFileSync(at('letters/SKILL.md'), skill)
  writeFileSync(at('letters/tone.md'), 'Be kind.')
  const photos = skill.replaceAll('letters', 'photos')
  writeFileSync(at('photos.zip'), zipSync({ 'photos/SKILL.md': new TextEncoder().encode(photos) }))
  await chooseFile(norvanta, at('letters'), () => button('Import folder').click(), card('letters'))
  await chooseFile(norvanta, at('photos.zip'), () => button('Import .zip').click(), card('photos'))

  await card('letters').getByText('Third Party').waitFor()
  await card('letters').getByRole('button', { name: 'Edit' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Post')
  await button('Save').click()
  await chooseFile(
    norvanta,
    at('post.zip'),
    () => card('post').getByRole('button', { name: 'Export' }).click(),
    page.getByText('The skill was saved as a .zip file.'),
  )
  const files = unzipSync(readFileSync(at('post.zip')))
  expect(Object.keys(files).sort()).toEqual(['SKILL.md', 'tone.md'])
  expect(new TextDecoder().decode(files['SKILL.md'])).toContain('name: post')

  await card('photos').getByRole('button', { name: 'Delete' }).click()
  // Nobody answers with the mouse as fast as a program: that would count as a second press.
  await button('Yes').press('Enter')
  await card('photos').waitFor({ state: 'detached' })
})

test('Whoever signs in next has skills of their own, and those of the last one come back with them', async () => {
  await signOut(norvanta)
  await signUp(norvanta, 'Robin')
  await openSkills()
  await page.getByText('No skills yet').waitFor()
  expect(await card('weekly-report').count()).toBe(0)
  await signOut(norvanta)
  await signIn(norvanta, ada)
  await openSkills()
  await card('weekly-report').waitFor()
})

test('Everybody can read and use the pages of skills', async () => {
  await chooseLargeGermanTexts(page)
  await button('weekly-report').click()
  await page.getByText('Anweisungen (SKILL.md)').waitFor()
  await expectRoomForEverybody(page, '[role=dialog]')
  await page.getByRole('dialog').getByRole('button', { name: 'Bearbeiten' }).click()
  await page.getByRole('textbox', { name: 'Anweisungen' }).waitFor()
  await expectRoomForEverybody(page, '[role=dialog]')
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await expectRoomForEverybody(page)
})
