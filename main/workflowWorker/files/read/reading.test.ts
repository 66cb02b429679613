import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { sep } from 'node:path'
import { beforeEach, describe, expect, it, test } from 'vitest'
import { runTool } from '#main/node'
import { lacksUnix, workedMs } from '#shared/lib/testing'
import { homeForTests } from '../../testing/home.ts'
import { ToolCaller } from '../../testing/tool-caller.ts'
import { writeUserFile } from '../write/write-user-file.ts'
import { getFileInfo } from './get-file-info.ts'
import { listDirectory } from './list-directory.ts'
import { readUserFile } from './read-user-file.ts'
import { searchFiles } from './search-files.ts'
import { searchInFiles } from './search-in-files.ts'

const home = homeForTests()
let caller: ToolCaller
beforeEach(() => {
  caller = new ToolCaller({ dataFolder: home.at('.config/Norvanta') })
})

describe('reading a file', () => {
  it('keeps what it read under an id, and says so the second time', async () => {
    const path = home.write('five.txt', 'one\ntwo\nthree\nfour\nfive')
    expect(await caller.text(readUserFile, { filePath: 'five.txt' })).toBe(
      `----- s1: ${path} -----\none\ntwo\nthree\nfour\nfive\n----- END -----`,
    )
    expect(await caller.text(readUserFile, { filePath: 'five.txt' })).toContain('saved as "s1"')
    const some = await caller.text(readUserFile, { filePath: '~/five.txt', offset: '3', limit: 2 })
    expect(some).toContain('only the lines that were asked for -----\nthree\nfour\n-----')
    home.write('five.txt', 'changed')
    expect(await caller.text(readUserFile, { filePath: 'five.txt' })).toContain('changed')
    expect(caller.notes.at(-2)?.saved).toMatchObject([{ id: 's2', text: 'three\nfour', url: path }])
  })

  it('shows the beginning of a long text', async () => {
    home.write('long.txt', 'x'.repeat(20_000))
    const answer = await caller.text(readUserFile, { filePath: 'long.txt' })
    expect(answer.length).toBeLessThan(6000)
    expect(answer).toContain('(characters 1 to 5400 of 20000)')
    expect(answer).toContain('get_stored_content with contentRef "s1" and from=5400')
  })

  it('keeps all of it for what is made of it, or says that it has only a part', async () => {
    const novel = 'Once upon a time. '.repeat(50_000)
    home.write('novel.txt', novel)
    await caller.text(readUserFile, { filePath: 'novel.txt' })
    await caller.text(writeUserFile, { filePath: home.at('copy.txt'), contentRef: 's1' })
    expect(readFileSync(home.at('copy.txt'), 'utf8') === novel).toBe(true)
    const host = { 'run-document-job': () => ({ markdown: 'x'.repeat(3_000_000), warnings: [] }) as never }
    const other = new ToolCaller({ dataFolder: home.at('.config/Norvanta') }, { host })
    home.write('numbers.xlsx', 'x')
    expect(await other.text(readUserFile, { filePath: 'numbers.xlsx' })).toContain(
      'ONLY THE FIRST PART of 3000000 characters',
    )
  })

  test.each<[asked: string, note: boolean]>([
    ['q3 report.txt', true],
    ['q3-reprot.txt', true],
    ['Q3 Report', true],
    ['documents/Q3 Report.txt', true],
    ['Documents/Q3 Report.txt', false],
  ])('finds the file that "%s" means', async (asked, isNoted) => {
    home.write('Documents/Q3 Report.txt', 'numbers')
    const path = home.write('Q3 Report.txt', 'numbers')
    const answer = await caller.text(readUserFile, { filePath: asked })
    expect(answer).toContain('numbers')
    // On most systems other than Linux a name in other letters is the file's own.
    const isInterpreted = isNoted && !existsSync(home.at(asked))
    expect(answer.startsWith('Note: interpreted')).toBe(isInterpreted)
    if (isInterpreted && !asked.includes('/')) expect(answer).toContain(`"${asked}" as "${path}"`)
  })

  it('finds a bare name among the new files, and suggests others', async () => {
    home.write('Norvanta-Work/new.txt', 'here')
    expect(await caller.text(readUserFile, { filePath: 'new.txt' })).toContain('here')
    home.write('Meeting minutes and other things.txt')
    expect(await caller.text(readUserFile, { filePath: 'xyz/qqq.txt' })).toBe(
      'Error (read_user_file): "xyz/qqq.txt" was not found. It may be in another folder: look for it with search_files.',
    )
  })

  test.each<[name: string, content: string | Uint8Array, answer: string]>([
    ['utf16.txt', Buffer.from('\ufeffgrün', 'utf16le'), 'grün'],
    ['old.txt', Buffer.from('grün', 'latin1'), 'grün'],
    ['empty.txt', '', 'is empty.)'],
    ['program', Buffer.from([1, 2, 0, 3]), 'is not a text file'],
    ['report.odt', 'text', 'is a Word document'],
    ['talk.MP3', 'text', 'is an audio or video file'],
    ['huge.txt', Buffer.alloc(2_000_001, 'a'), 'too large to read'],
    ['folder/a', '', 'is a directory'],
  ])('%s', async (name, content, expected) => {
    home.write(name, content)
    expect(await caller.text(readUserFile, { filePath: name.replace(/\/.*/, '') })).toContain(expected)
  })

  it.skipIf(lacksUnix())('never waits for a pipe or a device', async () => {
    await runTool('mkfifo', [home.at('pipe')])
    expect(await caller.text(readUserFile, { filePath: 'pipe' })).toContain('is not a file')
    expect(await caller.text(readUserFile, { filePath: '/dev/zero' })).toContain('Access denied')
  })
})

