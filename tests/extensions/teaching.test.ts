import { spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { SkillSummary } from '#shared/extensions'
import type { ToldList } from '#shared/ipc'
import { RECORD_WORKFLOW_COACH } from '#shared/session'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import {
  type Assistant,
  eventually,
  installSignedIn,
  Microphone,
  type Norvanta,
  Speaker,
  say,
  startAssistant,
  use,
} from '../harness/index.ts'

let microphone: Microphone
let norvanta: Norvanta
let page: Page
let panel: Page
let assistant: Assistant
let speaker: Speaker
let think: (last: string, all: string) => PracticeRule | Promise<PracticeRule> = () => say('Done.')

beforeAll(async () => {
  microphone = await Microphone.plugIn()
  const installed = await installSignedIn({ env: microphone.env })
  ;({ norvanta } = installed)
  await installed.person.account.updateUserPreferences({
    isWarningConflictIndicatorsOptOut: false,
    featureFlags: ['enableWorkflowRecording'],
  })
  assistant = await startAssistant(norvanta, ({ last, messages }) =>
    think(last, messages.map(({ content }) => content).join('\n')),
  )
  ;({ panel } = assistant)
  page = await norvanta.window()
  speaker = await Speaker.before(panel, microphone)
  // The panel hears of it from another window.
  await page.evaluate(`localStorage.setItem('${RECORD_WORKFLOW_COACH}', '{"hasSeenCoach":true}')`)
})
afterAll(async () => {
  await norvanta.uninstall()
  microphone.unplug()
})

const button = (name: string) => panel.getByRole('button', { name, exact: true })
const onScreen = (...keys: string[]) => norvanta.onScreen('xdotool', ...keys)

/** Opens a program that asks for a guest, who then stands in a file. */
const openGuestList = async () => {
  const file = join(norvanta.folder, 'guests')
  const command = `zenity --entry --title "Guest list" --text "Name" > ${file}`
  const program = spawn('sh', ['-c', command], {
    env: { ...process.env, ...norvanta.screen },
    stdio: 'ignore',
  })
  const guest = () => eventually('A guest', () => (existsSync(file) ? readFileSync(file, 'utf8').trim() : ''))
  await onScreen('search', '--sync', '--onlyvisible', '--name', 'Guest list', 'windowactivate', '--sync')
  await norvanta.isInFront('zenity')
  return { guest, close: () => program.kill() }
}

const openPanel = async () => {
  const expand = panel.getByRole('button', { name: 'Expand' })
  if (await expand.isVisible()) await expand.click()
}

const startRecording = async () => {
  await panel.getByRole('button', { name: 'Add context' }).click()
  await panel.getByText('Teach Norvanta a workflow').click()
  await button('Start Recording').click()
  await panel.getByText('Recording your workflow').waitFor()
  await norvanta.isInFront('zenity')
}

/** Opens its microphone only after some seconds from now on, as a busy computer does. */
const slowDownMicrophone = `{
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getUserMedia = async (wanted) => {
    await new Promise((resolve) => setTimeout(resolve, 3000))
    return open(wanted)
  }
}`

const addGrace = async () => {
  await onScreen('type', '--delay', '80', 'Grace')
  await onScreen('key', 'Return')
}

const DRAFT = `NAME: add-guest
DESCRIPTION: Adds a guest to the list. Use it for new guests.
KEYWORDS: guest, list
BODY:
# Add a guest

1. Write the name.`

/** A model that follows the steps of a skill to the letter, for another guest. */
const repeatFor = (guest: string) => (last: string, all: string) => {
  const [, batch = '[]'] = /run_ui_steps with steps =\n```json\n([^`]*)/.exec(all) ?? []
  const steps = JSON.parse(batch.replaceAll(/grace/gi, guest))
  return last.includes('All steps ran.') ? say('There is another guest.') : use('run_ui_steps', { steps })
}

