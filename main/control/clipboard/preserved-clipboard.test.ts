import type { ClipboardItem } from 'electron'
import { beforeEach, expect, it, vi } from 'vitest'
import { passTime } from '#main/model-runtime/testing'
import { FakeClock } from '#main/shell/testing'
import { PreservedClipboard } from './preserved-clipboard.ts'

type Formats = Record<string, string | Blob>

/** A clipboard as programs see it: one item, whose content is gone once somebody else writes. */
let content: Formats
let clock: FakeClock
const clipboard = {
  has: async (type: string) => type in content,
  async read() {
    const source = content
    const types = Object.keys(source)
    if (types.length === 0) return []
    const getType = async (type: string) => {
      if (content !== source) throw new Error('It holds something else now')
      return new Blob([source[type] ?? ''])
    }
    return [{ types, getType }] as unknown as ClipboardItem[]
  },
  async write([item]: readonly ClipboardItem[]) {
    content = (item as unknown as { formats: Formats }).formats
  },
  readText: async () => String(content['text/plain'] ?? ''),
  async writeText(text: string) {
    content = { 'text/plain': text }
  },
  clear() {
    content = {}
  },
}
class Item {
  constructor(readonly formats: Formats) {}
}
const tools = vi.fn(async (_program: string, _args: readonly string[], _limit?: number, _env?: object) => '')
const make = (platform: NodeJS.Platform = 'win32') =>
  new PreservedClipboard({
    clipboard,
    ClipboardItem: Item as unknown as typeof ClipboardItem,
    runTool: tools,
    process: { platform, env: {} },
    clock,
  })
const textsOf = async () =>
  Object.fromEntries(
    await Promise.all(
      Object.entries(content).map(async ([type, data]) => [type, await new Blob([data]).text()]),
    ),
  )
/** Lets the programs have the time that they get to read what is pasted. */
const finish = <Result>(paste: Promise<Result>): Promise<Result> => passTime(clock, paste)

beforeEach(() => {
  clock = new FakeClock()
  content = { 'text/html': '<b>mine</b>', 'text/plain': 'mine', 'chromium/x-internal-token': '1' }
  tools.mockReset()
})

it('pastes, and leaves all formats of what was there', async () => {
  const pasted: string[] = []
  const paste = make().pastePreservingClipboard('Dear Ada', async () => {
    pasted.push(await clipboard.readText())
    return 'done'
  })
  expect(await finish(paste)).toBe('done')
  expect(pasted).toEqual(['Dear Ada'])
  expect(await textsOf()).toEqual({ 'text/html': '<b>mine</b>', 'text/plain': 'mine' })
})

it('marks a text as nothing to be listed, and a copied password keeps the marks that it had', async () => {
  const mark = 'electron application/osclipboard;format="ExcludeClipboardContentFromMonitorProcessing"'
  content = { 'text/plain': 'secret', [mark]: '1' }
  const pasted: Formats[] = []
  await finish(make().pastePreservingClipboard('Dear Ada,\nhello', async () => pasted.push(content)))
  expect(pasted).toEqual([
    expect.objectContaining({ 'text/plain': 'Dear Ada,\r\nhello', [mark]: expect.any(Blob) }),
  ])
  expect(Object.keys(content)).toEqual(['text/plain', mark])
})

it('leaves an empty clipboard empty, and alone what somebody copied meanwhile', async () => {
  content = {}
  await finish(make().pastePreservingClipboard('x', async () => true))
  expect(content).toEqual({})
  await finish(make().pastePreservingClipboard('x', () => clipboard.writeText('newer')))
  expect(await textsOf()).toEqual({ 'text/plain': 'newer' })
})

it('leaves alone what somebody copied from where it was pasted, though it is the same text', async () => {
  await finish(make().pastePreservingClipboard('x', () => clipboard.writeText('x')))
  expect(await textsOf()).toEqual({ 'text/plain': 'x' })
})

it('gives back what was there also when another program has the clipboard open just then', async () => {
  const paste = async () => {
    vi.spyOn(clipboard, 'write').mockRejectedValueOnce('busy').mockRejectedValueOnce('busy')
    return 'done'
  }
  expect(await finish(make().pastePreservingClipboard('Dear Ada', paste))).toBe('done')
  expect((await textsOf())['text/plain']).toBe('mine')
})