describe('listing a folder', () => {
  it('shows what is in it, down to the depth that is wanted', async () => {
    home.write('b.txt', '12345')
    home.write('a/deep/file')
    home.write('a/.hidden/file')
    home.write('a/node_modules/x')
    const lines = (await caller.text(listDirectory, {})).split('\n')
    expect(lines).toEqual([`Contents of ${home.path}:`, '[dir] a/', '      b.txt (5 bytes)'])
    const all = await caller.text(listDirectory, { recursive: 'true', maxDepth: 20 })
    expect(all.replaceAll(sep, '/').split('\n').slice(1)).toEqual([
      '[dir] a/',
      '[dir] a/.hidden/',
      '[dir] a/deep/',
      '      a/deep/file (0 bytes)',
      '[dir] a/node_modules/',
      '      b.txt (5 bytes)',
    ])
  })

  it('says how many entries it left out', async () => {
    for (let index = 0; index < 250; index++) home.write(`many/${index}`)
    const answer = await caller.text(listDirectory, { dirPath: 'many' })
    expect(answer.split('\n').at(-1)).toBe('... and 50 more entries (truncated).')
  })

  it('tells an empty folder from a file and from one that is missing', async () => {
    mkdirSync(home.at('empty'))
    home.write('file')
    const answers = ['empty', 'file', 'qqq'].map((dirPath) => caller.text(listDirectory, { dirPath }))
    expect(await Promise.all(answers)).toEqual([
      `(Directory "${home.at('empty')}" is empty.)`,
      `Error: "${home.at('file')}" is not a directory. Use read_user_file or get_file_info instead.`,
      'Error (list_directory): "qqq" was not found. It may be in another folder: look for it with search_files.',
    ])
  })
})