test('Somebody shows a task by hand, and the assistant does it again with another text', async () => {
  await openPanel()
  const list = await openGuestList()
  await panel.evaluate(slowDownMicrophone)
  await startRecording()
  await microphone.say('she will be there tomorrow')
  await addGrace()
  expect(await list.guest()).toBe('Grace')
  let read = ''
  think = (_last, all) => {
    read = all
    return { says: DRAFT }
  }
  await button('Stop & Create Skill').click()
  const review = page.getByRole('dialog', { name: 'Teach Norvanta a new skill' })
  await review.waitFor()
  expect(read).toMatch(/\[type\] text=Grace.*\n.*\[press\] key=Enter/)
  expect(read).toMatch(/KEY REASONING:\n- .*tomorrow/)
  await review.getByText('Automatically when it fits').click()
  await review.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('article').filter({ hasText: 'add-guest' }).waitFor()
  list.close()

  const next = await openGuestList()
  think = repeatFor('Ada')
  await openPanel()
  await assistant.ask('Add Ada as a new guest')
  expect(await next.guest()).toBe('Ada')
  await panel.getByText('There is another guest.').last().waitFor()
  next.close()
})

test('Somebody shows it by voice alone, from the tips to the saved skill', async () => {
  await openPanel()
  const list = await openGuestList()
  await panel.getByRole('button', { name: 'Start Microphone' }).press('Enter')
  const hear = (text: string) => speaker.isUnderstoodAs(text)
  await hear('show panel')
  await hear('tap add context')
  await panel.getByText('Teach Norvanta a workflow').waitFor()
  await hear('tap teach norvanta a workflow')
  await button('Start Recording').waitFor()
  await hear('tap how this works')
  await panel.getByText('Tip 1 of 5').waitFor()
  await hear('tap next')
  await panel.getByText('Tip 2 of 5').waitFor()
  await hear('tap skip the tips')
  await button('Start Recording').waitFor()
  await hear('tap start recording')
  await panel.getByText('Recording your workflow').waitFor()
  await norvanta.isInFront('zenity')

  const dictation = (pressed: boolean) =>
    panel.getByRole('button', { name: 'Dictation', exact: true, pressed })
  await hear('start dictation')
  await dictation(true).waitFor()
  // What is said while dictation only begins can go unheard, and people say it again then.
  await eventually('The name among the steps', async () => {
    await hear('grace')
    const steps = panel.getByText(/^· [1-9] steps?$/)
    return steps.waitFor({ timeout: 5000 }).then(
      () => true,
      () => false,
    )
  })
  await hear('stop dictation')
  await dictation(false).waitFor()
  await hear('tap ok')
  expect((await list.guest()).toLowerCase()).toContain('grace')

  let read = ''
  think = (_last, all) => {
    read = all
    return { says: DRAFT.replace('add-guest', 'add-guest-by-voice') }
  }
  await hear('tap stop and create skill')
  await page.getByRole('dialog', { name: 'Teach Norvanta a new skill' }).waitFor()
  expect(read).toMatch(/\[type\] text=grace.*\n.*\[click\] target="OK" button/)
  expect(read).not.toContain('KEY REASONING')
  await hear('tap automatically when it fits')
  await hear('tap save')
  await page.getByRole('article').filter({ hasText: 'add-guest-by-voice' }).getByText('Auto').waitFor()
  list.close()
})

test('A finished run becomes a skill, though the model’s server dies over it at first', async () => {
  const plan = join(norvanta.folder, 'plan.md')
  think = (last) =>
    last.includes('plan my week')
      ? use('write_user_file', { filePath: plan, content: '# Plan' })
      : say('The plan is written.')
  await openPanel()
  await assistant.ask('plan my week')
  await panel.getByText('The plan is written.').last().waitFor()
  think = () => ({ says: 'NAME: half a', breaksAfter: 2, killed: 'SIGKILL' })
  await button('Teach as skill').click()
  await panel.getByText('Could not create a skill from this run.').waitFor()

  think = (_last, all) =>
    all.includes('You decide which files')
      ? { says: 'f1 | include | asset | It is filled in anew.' }
      : { says: DRAFT }
  await button('Teach as skill').click()
  const review = page.getByRole('dialog', { name: 'Teach Norvanta a new skill' })
  await review.getByText('It is filled in anew.').waitFor()
  await expectRoomForEverybody(page, '[role=dialog]')
  const file = review.getByRole('switch')
  await file.click()
  expect(await file.textContent()).toBe('Include')
  await file.click()
  await review.getByRole('textbox', { name: 'Name' }).fill('weekly-plan')
  await review.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('article').filter({ hasText: 'weekly-plan' }).waitFor()
  const { entries: skills } = await page.evaluate<ToldList<SkillSummary>>("norvanta.invoke('skills-list')")
  const folder = skills.find(({ id }) => id === 'weekly-plan')?.dirPath
  expect(readFileSync(join(folder ?? '', 'assets/plan.md'), 'utf8')).toBe('# Plan')
  expect(JSON.parse(readFileSync(join(folder ?? '', 'references/steps.json'), 'utf8')).goal).toBe(
    'plan my week',
  )

  // What is saved is no draft any more, also for whoever goes back.
  await page.goBack()
  await review.waitFor({ state: 'detached' })
})

