import { expect, test, vi } from 'vitest'
import { countWords } from '#shared/lib'
import type { LlamaEndpoint } from '#shared/models'
import { acceptRewrite } from './accept-rewrite.ts'
import { DictationRewrite } from './dictation-rewrite.ts'
import { type GenerationTask, RewriteTimeoutError } from './generate-rewrite.ts'
import type { DictationContext } from './records.ts'
import { joinDictationParts, splitDictationParts } from './split-dictation.ts'
import { isCodeTarget, isSingleLineTarget, isUnsafeTarget } from './targets.ts'

test.each([
  [' Well, it’s 3 o’clock.\n', 4],
  ['今日は会議があります', 6],
  [' … ', 0],
])('words are counted in every script: %j', (text, words) => expect(countWords(text)).toBe(words))

const withoutSpaces = (texts: readonly string[]) => texts.join('').replace(/\s/g, '')

test.each([
  ['sentences', `${'We meet again on a sunny day. '.repeat(167)}`, / day\.$/],
  ['no sentence', 'meet '.repeat(1000), /^(?:meet ?)+$/],
  ['no spaces', '会議'.repeat(2500), /^[会議]+$/],
  ['characters of two places', '😀'.repeat(2500), /^(?:😀)+$/u],
])('a long dictation is cut into equal parts: %s', (_, text, whole) => {
  const parts = splitDictationParts(text, 2400)
  expect(parts).toHaveLength(3)
  for (const part of parts) {
    expect(part.length).toBeLessThanOrEqual(1710)
    expect(part).toMatch(whole)
  }
  expect(withoutSpaces(parts)).toBe(withoutSpaces([text]))
})

test('a list goes on in a new line, unless the line break would send it', () => {
  const parts = ['Bring:\n- bread', '- butter', 'Thanks!']
  expect(joinDictationParts(parts, false)).toBe('Bring:\n- bread\n- butter Thanks!')
  expect(joinDictationParts(['Bring - bread', '- butter'], true)).toBe('Bring - bread - butter')
})

const dictated = 'so um please tell the team that the meeting moves to friday no to monday'
const meant = 'Please tell the team that the meeting moves to Monday.'
const chat: DictationContext = { appName: 'Slack.exe' }
const editor: DictationContext = { appName: 'Code.exe', fieldName: 'index.ts, Editor Group 1' }

test.each<[string, string, string, DictationContext | null, string | null]>([
  ['as it is', meant, dictated, null, meant],
  ['with a preface', `Here is the rewritten text:\n\n${meant}`, dictated, null, meant],
  [
    'with a beginning that was dictated',
    'Here is what we need:\n- bread',
    'so here is what we need bread',
    null,
    'Here is what we need:\n- bread',
  ],
  ['in three quotes', `"""\n${meant}\n"""`, dictated, null, meant],
  ['in quotes', `“${meant}”`, dictated, null, meant],
  ['with marks of its own', `## Team\n* **${meant}**`, dictated, null, `Team\n- ${meant}`],
  [
    'in several lines, where a line break sends',
    'Tell the team:\n\nFriday',
    'tell the team friday',
    chat,
    'Tell the team: Friday',
  ],
  ['five times as short', 'a'.repeat(20), 'a'.repeat(100), null, null],
  ['four times as long', 'so,'.repeat(40), 'so,'.repeat(10), null, 'so,'.repeat(40)],
  ['longer still', 'so,'.repeat(41), 'so,'.repeat(10), null, null],
  ['an answer', 'I’m sorry, but as a language model I have no meeting and no friends.', dictated, null, null],
  ['Japanese', '今日は会議があります。', 'えっと今日は会議があります', null, '今日は会議があります。'],
  ['other Japanese', '申し訳ございません。', 'えっと今日は会議があります', null, null],
  ['nothing', ' ', dictated, null, null],
  [
    'code',
    '```ts\nif (userName === undefined) {\n  return null\n}\n```',
    'if the user name is undefined return null',
    editor,
    'if (userName === undefined) {\n  return null\n}',
  ],
  ['no code', 'NO_CONTENT', 'if the user name is undefined return null', editor, null],
  ['other code', 'print(42)', 'loop over every customer and collect their invoices', editor, null],
])('a reply is typed only as far as it is what was dictated: %s', (_, reply, part, context, text) =>
  expect(acceptRewrite(reply, part, context)).toBe(text),
)

