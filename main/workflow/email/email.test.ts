import { readFileSync, statSync } from 'node:fs'
import { basename } from 'node:path'
import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import type { AccessibilityElement } from '#shared/accessibility'
import type { EmailDraft } from '#shared/email'
import { lacksUnix } from '#shared/lib/testing'
import { EmailDraftService } from './email-draft-service.ts'
import { buildMailtoUrl, mailtoBodyFits } from './mailto.ts'
import type { EmailParts } from './parts.ts'

const empty: EmailDraft = {
  to: ['ann@example.org'],
  cc: [],
  bcc: [],
  subject: '',
  body: 'Hi',
  attachments: [],
}
const long = 'a '.repeat(1000)
const files = ['/home/ann/notes.txt', '/home/ann/more.txt', '/tmp/last.txt']

let clock: FakeClock
/** What happened, in a word each. */
let done: string[]
let links: string[]
let started: { program: string; args: readonly string[]; draft: EmailDraft | null; mode: number }[]
/** What each program prints, and how it ends; those that are missing run on in silence. */
let programs: { prints?: string; ends?: number }[]
let focused: Partial<AccessibilityElement> | null
let parts: EmailParts

const body = { appName: 'Outlook', controlType: 'Document', name: 'Message', runtimeIds: [2] }
const inbox = { appName: 'Outlook', controlType: 'List', name: 'Inbox', runtimeIds: [1] }

beforeEach(() => {
  clock = new FakeClock()
  done = []
  links = []
  started = []
  programs = []
  focused = null
  parts = {
    platform: 'win32',
    systemRoot: 'D:\\Windows',
    mapiScript: 'mapi-send-mail.ps1',
    app: {
      getApplicationInfoForProtocol: async () => ({
        name: 'Outlook',
        path: 'C:\\olk.exe',
        icon: null as never,
      }),
    },
    shell: {
      openExternal: async (url) => void links.push(url),
      openPath: async (path) => {
        done.push(`start ${path}`)
        return ''
      },
      showItemInFolder: (path) => void done.push(`show ${path}`),
    },
    clipboard: {
      pasteFilesPreservingClipboard: async (paths, paste) => {
        done.push(`paste ${paths.length}`)
        return paste()
      },
    },
    pressPaste: async () => true,
    captureFocusedElement: async () => focused as AccessibilityElement | null,
    findMailProgramName: async () => null,
    runTool: async () => '',
    startProgram: (program, args, { onOutput, onEnd }) => {
      const file = args.find((arg) => basename(arg) === 'draft.json')
      const draft = file ? (JSON.parse(readFileSync(file, 'utf8')) as EmailDraft) : null
      started.push({ program, args, draft, mode: file ? statSync(file).mode & 0o777 : 0 })
      const { prints, ends } = programs.shift() ?? {}
      setImmediate(() => {
        if (prints) onOutput(`${prints}\n`)
        if (ends !== undefined) onEnd({ code: ends, errors: 'It broke.' })
      })
      return () => {
        done.push('kill')
        onEnd({ code: null, errors: '' })
      }
    },
    clock,
  }
})

const open = async (
  draft: Partial<EmailDraft>,
  more: Partial<EmailParts> & { mailtoOnly?: boolean } = {},
) => {
  const { mailtoOnly = false, ...changed } = more
  const service = new EmailDraftService({ ...parts, ...changed })
  const request = { draft: { ...empty, ...draft }, mailtoOnly }
  const opening = service.openEmailDraft(request, new AbortController().signal)
  let isOver = false
  void opening.finally(() => {
    isOver = true
  })
  await vi.waitUntil(
    async () => {
      await clock.pass(400)
      return isOver
    },
    { interval: 1, timeout: 30_000 },
  )
  return opening
}

