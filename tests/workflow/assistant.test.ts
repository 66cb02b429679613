import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import type { PlayedRequest } from '../../platform/llama-server/testing/played-model.ts'
import {
  type Assistant,
  ada,
  installSignedIn,
  type Norvanta,
  openAssistant,
  PhonePage,
  say,
  startAssistant,
  use,
} from '../harness/index.ts'

let norvanta: Norvanta
let panel: Assistant['panel']
let ask: Assistant['ask']
let folder: string
/** The model's next step in the run. */
let think: (request: PlayedRequest) => PracticeRule | Promise<PracticeRule>

beforeAll(async () => {
  ;({ norvanta } = await installSignedIn())
  folder = join(norvanta.folder, 'Letters')
  mkdirSync(folder)
  for (const name of ['Ada.txt', 'Grace.txt']) writeFileSync(join(folder, name), name)
  ;({ panel, ask } = await startAssistant(norvanta, (request) => think(request)))
})
afterAll(() => norvanta.uninstall())

test('The assistant lists files in a new one, and goes on with it on the next day', async () => {
  const notes = join(folder, 'notes.txt')
  think = ({ last }) => {
    if (last.includes('List my letters')) return use('list_directory', { dirPath: folder })
    if (existsSync(notes)) return say('Your letters stand in notes.txt.')
    const files = last.match(/\w+\.txt/g) ?? []
    return use('write_user_file', { filePath: notes, content: files.join('\n') })
  }
  await ask('List my letters in notes.txt')
  await panel.getByText('Your letters stand in notes.txt.').waitFor()
  expect(readFileSync(notes, 'utf8')).toBe('Ada.txt\nGrace.txt')

  await norvanta.quit()
  ;({ panel, ask } = await openAssistant(norvanta))
  await panel.getByRole('combobox', { name: 'Continue a past chat' }).click()
  await panel.getByRole('option', { name: 'List my letters' }).click()
  think = ({ messages }) => {
    const isKnown = JSON.stringify(messages).includes('List my letters in notes.txt')
    return say(isKnown ? 'There are two letters.' : 'Which ones?')
  }
  const more = panel.getByRole('textbox', { name: 'Continue' })
  await more.fill('How many are there?')
  await more.press('Enter')
  await panel.getByText('There are two letters.').waitFor()
})

test('The assistant deletes nothing without a yes, and stops when it is told to', async () => {
  const letter = join(folder, 'Ada.txt')
  think = ({ last }) =>
    last.includes('Tidy up') ? use('delete_path', { path: letter }) : say('Your letter stays.')
  await ask('Tidy up')
  await panel.getByRole('button', { name: 'Reject' }).click()
  await panel.getByText('Your letter stays.').waitFor()
  expect(existsSync(letter)).toBe(true)

  let answer = (_late: PracticeRule) => {}
  const isThinking = new Promise<void>((resolve) => {
    think = () => {
      resolve()
      return new Promise((settle) => {
        answer = settle
      })
    }
  })
  const poem = join(folder, 'poem.txt')
  await ask('Write a poem')
  await isThinking
  await panel.getByRole('button', { name: 'Stop', exact: true }).first().click()
  await panel.getByText('Stopped.').first().waitFor()
  answer(use('write_user_file', { filePath: poem, content: 'Too late' }))
  think = () => say('A rose is a rose.')
  await panel.getByRole('button', { name: 'Retry' }).click()
  await panel.getByText('A rose is a rose.').waitFor()
  expect(existsSync(poem)).toBe(false)
})

test('A question to the person can be answered on their phone, and leaves the panel', async () => {
  const phone = await PhonePage.connect(norvanta, ada)
  const fields = [{ id: 'name', type: 'text', title: 'Name' }]
  think = ({ last }) =>
    last.includes('Greet') ? use('request_user_input', { prompt: 'Whom?', fields }) : say(last)
  await ask('Greet somebody')
  const question = panel.getByRole('textbox', { name: 'Name' })
  // The answer can be written at once.
  await question.and(panel.locator(':focus')).waitFor()
  await phone.page.getByRole('textbox', { name: 'Name' }).fill('Grace')
  await phone.page.getByRole('button', { name: 'Answer' }).click()
  await question.waitFor({ state: 'hidden' })
  await panel.getByText('Name: Grace').waitFor()
})