describe('searching', () => {
  beforeEach(() => {
    home.write('notes/a.md', 'first\nThe BUDGET is a.b\n')
    home.write('notes/b.txt', 'axb budget')
    home.write('.secrets/key.txt', 'budget')
    home.write('notes/picture.png', 'budget')
  })

  test.each<[args: Record<string, unknown>, lines: string[]]>([
    [{ pattern: 'budget' }, ['notes/a.md:2: The BUDGET is a.b', 'notes/b.txt:1: axb budget']],
    [{ pattern: 'a.b' }, ['notes/a.md:2: The BUDGET is a.b']],
    [{ pattern: '^a.b', isRegex: 'true' }, ['notes/b.txt:1: axb budget']],
    [{ pattern: 'budget', glob: '**/*.{md,html}' }, ['notes/a.md:2: The BUDGET is a.b']],
  ])('finds lines: %j', async (args, lines) => {
    const answer = await caller.text(searchInFiles, args)
    expect(answer.split('\n').slice(1)).toEqual(lines.map((line) => home.at(line)))
  })

  test.each(['(a+)+$', 'a?'.repeat(50) + 'a'.repeat(50), '((a{1,1000}){1,1000}){1,1000}'])(
    'is not held up by %s',
    async (pattern) => {
      home.write('trap.txt', `${'a'.repeat(49)}!`)
      const start = workedMs()
      expect(await caller.text(searchInFiles, { pattern, isRegex: true })).toMatch(
        /^No matches|^Error: Invalid/,
      )
      expect(workedMs() - start).toBeLessThan(10_000)
    },
  )

  it('finds lines of one file, however large', async () => {
    const lines = Array.from({ length: 400_000 }, (_, index) => `${index}: nothing happened in this minute`)
    lines[399_998] = 'an error, grün'
    home.write('day.log', lines.join('\n'))
    const path = home.at('day.log')
    expect(await caller.text(readUserFile, { filePath: path })).toContain('Use search_in_files')
    const found = await caller.text(searchInFiles, { directory: path, pattern: 'ERROR' })
    expect(found.split('\n')).toEqual(['Found 1 match(es) for "ERROR":', `${path}:399999: an error, grün`])
    expect(await caller.text(searchInFiles, { directory: path, pattern: 'x' })).toContain('No matches')
  })

  test.each(['le', 'be'])(
    'finds every line of a file with two bytes for each character: %s',
    async (order) => {
      // The last line has the bytes of a line break across two characters.
      const text = `\ufefferror\n${'nothing\n'.repeat(100_000)}error\nan error \u0a0a\u0100\u000b\u0a00`
      const bytes = Buffer.from(text, 'utf16le')
      const path = home.write('wide.log', order === 'le' ? bytes : bytes.swap16())
      const found = await caller.text(searchInFiles, { directory: path, pattern: 'error' })
      expect(found.split('\n').map((line) => /^.*:(\d+):/.exec(line)?.[1])).toEqual([
        undefined,
        '1',
        '100002',
        '100003',
      ])
    },
  )

  it('answers to broken patterns', async () => {
    expect(await caller.text(searchInFiles, { pattern: '(', isRegex: true })).toBe(
      'Error: Invalid regular expression "(".',
    )
    const stars = { pattern: 'budget', glob: `${'*a'.repeat(100)}{${'{a,b}'.repeat(30)}b` }
    expect(await caller.text(searchInFiles, stars)).toContain('No matches')
  })

  it('finds files by a part of their name, the best first', async () => {
    home.write('deep/er/Budget 2026.csv')
    home.write('budget')
    const found = await caller.text(searchFiles, { query: 'budget' })
    expect(found.split('\n').slice(1)).toEqual([home.at('budget'), home.at('deep/er/Budget 2026.csv')])
    expect(await caller.text(searchFiles, { query: '*.md', directory: 'notes' })).toContain(
      home.at('notes/a.md'),
    )
    expect(await caller.text(searchFiles, { query: 'key' })).toContain('No file or folder named "key"')
  })

  it('says when there was too much to look at all of it', async () => {
    for (let index = 0; index <= 2000; index++) home.write(`many/${index}`)
    const search = (directory: string) => caller.text(searchInFiles, { pattern: 'nowhere', directory })
    expect(await search('many')).toMatch(
      /scanned 2000 files\)\.\n.*Search in a smaller folder for the rest\.\)$/,
    )
    expect(await search('notes')).toMatch(/files\)\.$/)
  })

  it('ends with the run', async () => {
    caller.control.abort(new Error('Workflow stopped by user'))
    await expect(caller.call(searchInFiles, { pattern: 'budget' })).rejects.toThrow('stopped by user')
  })
})

it('tells what a file is', async () => {
  home.write('a.txt', '12345')
  expect(await caller.text(getFileInfo, { path: 'A.txt' })).toMatch(
    /^Note: interpreted .*\n.*a\.txt\nType: file\nSize: 5 bytes\nCreated: \d{4}-\d\d-\d\d \d\d:\d\d\nModified: /,
  )
})
