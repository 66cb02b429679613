import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder, workedMs } from '#shared/lib/testing'
import { bundledKnowledgeRoot, KnowledgeBaseService, resolveRunHelp } from './index.ts'

let root: string

const write = (file: string, text: string) => {
  mkdirSync(join(root, file, '..'), { recursive: true })
  writeFileSync(join(root, file), text)
}
const article = (facts: string, body = '') => `---\n${facts}\n---\n${body}`

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'norvanta-knowledge-'))
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  write(
    'en/voice.md',
    article(
      'title: Use your voice\nsummary: Speak\nkeywords: [voice, " ", microphone]\ntours: [microphone, dictation]\nactions: [start-voice, format-disk]\norder: "5"',
      'Norvanta listens.\n\n## Begin\n\nPress the **microphone**.',
    ),
  )
})
afterEach(() => {
  removeFolder(root)
  vi.restoreAllMocks()
})

test('files that aren’t articles are left out, and the others keep their order', () => {
  write('en/b.md', '\uFEFF---\r\ntitle: B\r\n---\r\nText\r\n')
  write('en/a.md', article('title: A\norder: soon'))
  write('en/blank.md', article('title: " "'))
  write('en/broken.md', article('title: [A'))
  write('en/plain.md', 'Only text')
  const knowledge = new KnowledgeBaseService(root)
  expect(knowledge.list('en').map(({ id, order }) => [id, order])).toEqual([
    ['voice', 5],
    ['a', 100],
    ['b', 100],
  ])
  expect(knowledge.getArticle('b')?.body).toBe('Text')
  expect(knowledge.getArticle('voice')).toMatchObject({
    keywords: ['voice', 'microphone'],
    actions: ['start-voice'],
  })
})

test('a translation takes the place of the text, not of what the article offers', () => {
  write('fr/voice.md', article('title: La voix\ntours: [other]\norder: 1', 'Parlez.'))
  write('fr/only-here.md', article('title: Seul'))
  const knowledge = new KnowledgeBaseService(root)
  const french = { title: 'La voix', summary: 'Speak', keywords: ['voice', 'microphone'], order: 5 }
  expect(knowledge.list('fr_CA')).toMatchObject([
    { ...french, tours: ['microphone', 'dictation'], locale: 'fr' },
  ])
  for (const locale of ['de', '', undefined, '../en/..', '/etc'])
    expect(knowledge.list(locale)).toMatchObject([{ title: 'Use your voice', locale: 'en' }])
})

test('without articles nothing is found, and nothing fails', () => {
  const knowledge = new KnowledgeBaseService(
    bundledKnowledgeRoot({ isPackaged: true, appPath: root, resourcesPath: root }),
  )
  expect([knowledge.list('en'), knowledge.getArticle('voice'), knowledge.search('voice')]).toEqual([
    [],
    null,
    [],
  ])
  expect(knowledge.matchHelpQuestion('How do I use my voice?')).toBeNull()
})

test('of what a microphone catches only questions to Norvanta are answered', () => {
  const knowledge = new KnowledgeBaseService(join(import.meta.dirname, '../../knowledge'))
  const spoken = (text: string, locale: string) => knowledge.matchHelpQuestion(text, locale, true)?.article.id
  expect(spoken('what can i say', 'en')).toBe('voice-commands')
  expect(spoken('was kann ich sagen', 'de')).toBe('voice-commands')
  expect(spoken('norvanta how do i dictate', 'en')).toBe('dictation')
  expect(spoken('how do i dictate', 'en')).toBeUndefined()
  expect(spoken('what can i say to my boss', 'en')).toBeUndefined()
})

test('a whole letter in the search field holds up nothing else', () => {
  const knowledge = new KnowledgeBaseService(join(import.meta.dirname, '../../knowledge'))
  knowledge.search('dictation', 'en')
  const letter = Array.from({ length: 2000 }, (_, number) => `word${number}`).join(' ')
  const begin = workedMs()
  expect(knowledge.search(`dictation ${letter}`, 'en')[0]?.article.id).toBe('dictation')
  expect(workedMs() - begin).toBeLessThan(1000)
})

test('an installed application finds its articles beside its program', () => {
  const resources = join(root, 'resources')
  write('resources/knowledge/en/a.md', article('title: A'))
  const places = { isPackaged: true, appPath: join(root, 'app'), resourcesPath: resources }
  expect(bundledKnowledgeRoot(places)).toBe(join(resources, 'knowledge'))
})

test('the assistant gets the part that answers, and the person one tour and the actions', () => {
  const knowledge = new KnowledgeBaseService(root)
  const help = resolveRunHelp(knowledge, 'Hi, how do I use the microphone?')
  expect(help?.prompt).toMatch(
    /^The user may be asking.*\n\n### Use your voice\nSpeak\n#### Begin\nPress the \*\*microphone\*\*\.$/s,
  )
  expect(help?.links).toBe(
    '[Start tour](norvanta-help:tour/microphone) [Turn on the microphone](norvanta-help:action/start-voice)',
  )
  // What something is, the beginning tells.
  expect(resolveRunHelp(knowledge, 'What is voice?')?.prompt).toMatch(/Norvanta listens\.\n\n\*\*Begin\*\*/)
  expect(resolveRunHelp(knowledge, 'Turn on the microphone')).toBeNull()
})
