import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import type { PlayedRequest } from '../../platform/llama-server/testing/played-model.ts'
import {
  type Assistant,
  eventually,
  installSignedIn,
  type Norvanta,
  say,
  startAssistant,
  use,
} from '../harness/index.ts'

let norvanta: Norvanta
let panel: Assistant['panel']
let model: Assistant['model']
let ask: Assistant['ask']
/** What the model does next in the run. */
let think: (request: PlayedRequest) => PracticeRule | Promise<PracticeRule>

const isBrowserSeen = async () =>
  ((await panel.evaluate(`norvanta.invoke('browser-visibility')`)) as { visible: boolean }).visible
/** In the newest request to the model. */
const offersGoogleFiles = () =>
  JSON.stringify(model.requests.at(-1)?.tools ?? []).includes('create_google_doc')

beforeAll(async () => {
  ;({ norvanta } = await installSignedIn())
  ;({ panel, model, ask } = await startAssistant(norvanta, (request) => think(request)))
})
afterAll(() => norvanta.uninstall())

test('The assistant finds something on the web and writes it down, and nobody sees its browser', async () => {
  const note = join(norvanta.folder, 'tea.txt')
  const heard: string[] = []
  think = ({ last }) => {
    heard.push(last)
    if (last.includes('Find out')) return use('web_search', { query: 'green tea' })
    if (last.includes('Top sources:')) return use('search_web_content', { query: 'green tea dead', count: 3 })
    if (last.includes('full text saved as')) return use('get_stored_content', { contentRef: 's2' })
    if (existsSync(note)) return say('It is in tea.txt.')
    const [degrees] = /\d+ °C/.exec(last) ?? []
    return use('write_user_file', { filePath: note, content: `Water of ${degrees}` })
  }
  await ask('Find out on the web how hot the water for green tea is, and write it down')
  await panel.getByText('It is in tea.txt.').waitFor()
  expect(readFileSync(note, 'utf8')).toBe('Water of 75 °C')
  expect(heard.find((text) => text.includes('Found 2 source(s)'))).toContain('Price: 39.00 EUR')
  expect(await isBrowserSeen()).toBe(false)
  expect(offersGoogleFiles()).toBe(false)
})

test('A page that never loads, goes round in circles or hangs costs only its own call', async () => {
  const answers: string[] = []
  const pages = ['endless', 'round', 'restless', 'busy', 'file', 'green-tea']
  const addresses = pages.map(
    (id) => `${norvanta.cloud.url.replace('127.0.0.1', 'localhost')}/practice-web/${id}`,
  )
  think = ({ last }) => {
    answers.push(last)
    const url = addresses[answers.length - 1]
    return url ? use('open_webpage', { url }) : say('I have seen them all.')
  }
  // Whoever names a computer of their network needn't be asked about it.
  await ask('Look at these pages on localhost')
  await panel.getByText('I have seen them all.').waitFor()
  expect(answers[1]).toContain('This much has come')
  expect(answers[2]).toContain('ERR_TOO_MANY_REDIRECTS')
  expect(answers[4]).toContain('does not respond')
  expect(answers[5]).toContain('ERR_ABORTED')
  expect(answers[6]).toContain('two minutes')
})

test('Without a network the assistant hears that nothing can be found, and works again with it', async () => {
  const answers: string[] = []
  think = async ({ last }) => {
    answers.push(last)
    if (answers.length === 1) await norvanta.cloud.setReachable(false)
    if (answers.length === 3) await norvanta.cloud.setReachable(true)
    const tools = ['web_search', 'search_web_content', 'web_search']
    const tool = tools[answers.length - 1]
    return tool ? use(tool, { query: 'bicycle' }) : say('Patch it.')
  }
  await ask('How is a flat tyre mended?')
  await panel.getByText('Patch it.').waitFor()
  expect(answers[1]).toMatch(/^Error searching the web for "bicycle": .*ERR_/)
  expect(answers[2]).toMatch(/^No article content could be gathered for "bicycle"\. .*ERR_/)
  expect(answers[3]).toContain('Two levers')
})

test('A window reads and works in the pages of the browser', async () => {
  const call = (name: string, value?: unknown) =>
    panel.evaluate(`norvanta.invoke('browser-automation-${name}', ${JSON.stringify(value)})`)
  const { tabId } = (await call('open', { url: `${norvanta.cloud.url}/search?q=` })) as { tabId: string }
  /** Nothing while the page is still being made. */
  const read = async () => ((await call('text', tabId).catch(() => ({ text: '' }))) as { text: string }).text
  await eventually('The page', async () => (await read()).includes('Nothing was found'))
  const missing = await call('type', { selector: '#none', text: 'x', tabId })
  expect(missing).toEqual({ success: false, error: 'not_found' })
  await call('type', { selector: 'input[name="q"]', text: 'bicycle', tabId, submit: true })
  await eventually('The results', async () => (await read()).includes('Two levers'))
  const elements = (await call('elements', tabId)) as { name: string; selector: string }[]
  const link = elements.find(({ name }) => name.startsWith('Mending'))
  await call('click', { selector: link?.selector, tabId })
  await eventually('The article', async () => (await read()).includes('roughen it'))
  expect(await call('tabs')).toContainEqual(expect.objectContaining({ tabId, isActive: true, isHome: false }))
})

test('The browser comes to the front for whoever wants to watch', async () => {
  think = ({ last }) => (last.includes('Ask Google') ? use('web_search', { query: 'tea' }) : say('Seen.'))
  await panel.evaluate(`norvanta.invoke('settings-get').then((settings) =>
    norvanta.send('settings-updated', { ...settings, preferBrowserVisibleForAutomation: true }))`)
  await ask('Ask Google for tea')
  await panel.getByText('Seen.').waitFor()
  expect(offersGoogleFiles(), 'For whoever speaks of Google').toBe(true)
  await eventually('The browser', isBrowserSeen)

  think = ({ last }) => (last.includes('this page') ? use('read_screen_text') : say(`It says: ${last}`))
  await ask('What does this page say?')
  await panel.getByText(/It says: .*Browser/).waitFor()
})