it('a paste that fails restores at once', async () => {
  const paste = make().pastePreservingClipboard('x', () => Promise.reject(new Error('No keys')))
  await expect(paste).rejects.toThrow('No keys')
  expect((await textsOf())['text/plain']).toBe('mine')
})

it('two pastes at once leave what was there before both', async () => {
  const shared = make()
  const pasted: string[] = []
  const paste = async () => void pasted.push(await clipboard.readText())
  const both = Promise.all(['one', 'two'].map((text) => shared.pastePreservingClipboard(text, paste)))
  await finish(both)
  expect(pasted).toEqual(['one', 'two'])
  expect((await textsOf())['text/plain']).toBe('mine')
})

it.each<[string, () => Promise<unknown>, string, boolean]>([
  ['another text', () => clipboard.writeText('selected'), 'selected', true],
  ['the same text', () => clipboard.writeText('mine'), 'mine', true],
  ['nothing', async () => false, 'mine', false],
])(
  'a program that copies %s for us takes nothing from what the person had copied',
  async (_, copy, ...copied) => {
    const before = await textsOf()
    const [text, isSelected] = copied
    expect(await finish(make().copyPreservingClipboard(copy))).toEqual({ text, isSelected })
    expect(await textsOf()).toMatchObject({ 'text/html': before['text/html'], 'text/plain': 'mine' })
  },
)

it.each<[string, Formats]>([
  ['files', { 'text/uri-list': 'file:///C:/plan.txt', 'text/plain': 'plan.txt', 'cells of a program': '1' }],
  ['a picture', { 'image/png': 'dots', 'layers of a program': '1' }],
])('%s that somebody has copied stay theirs, whatever is selected', async (_what, copied) => {
  content = copied
  await finish(make().copyPreservingClipboard(async () => false))
  expect(content).toBe(copied)
  const before = await textsOf()
  const others: readonly Formats[] = [
    { 'text/uri-list': 'file:///C:/other.txt' },
    { 'image/png': 'more' },
    { 'text/plain': 'a word' },
  ]
  for (const other of others) {
    const copyOther = async () => {
      content = other
    }
    await finish(make().copyPreservingClipboard(copyOther))
    expect(await textsOf()).toEqual(before)
  }
})

it('files reach Windows in the environment, never inside a command', async () => {
  const path = "C:\\it's; rm.txt"
  tools.mockResolvedValueOnce('').mockResolvedValueOnce(`${path}\r\n`)
  await finish(make().pasteFilesPreservingClipboard([path], async () => true))
  const [[program, args, , env] = []] = tools.mock.calls
  expect(program).toMatch(/WindowsPowerShell.+powershell\.exe$/)
  expect(args?.join()).not.toContain('rm.txt')
  expect(env).toEqual({ NORVANTA_CLIPBOARD_FILES: path })
  expect((await textsOf())['text/plain']).toBe('mine')
})

it('files that macOS refuses are pasted nowhere, and what it emptied comes back', async () => {
  const paste = vi.fn()
  tools.mockImplementationOnce(async () => {
    clipboard.clear()
    throw new Error('The files could not be put on the clipboard.')
  })
  await expect(make('darwin').pasteFilesPreservingClipboard(['/a.txt'], paste)).rejects.toThrow('could not')
  expect(paste).not.toHaveBeenCalled()
  expect((await textsOf())['text/plain']).toBe('mine')
})

it.each<[NodeJS.Platform, string, string[]]>([
  [
    'win32',
    'file:///C:/Users/a%20b/x.txt\r\n# note\r\n\r\nfile:///C:/Users/a%20b/x.txt',
    ['C:\\Users\\a b\\x.txt'],
  ],
  ['win32', 'file://server/share/x', ['\\\\server\\share\\x']],
  [
    'darwin',
    'FILE:///Users/a/x.txt\nhttps://example.com/?q=%20',
    ['/Users/a/x.txt', 'https://example.com/?q=%20'],
  ],
  ['darwin', 'file:///%E0%A4%A', []],
])('%s: copied files are read from %j', async (platform, list, paths) => {
  content = { 'text/uri-list': list }
  expect(await make(platform).readClipboardFilePaths()).toEqual(paths)
})
