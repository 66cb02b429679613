import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { ResearchResult, WebSearchAnswer } from '#shared/browser'
import { savedContentOf } from '../content/index.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import type { Tool } from '../tools/index.ts'
import { webTools } from './index.ts'

const named = (name: Tool['name']): Tool => {
  const tool = webTools.find((one) => one.name === name)
  if (!tool) throw new Error(`No tool "${name}"`)
  return tool
}

const sources = [
  { title: 'Green tea', url: 'https://tea.example/green', snippet: ' Two minutes. ' },
  { title: 'Kettles', url: 'https://kettle.example/', snippet: ' ' },
]
let found: WebSearchAnswer
const research = vi.fn<(query: string, count?: number) => ResearchResult>()
const callerWith = (host: ToolCaller['host'] = {}, folders = {}) =>
  new ToolCaller(
    {
      folders: { workspaceFolderPath: null, restrictToFolder: false, newFileFolderPath: null, ...folders },
    },
    { host: { 'browser-answer': () => found, 'browser-research': research, ...host } },
  )

beforeEach(() => {
  found = { query: 'tea', answer: 'Hot.', sources }
  research.mockReset()
  research.mockReturnValue({ query: '', articles: [], combined: '', digest: '' })
})

test('a web search is kept with its sources, which the person can open however long the answer is', async () => {
  found = { ...found, answer: 'Hot. '.repeat(800) }
  const caller = callerWith()
  const answer = await caller.text(named('web_search'), { query: 'tea' })
  expect(answer).toContain(
    '\n\nTop sources:\n1. Green tea — https://tea.example/green\n   Two minutes.\n2. Kettles — https://kettle.example/\n\n(Saved as s1.) COMPOSE',
  )
  const [notes] = caller.notes
  expect(notes?.saved).toMatchObject([{ id: 's1', label: 'Web search: tea' }])
  expect(notes?.resultSummary?.length).toBeLessThan(2000)
  expect(notes?.resultSummary).toMatch(
    /\n\nTop sources:\n1\. .*\n.*\n2\. Kettles — https:\/\/kettle.example\/$/,
  )

  found = { ...found, answer: 'Hot.', sources: [] }
  expect(await caller.text(named('web_search'), { query: 'tea' })).toMatch(
    /^Web search: "tea"\n\nHot\.\n\n\(Saved/,
  )
  found = { ...found, answer: ' ' }
  expect(await caller.text(named('web_search'), { query: 'tea' })).toBe('No results found for "tea".')
  expect(await caller.text(named('web_search'), { query: ' ' })).toBe('Error: A search query is required.')
})

test('every page that was read is kept, and texts are written from all of them', async () => {
  const articles = [
    {
      title: 'Kettle',
      url: 'https://a.example/',
      text: 'Quiet',
      price: '39 EUR',
      description: 'x'.repeat(400),
    },
    { title: '', url: 'https://b.example/', text: 'Loud' },
  ]
  research.mockReturnValue({ query: '', articles, combined: '', digest: '' })
  const caller = callerWith()
  const answer = await caller.text(named('search_web_content'), { query: 'kettles' })
  expect(answer).toContain(
    `(full text saved as s1, s2):\n\ns1. Kettle\n   Price: 39 EUR\n   URL: https://a.example/\n   ${'x'.repeat(300)}\n\ns2. https://b.example/\n   URL: https://b.example/\n\nUse`,
  )
  const context = caller.context()
  const { content } = savedContentOf(context).resolveStoredContent(context, undefined, undefined)
  expect(content).toContain('Quiet')
  expect(content).toContain('Loud')

  research.mockReturnValue({ query: '', articles: [], combined: '', digest: '', diagnostic: 'A bot check.' })
  expect(await caller.text(named('search_web_content'), { query: 'kettles' })).toBe(
    'No article content could be gathered for "kettles". A bot check.',
  )
})

test.each([
  [undefined, 3],
  [0, 3],
  [-2, 3],
  [2.7, 2],
  ['4', 4],
  [9, 5],
  [0.5, 0],
])('asked for %j pages, it reads %d', async (count, pages) => {
  await callerWith().text(named('search_web_content'), { query: 'tea', count })
  expect(research).toHaveBeenCalledWith('tea', pages)
})

test('a failed search is an answer that says why', async () => {
  const fail = () => {
    throw new Error('The search engine could not be reached (ERR_INTERNET_DISCONNECTED).')
  }
  const caller = callerWith({ 'browser-answer': fail, 'browser-research': fail })
  for (const name of ['web_search', 'search_web_content'] as const)
    expect(await caller.text(named(name), { query: 'tea' })).toBe(
      'Error searching the web for "tea": The search engine could not be reached (ERR_INTERNET_DISCONNECTED).',
    )
})

test('a run that is confined to a folder looks there first', async () => {
  const folders = { workspaceFolderPath: '/home/ada/tea', restrictToFolder: true }
  const search = (caller: ToolCaller, name: Tool['name'] = 'web_search') =>
    caller.text(named(name), { query: 'tea' })
  const caller = callerWith({}, folders)
  expect(await search(caller)).toMatch(
    /^web_search was not run: .* the workspace folder \/home\/ada\/tea, and/,
  )
  expect(await search(caller, 'search_web_content')).not.toContain('was not run')
  const looked = callerWith({}, folders)
  looked.completedTools.add('search_files')
  expect(await search(looked)).toContain('Hot.')
  expect(await search(callerWith({}, { ...folders, workspaceFolderPath: ' ' }))).toContain('Hot.')
})

test('a web page is opened and read, and a failure isn’t called opened', async () => {
  const url = 'https://tea.example/'
  const page = { tabId: '1', url }
  const caller = callerWith({
    'browser-open': (asked) => (asked === url ? page : { ...page, problem: 'ERR_NAME_NOT_RESOLVED' }),
    'browser-read-text': () => ({ ...page, title: 'Tea', text: 'Two minutes.' }),
  })
  expect(await caller.text(named('open_webpage'), { url })).toMatch(
    /^Opened https:.*\n----- s1: Tea -----\nTwo minutes/,
  )
  expect(await caller.text(named('open_webpage'), { url: 'x.example' })).toMatch(
    /^Error: .*ERR_NAME_NOT_RESOLVED/,
  )
  expect(await caller.text(named('open_in_default_browser'), { url: 'file:///etc/passwd' })).toMatch(/^Error/)
})

test('a Google file is written by whoever is signed in, and others are asked to sign in', async () => {
  let shown = 'https://docs.google.com/document/d/1/edit'
  const type = vi.fn(() => ({ success: false, error: 'not_found' }) as const)
  const insert = vi.fn()
  const show = vi.fn()
  const caller = callerWith({
    'browser-open': (url) => ({ tabId: '7', url }),
    'browser-read-text': () => ({ tabId: '7', url: shown, title: '', text: '' }),
    'browser-type': type,
    'browser-insert-text': insert,
    'browser-show': show,
  })
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const create = async (args: object) => {
    const answer = caller.text(named('create_google_doc'), { ...args })
    await vi.runAllTimersAsync()
    return answer
  }
  expect(await create({ title: ' Tea ', content: 'Hot.' })).toBe(
    'Created a new Google Doc titled "Tea" at https://docs.google.com/document/create. Do not open it unless the user asks.',
  )
  expect(type).toHaveBeenCalledWith('input.docs-title-input', 'Tea', { tabId: '7', submit: true })
  expect(insert).toHaveBeenCalledWith('Hot.', '7')
  expect(await create({ title: ' ' })).toMatch(/^Created a new Google Doc at/)
  expect([type.mock.calls.length, insert.mock.calls.length]).toEqual([1, 1])

  expect(await create({ contentRef: 's9' })).toContain('no saved content with id "s9"')
  insert.mockImplementationOnce(() => {
    throw new Error('The page has no caret')
  })
  expect(await create({ content: 'Hot.' })).toMatch(/^Error: There is a new Google Doc at .* is empty/)

  for (const host of ['accounts.google.com', 'notdocs.google.com']) {
    shown = `https://${host}/signin`
    expect(await create({ content: 'Hot.' })).toMatch(/^It looks like you're not signed in to Google/)
  }
  expect([show.mock.calls, insert.mock.calls.length]).toEqual([Array(2).fill([true, '7']), 2])
})

test('a letter waits in Gmail for people to send it', async () => {
  const open = vi.fn((url: string) => ({ tabId: '7', url }))
  const show = vi.fn()
  const caller = callerWith({
    'browser-open': open,
    'browser-read-text': () => ({
      tabId: '7',
      url: 'https://mail.google.com/mail/u/0/',
      title: '',
      text: '',
    }),
    'browser-show': show,
  })
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const draft = async (text: string) => {
    savedContentOf(caller.context()).registerContent(null, { kind: 'generated', label: 'Letter', text })
    const answer = caller.text(named('draft_gmail'), {
      to: 'ann@example.org;bob@example.org',
      subject: 'Tea & us',
    })
    await vi.runAllTimersAsync()
    return answer
  }
  expect(await draft('**Hot** tea?')).toMatch(
    /^Email draft opened to ann@example.org, bob@example.org, subject "Tea & us"\./,
  )
  const { searchParams } = new URL(open.mock.calls[0]?.[0] ?? '')
  expect(['to', 'su', 'body'].map((name) => searchParams.get(name))).toEqual([
    'ann@example.org,bob@example.org',
    'Tea & us',
    'Hot tea?',
  ])
  expect(await draft('tea '.repeat(3000))).toMatch(/^Error: This text is too long/)
  expect([open.mock.calls.length, show.mock.calls]).toEqual([1, [[true, '7']]])
  show.mockImplementationOnce(() => {
    throw new Error('The user works on in other windows')
  })
  expect(await draft('**Hot** tea?')).toMatch(/It waits in the Norvanta browser/)
})