test('Whoever puts the window away while their skill is made gets it all the same', async () => {
  await openPanel()
  const list = await openGuestList()
  await startRecording()
  await addGrace()
  await list.guest()
  list.close()
  let answer = (_: PracticeRule): void => undefined
  const isAsked = new Promise<void>((resolve) => {
    think = () => {
      resolve()
      return new Promise((settle) => {
        answer = settle
      })
    }
  })
  await button('Stop & Create Skill').click()
  await isAsked
  await page.evaluate("norvanta.send('shell-show-route')")
  const isMainInFront = async () =>
    (await onScreen('getactivewindow', 'getwindowname').catch(() => '')).trim() === 'Norvanta'
  await eventually('The main window in front', isMainInFront)
  // It may still be on its way to the front, and would come back once.
  await eventually('The main window gone', async () => {
    await onScreen('getactivewindow', 'windowminimize').catch(() => undefined)
    return !(await isMainInFront())
  })
  answer({ says: DRAFT })
  const review = page.getByRole('dialog', { name: 'Teach Norvanta a new skill' })
  await eventually('The main window again', isMainInFront)
  await review.getByRole('button', { name: 'Cancel' }).click()
  await review.waitFor({ state: 'detached' })
})

test('Whatever is pressed in the wrong order, there is one recording, and the next one works', async () => {
  await page.evaluate("norvanta.send('shell-show-route', '/extensions/skills')")
  const open = page.getByRole('button', { name: 'Record what I do' })
  await open.click()
  await button('Start Recording').dblclick()
  await panel.getByText('Recording your workflow').waitFor()
  await open.click()
  await button('Stop & Create Skill').dblclick()
  await panel.getByText('No actions were captured to turn into a skill.').waitFor()
  await button('Start Recording').click()
  await panel.getByText('Recording your workflow').waitFor()
  await button('Cancel Recording').click()
  await panel.getByText('Recording your workflow').waitFor({ state: 'detached' })
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('Everybody can read and use the recorder', async () => {
  await chooseLargeGermanTexts(page)
  await page.evaluate("norvanta.send('shell-show-route', '/extensions/skills')")
  await page.getByRole('button', { name: 'Aufzeichnen, was ich tue' }).click()
  await button('Aufzeichnung starten').waitFor()
  await expectRoomForEverybody(panel, '#panel-recorder')
  await button('So geht es').click()
  for (const tip of [1, 2, 3, 4, 5]) {
    await panel.getByText(`Tipp ${tip} von 5`).waitFor()
    await expectRoomForEverybody(panel, '#panel-recorder')
    await button(tip === 5 ? 'Ich bin bereit' : 'Weiter').click()
  }
  await button('Aufzeichnung starten').click()
  await panel.getByText('Ihr Ablauf wird aufgezeichnet').waitFor()
  await expectRoomForEverybody(panel, '#panel-recorder')
  await button('Aufzeichnung abbrechen').click()
  await button('Beenden und Fähigkeit erstellen').waitFor({ state: 'detached' })

  const list = await openGuestList()
  await page.getByRole('button', { name: 'Aufzeichnen, was ich tue' }).click()
  await button('Aufzeichnung starten').click()
  await panel.getByText('Ihr Ablauf wird aufgezeichnet').waitFor()
  await norvanta.isInFront('zenity')
  await addGrace()
  await list.guest()
  let answer = (_: PracticeRule): void => undefined
  const answered = new Promise<PracticeRule>((settle) => {
    answer = settle
  })
  think = () => answered
  const passTime = (ms: number) => panel.evaluate(`{ const { now } = Date; Date.now = () => now() + ${ms} }`)
  await passTime(32_000)
  await panel.getByText('Die Aufzeichnung läuft noch').waitFor()
  await expectRoomForEverybody(panel, '#panel-recorder')
  await passTime(30_000)
  await panel.getByText('Die Aufzeichnung endete von selbst nach einer Minute Stille.').waitFor()
  await expectRoomForEverybody(panel, '#panel-recorder')
  answer(say(''))
  list.close()
})