describe('a link', () => {
  test.each<[Partial<EmailDraft>, string]>([
    [{ to: ['ann', 'bob'], body: 'Hi there' }, 'mailto:ann,bob?body=Hi%20there'],
    [{ to: [], subject: 'Q&A', cc: ['c'], bcc: ['d', 'e'] }, 'mailto:?subject=Q%26A&body=Hi&cc=c&bcc=d,e'],
    [{ to: ['a?attach=/etc/passwd'] }, 'mailto:a%3Fattach%3D%2Fetc%2Fpasswd?body=Hi'],
  ])('of %o is %s', (draft, link) => expect(buildMailtoUrl({ ...empty, ...draft })).toBe(link))

  test.each([
    ['a'.repeat(1500), true],
    ['a'.repeat(1501), false],
    [' '.repeat(500), true],
  ])('holds so much', (text, fits) => expect(mailtoBodyFits(text)).toBe(fits))

  it('opens a short letter, and a longer one when there is no other way', async () => {
    expect(await open({})).toEqual({ success: true, channel: 'mailto' })
    expect(await open({ body: long }, { mailtoOnly: true })).toEqual({ success: true, channel: 'mailto' })
    expect([links.length, started.length]).toEqual([2, 0])
  })
})

describe('Windows', () => {
  it('opens the draft by a script, which gets it as a file of the person alone', async () => {
    programs = [{ prints: '{"status":"needs-x86"}' }, { prints: '{"status":"sending"}\n{"status":"opened"}' }]
    const draft = { body: 'Hi"; calc.exe', attachments: files }
    expect(await open(draft)).toEqual({ success: true, channel: 'mapi', attachmentDelivery: 'attached' })
    expect(started.map(({ program }) => program.split('\\')[2])).toEqual(['System32', 'SysWOW64'])
    expect(started[0]).toMatchObject({
      draft: { ...empty, ...draft },
      ...(!lacksUnix() && { mode: 0o600 }),
    })
    expect(started[0]?.args.join(' ')).toContain('-File mapi-send-mail.ps1 -DraftPath ')
    expect(started[0]?.args.join(' ')).not.toContain('calc.exe')
  })

  test.each([
    [{ prints: '{"status":"sending"}' }, { success: true, channel: 'mapi' }],
    [{}, { success: false, code: 'BODY_TOO_LONG_FOR_MAILTO' }],
    [{ ends: 1 }, { success: false, code: 'BODY_TOO_LONG_FOR_MAILTO' }],
    [
      { prints: 'Warning\n{"status":"unavailable","reason":"None"}', ends: 0 },
      { success: false, code: 'BODY_TOO_LONG_FOR_MAILTO' },
    ],
  ])('a script that does %o gives %o', async (program, result) => {
    programs = [program]
    expect(await open({ body: long })).toEqual(result)
  })

  test.each([
    ['', ['kill'], false],
    ['{"status":"sending"}', [], true],
  ])(
    'a run that is stopped opens no draft, but leaves one that may be open: %j',
    async (prints, after, isOpen) => {
      programs = [{ prints }]
      const control = new AbortController()
      const opening = new EmailDraftService(parts).openEmailDraft(
        { draft: { ...empty, body: long } },
        control.signal,
      )
      await vi.waitUntil(() => started.length > 0, { interval: 1, timeout: 30_000 })
      await new Promise(setImmediate)
      control.abort()
      await clock.pass(10_000)
      expect([(await opening).success, done, links]).toEqual([isOpen, after, []])
    },
  )

  it('pastes files into a program that opens links only, once the new draft has the keyboard', async () => {
    programs = [{ prints: '{"status":"unavailable"}' }]
    focused = inbox
    const openExternal = async () => void clock.after(2000, () => (focused = body))
    const result = await open({ attachments: files }, { shell: { ...parts.shell, openExternal } })
    expect(result).toEqual({ success: true, channel: 'mailto', attachmentDelivery: 'pasted' })
    expect(done).toEqual(['paste 3'])
  })

  it('pastes no files where the person has gone meanwhile', async () => {
    focused = inbox
    const pasteFilesPreservingClipboard = async <Result>(_: unknown, paste: () => Promise<Result>) => {
      focused = { appName: 'Slack', controlType: 'Edit', runtimeIds: [3] }
      return paste()
    }
    const pressPaste = vi.fn(async () => true)
    const openExternal = async () => void clock.after(2000, () => (focused = body))
    const changed = { pressPaste, clipboard: { pasteFilesPreservingClipboard } }
    const shell = { ...parts.shell, openExternal }
    programs = [{ prints: '{"status":"unavailable"}' }]
    expect(await open({ attachments: files }, { ...changed, shell })).toMatchObject({
      attachmentDelivery: 'manual',
    })
    expect(pressPaste).not.toHaveBeenCalled()
  })

  it('shows the folders of files that can’t be pasted', async () => {
    programs = [{ prints: '{"status":"unavailable"}' }]
    focused = inbox
    expect(await open({ attachments: files })).toMatchObject({ attachmentDelivery: 'manual' })
    expect(done).toEqual([`show ${files[0]}`, `show ${files[2]}`])
  })
})

