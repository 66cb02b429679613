import { mkdirSync, truncateSync } from 'node:fs'
import { beforeEach, describe, expect, it, test } from 'vitest'
import type { EmailDraftRequest, EmailDraftResult } from '#shared/email'
import type { ContentLedgerItem } from '#shared/workflow'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { draftEmail } from './index.ts'

const home = homeForTests()
let caller: ToolCaller
/** What the mail program was asked for, and what it answers; afterwards it opens everything. */
let opened: EmailDraftRequest[]
let outcomes: EmailDraftResult[]

const letter = (text: string, id = 'g1') =>
  ({ id, kind: 'generated', label: id, text, createdAt: 0 }) as ContentLedgerItem
const startWith = (...earlier: ContentLedgerItem[]) => {
  opened = []
  outcomes = []
  const host = {
    'draft-email': (request: EmailDraftRequest) => {
      opened.push(request)
      return outcomes.shift() ?? { success: true, channel: 'mailto' as const }
    },
    'get-default-app': () => 'Thunderbird',
  }
  caller = new ToolCaller({}, { earlier, host })
  caller.write.mockReturnValue('Subject: “Our trip”\nand more')
}
beforeEach(() => startWith(letter('# Hi **Ann**\n\nSee [the plan](https://example.org/@ann).')))

it('opens what was written as a letter with a subject, for everybody who is named', async () => {
  const answer = await caller.text(draftEmail, {
    to: 'ann@example.org; bob@example.org,',
    cc: 'eve@example.org\nX-Other: 1',
  })
  expect(opened).toEqual([
    {
      draft: {
        to: ['ann@example.org', 'bob@example.org'],
        cc: ['eve@example.org X-Other: 1'],
        bcc: [],
        subject: 'Our trip',
        body: 'Hi Ann\n\nSee the plan (https://example.org/%40ann).',
        attachments: [],
      },
    },
  ])
  expect(answer).toBe('Email draft opened to ann@example.org, bob@example.org, subject "Our trip".')
})

test.each([
  ['g2', 'Second', 'Our trip'],
  ['g7', 'Last', 'g7'],
])('a subject "%s" names a text only if there is one', async (subject, body, expected) => {
  startWith(letter('Second', 'g2'), letter('Last', 'g3'))
  await caller.text(draftEmail, { subject })
  expect(opened[0]?.draft).toMatchObject({ subject: expected, body })
})

test.each(['x'.repeat(121), new Error('fetch failed')])(
  'without a good subject the letter begins one',
  async (answer) => {
    caller.write.mockImplementation(() => {
      if (answer instanceof Error) throw answer
      return answer
    })
    await caller.text(draftEmail)
    expect(opened[0]?.draft.subject).toBe('Hi Ann')
    home.write('trip_to-rome.final.txt', 'x')
    await caller.text(draftEmail, { attachments: ['trip_to-rome.final.txt'] })
    expect(opened[1]?.draft.subject).toBe('trip to rome.final')
  },
)

describe('files', () => {
  it('go along once, and the assistant hears whether they arrived', async () => {
    const path = home.write('notes.txt', 'x')
    outcomes = [{ success: true, attachmentDelivery: 'manual', unfilledFields: ['cc'] }]
    const answer = await caller.text(draftEmail, {
      subject: 'Notes',
      cc: ['a@b.c, d@e.f'],
      attachments: ['notes.txt', path, ''],
    })
    expect(opened[0]?.draft.attachments).toEqual([path])
    expect(answer).toContain(`the files were NOT attached`)
    expect(answer).toContain(`into the draft: ${path}. The mail app could not prefill`)
    expect(answer).toMatch(/add: CC a@b\.c, d@e\.f\.$/)
  })

  it('are never others than those that were named, nor more than a mail may hold', async () => {
    home.write('report.txt', 'x')
    mkdirSync(home.at('Letters'))
    for (const name of ['one.bin', 'two.bin']) truncateSync(home.write(name), 13 * 1024 * 1024)
    const ask = (...attachments: string[]) => caller.text(draftEmail, { attachments })
    expect(await ask('reprot.txt')).toBe(
      `Error (draft_email): "reprot.txt" was not found. Did you mean one of these?\n- ${home.at('report.txt')}`,
    )
    expect(await ask('Letters')).toMatch(/is a folder\. Attach the files inside it\.$/)
    expect(await ask('one.bin', 'two.bin')).toContain('total 26.0 MB, over the 25.0 MB')
    expect(await ask('~/.ssh/id_rsa')).toContain('Access denied')
    expect(opened).toEqual([])
  })
})

describe('a letter that is too long for a link', () => {
  const tooLong: EmailDraftResult = { success: false, code: 'BODY_TOO_LONG_FOR_MAILTO' }

  it.each([
    ['English', 'a word, ', 1500],
    // Each of these takes nine characters of a link.
    ['Chinese', '一个词', 160],
  ])('is shortened until it fits, in %s too', async (_language, words, fitting) => {
    startWith(letter(words.repeat(600)))
    outcomes = [tooLong]
    const answers = [words.repeat(700), words.repeat(1000).slice(0, fitting / 2)]
    caller.write.mockImplementation(() => answers.shift() ?? '')
    const answer = await caller.text(draftEmail, { subject: 'Words' })
    expect(opened[1]).toMatchObject({ mailtoOnly: true, draft: { subject: 'Words' } })
    expect(encodeURIComponent(opened[1]?.draft.body ?? '').length).toBeLessThanOrEqual(1500)
    expect(caller.notes.at(-1)?.produced?.label).toBe('Shortened email body')
    expect(answer).toMatch(/tell the user this is a shortened version\.$/)
  })

  it('is not opened cut off, and not tried for ever', async () => {
    startWith(letter('a word, '.repeat(600)))
    outcomes = [tooLong]
    caller.write.mockImplementation(({ prompt = '' }) => prompt)
    expect(await caller.text(draftEmail, { subject: 'Words' })).toMatch(/Could not shorten the email body/)
    expect([opened.length, caller.write.mock.calls.length]).toEqual([1, 2])
    outcomes = [tooLong]
    caller.write.mockImplementation(() => {
      throw new Error('fetch failed')
    })
    expect(await caller.text(draftEmail, { subject: 'Words' })).toMatch(
      /limit 1500\) and the AI model is not available/,
    )
  })
})

it('says what is missing, and who forbids it', async () => {
  startWith()
  expect(await caller.text(draftEmail)).toContain('No content available to include in the email body')
  startWith(letter('Hi'))
  outcomes = [{ success: false }]
  expect(await caller.text(draftEmail)).toBe('Error (draft_email): The mail app did not open the draft.')
  caller.settings = {
    ...caller.settings,
    automationRules: [{ ruleType: 'Block', appOrDomainName: 'Thunderbird', rulePrompt: '' }],
  } as never
  expect(await caller.call(draftEmail)).toMatchObject({ status: 'executing-org-block' })
})