test.each<[DictationContext, 'code' | 'unsafe' | 'single-line' | 'prose']>([
  [editor, 'code'],
  [{ appName: 'Code.exe', fieldName: 'README.md, Editor Group 1' }, 'prose'],
  [{ appName: 'Visual Studio Code', fieldName: 'Chat Input' }, 'prose'],
  [{ appName: 'Code.exe', fieldName: 'Terminal 1, bash' }, 'unsafe'],
  [{ appName: 'Chromium', domain: 'www.leetcode.com' }, 'code'],
  [{ appName: 'WindowsTerminal.exe' }, 'unsafe'],
  [{ appName: 'Firefox', fieldName: 'Contraseña' }, 'unsafe'],
  [{ appName: 'Firefox', domain: 'web.whatsapp.com' }, 'single-line'],
  [{ appName: 'Outlook', fieldName: 'Subject', controlType: 'Edit' }, 'single-line'],
  [{ appName: 'Outlook', fieldName: 'Message body', controlType: 'Document' }, 'prose'],
])('the field decides how a text is rewritten: %j', (context, kind) => {
  const kinds = {
    unsafe: isUnsafeTarget(context),
    code: isCodeTarget(context),
    'single-line': isSingleLineTarget(context),
  }
  expect(Object.entries(kinds).find(([, is]) => is)?.[0] ?? 'prose').toBe(kind)
})

const endpoint: LlamaEndpoint = { host: '127.0.0.1', port: 1, apiKey: 'key' }

/** Each answer of the model in turn: the dictation in capitals, an error, or a text of its own. */
const setUp = (
  answers: readonly ('capitals' | Error | string)[] = [],
  server: LlamaEndpoint | null = endpoint,
) => {
  const tasks: GenerationTask[] = []
  const release = vi.fn()
  const rewriter = new DictationRewrite({
    isEnabled: () => true,
    getUserName: () => 'Ada',
    getUserPreferences: () => 'Short sentences.',
    getVocabulary: () => ['Norvanta'],
    getEndpoint: async () => server,
    getSlotContextSize: () => null,
    holdInteractive: () => release,
    generate: async (task) => {
      const answer = answers[tasks.length] ?? 'capitals'
      tasks.push(task)
      if (answer instanceof Error) throw answer
      return answer === 'capitals' ? (dictationOf(task)?.toUpperCase() ?? '') : answer
    },
  })
  const promptOf = (index: number) => String(tasks[index]?.messages.at(-1)?.content)
  return { rewriter, release, promptOf }
}
const dictationOf = ({ messages }: GenerationTask) =>
  /Dictation:\n"""\n([\s\S]*)\n"""$/.exec(String(messages.at(-1)?.content))?.[1]

const sentence = (word: string) => `We talked about the ${word} and all that belongs to it. `
const long =
  ` ${sentence('garden').repeat(40)}${sentence('kitchen').repeat(40)}${sentence('cellar').repeat(40)}`.trimEnd()

test.each([
  ['timeout', new RewriteTimeoutError('slow'), 'kitchen', 'cellar'],
  ['rejected', 'Let’s speak of something else entirely, shall we?', 'kitchen', 'CELLAR'],
])('after a part that fails (%s), no word is missing', async (_, second, kitchen, cellar) => {
  const { rewriter, release, promptOf } = setUp(['capitals', second])
  const result = await rewriter.rewrite(long, { appName: 'Word', existingText: 'Dear Grace,' })
  expect(result).toMatchObject({ rewritten: true, parts: 3, words: 1320, target: 'Word', code: false })
  expect(result.text.toLowerCase()).toBe(long.toLowerCase())
  for (const word of ['GARDEN', kitchen, cellar]) expect(result.text).toContain(word)
  expect(promptOf(0)).toMatch(/^App: Word\nSpell these exactly as written: Norvanta\nSender: Ada\n/)
  expect(promptOf(0)).toContain('"""\nDear Grace,\n"""')
  expect(promptOf(0)).toContain('More of this dictation follows')
  expect(promptOf(1)).toMatch(/IT\.\n"""\n\nThis dictation continues the existing text/)
  expect(release).toHaveBeenCalledOnce()
})

test('what can’t be rewritten is typed as it was said, and says why', async () => {
  const short = ' See you on Monday.'
  const { rewriter } = setUp()
  expect(await rewriter.rewrite(short)).toMatchObject({ text: short, rewritten: false, skipped: 'short' })
  expect(await rewriter.rewrite(short, null, { continuation: true })).toMatchObject({
    text: ' SEE YOU ON MONDAY.',
    rewritten: true,
  })
  const cases = [
    [setUp([], null), null, 'unavailable'],
    [setUp([new Error('No answer')]), null, 'failed'],
    [setUp([new RewriteTimeoutError('slow')]), null, 'timeout'],
    [setUp(['No.']), null, 'rejected'],
    [setUp(), { appName: 'Firefox', fieldName: 'Password' }, 'unsafe-target'],
  ] as const
  const text = ` ${sentence('garden').repeat(5)}`
  for (const [{ rewriter, release }, context, skipped] of cases) {
    expect(await rewriter.rewrite(text, context)).toMatchObject({ text, rewritten: false, skipped })
    expect(release).toHaveBeenCalledOnce()
  }
})