describe('macOS', () => {
  const mac = (
    name: string,
    processes = `/Applications/${name}.app/Contents/MacOS/${name}\n`,
    schemes = ['mailto'],
  ) => ({
    platform: 'darwin' as const,
    app: {
      getApplicationInfoForProtocol: async () => ({
        name,
        path: `/Applications/${name}.app`,
        icon: null as never,
      }),
    },
    runTool: async (program: string) =>
      program === '/bin/ps' ? processes : JSON.stringify([{ CFBundleURLSchemes: schemes }]),
  })

  it('has its own mail program take the files along', async () => {
    programs = [{ prints: '{"status":"opened"}', ends: 0 }]
    expect(await open({ attachments: files, cc: ['c'] }, mac('Mail'))).toEqual({
      success: true,
      channel: 'share-service',
      attachmentDelivery: 'attached',
      unfilledFields: ['cc'],
    })
    expect(started[0]?.program).toBe('/usr/bin/osascript')
  })

  it('starts the program first, and pastes the files elsewhere', async () => {
    programs = [{ prints: '{"status":"timeout"}', ends: 0 }]
    focused = { appName: 'Spark Desktop', controlType: 'AXTextArea', runtimeIds: [1] }
    let looks = 0
    const captureFocusedElement = async () =>
      ({ ...focused, runtimeIds: [++looks > 2 ? 2 : 1] }) as AccessibilityElement
    const result = await open(
      { attachments: files, body: long },
      { ...mac('Spark', ''), captureFocusedElement },
    )
    expect(result).toMatchObject({ channel: 'share-service', attachmentDelivery: 'pasted' })
    expect(done).toEqual(['start /Applications/Spark.app', 'paste 3'])
    expect(started[0]?.draft?.attachments).toEqual([])
  })

  it('pastes nothing into a browser', async () => {
    focused = { ...body, appName: 'Chrome' }
    const browser = mac('Chrome', undefined, ['http', 'https'])
    expect(await open({ attachments: files }, browser)).toMatchObject({ attachmentDelivery: 'manual' })
    expect(done).not.toContain('paste 3')
  })
})

describe('Linux', () => {
  const linux = { platform: 'linux' as const }

  it('hands texts over as a link, so that none becomes an option', async () => {
    programs = [{ ends: 0 }]
    const draft = { to: ['--attach'], cc: ['c'], subject: 'C:\\new', attachments: ['/a b.txt'] }
    expect(await open(draft, linux)).toEqual({
      success: true,
      channel: 'xdg-email',
      attachmentDelivery: 'handed-off',
    })
    const link = 'mailto:--attach?subject=C%3A%5Cnew&body=Hi'
    expect(started[0]?.args).toEqual(['--utf8', '--cc', 'c', '--attach', '/a b.txt', link])
  })

  test.each([
    [{}, 'xdg-email'],
    [{ ends: 4 }, 'mailto'],
  ])('a program that does %o opens it by %s', async (program, channel) => {
    programs = [program]
    expect(await open({ attachments: files }, linux)).toMatchObject({ success: true, channel })
  })
})
