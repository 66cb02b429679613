import { execFileSync } from 'node:child_process'
import {
  chmodSync,
  existsSync,
  lstatSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statSync,
  symlinkSync,
} from 'node:fs'
import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import { lacksUnix } from '#shared/lib/testing'
import { homeForTests } from '../../testing/home.ts'
import { ToolCaller } from '../../testing/tool-caller.ts'
import { appendToFile } from './append-to-file.ts'
import { editUserFile } from './edit-user-file.ts'
import { copyPath, createDirectory, deletePath, movePath } from './entries.ts'
import { openPath } from './open-path.ts'
import { writeUserFile } from './write-user-file.ts'

const home = homeForTests()
const contentOf = (name: string): string => readFileSync(home.at(name), 'utf8')
let caller: ToolCaller
beforeEach(() => {
  caller = new ToolCaller({})
})

const systemFile =
  process.platform === 'win32' ? 'C:\\Windows\\System32\\drivers\\etc\\hosts' : '/etc/hostname'

describe('writing a file', () => {
  it('puts a bare name into the folder for new files', async () => {
    const path = home.at('Norvanta-Work/notes.txt')
    expect(await caller.text(writeUserFile, { filePath: 'notes.txt', content: 'grün\n' })).toBe(
      `Created "${path}" (5 characters).`,
    )
    expect(contentOf('Norvanta-Work/notes.txt')).toBe('grün\n')
    expect(caller.notes[0]?.producedFilePath).toBe(path)
  })

  it.skipIf(lacksUnix())('replaces one only when it is told to, with its rights and links', async () => {
    home.write('real/script.sh', 'old')
    chmodSync(home.at('real/script.sh'), 0o750)
    symlinkSync(home.at('real/script.sh'), home.at('link.sh'))
    const write = { filePath: '~/link.sh', content: 'new' }
    expect(await caller.text(writeUserFile, write)).toContain('already exists. Set overwrite="true"')
    expect(contentOf('link.sh')).toBe('old')
    expect(await caller.text(writeUserFile, { ...write, overwrite: 'true' })).toMatch(/^Overwrote/)
    expect([contentOf('real/script.sh'), statSync(home.at('real/script.sh')).mode & 0o777]).toEqual([
      'new',
      0o750,
    ])
    expect([lstatSync(home.at('link.sh')).isSymbolicLink(), readdirSync(home.at('real'))]).toEqual([
      true,
      ['script.sh'],
    ])
  })

  it('writes what was saved before when it gets no text', async () => {
    caller = new ToolCaller(
      {},
      { earlier: [{ id: 's3', kind: 'observed', label: '', text: 'saved', createdAt: 0 }] },
    )
    await caller.text(writeUserFile, { filePath: 'a.txt', content: 'other', contentRef: 's3' })
    await caller.text(writeUserFile, { filePath: 'b.txt' })
    expect([contentOf('Norvanta-Work/a.txt'), contentOf('Norvanta-Work/b.txt')]).toEqual(['saved', 'saved'])
    expect([...(caller.notes[0]?.consumedIds ?? [])]).toEqual(['s3'])
  })

  test.each<[args: Record<string, unknown>, answer: string]>([
    [{ filePath: 'a.txt' }, 'Error: no content to write'],
    [{ filePath: 'a.txt', contentRef: 's9' }, 'Error: no saved content with id "s9"'],
    [{ filePath: 'a.odt', content: 'x' }, 'is a Word document'],
    [
      { filePath: systemFile, content: 'x' },
      `Error (write_user_file): Access denied: "${systemFile}" is a protected`,
    ],
    [{ filePath: '', content: 'x' }, 'Error (write_user_file): A file or folder path is required.'],
    [{ filePath: '~/folder', content: 'x', overwrite: true }, 'is a directory'],
  ])('refuses %j', async (args, answer) => {
    home.write('folder/x')
    expect(await caller.text(writeUserFile, args)).toContain(answer)
  })

  it('never takes a similar file for the one that is meant', async () => {
    home.write('2024/report-2024.md', 'old')
    await caller.text(appendToFile, { filePath: '~/2024/report-2025.md', content: 'new' })
    await caller.text(writeUserFile, { filePath: '~/2025/report-2024.md', content: 'new' })
    const edit = { filePath: '~/2024/report-2026.md', find: 'old', replace: 'new' }
    expect(await caller.text(editUserFile, edit)).toContain('Did you mean')
    expect([contentOf('2024/report-2024.md'), contentOf('2024/report-2025.md')]).toEqual(['old', 'new'])
    expect(contentOf('2025/report-2024.md')).toBe('new')
  })
})

describe('editing a file', () => {
  test.each<[before: string | Buffer, args: Record<string, unknown>, after: string | null, answer: string]>([
    ['a b a', { find: 'b', replace: '$&' }, 'a $& a', 'Edited'],
    ['a b a', { find: 'a', replace: '$&' }, null, 'Found 2 occurrences'],
    ['a b a', { find: 'a', replace: '$&', replaceAll: 'true' }, '$& b $&', '(2 replacement(s))'],
    ['a b a', { find: 'A' }, null, 'was not found in'],
    ['a b', { find: ' b' }, 'a', 'Edited'],
    ['a b', { find: '' }, null, '"find" text is required'],
    ['1\r\n2\r\n3', { find: '1\n2', replace: '1\n4' }, '1\r\n4\r\n3', 'Edited'],
    ['\ufeffa', { find: 'a', replace: 'b' }, '\ufeffb', 'Edited'],
    [Buffer.from('für a', 'latin1'), { find: 'a', replace: 'b' }, null, 'editing it would damage it'],
  ])('%j %j', async (before, args, after, answer) => {
    const path = home.write('a.txt', before)
    expect(await caller.text(editUserFile, { filePath: 'a.txt', ...args })).toContain(answer)
    expect(readFileSync(path)).toEqual(Buffer.from(after ?? before))
  })

  it('leaves a file alone that may not be written', async () => {
    home.write('a.txt', 'a')
    expect(await caller.text(editUserFile, { filePath: 'zzz', find: 'a' })).toContain('does not exist')
    expect(await caller.text(editUserFile, { filePath: systemFile, find: 'a' })).toContain('is a protected')
  })
})

test.each<[name: string, before: string | null, added: string, after: string]>([
  ['a.txt', 'x', 'y', 'x\ny'],
  ['a.txt', 'x\n', 'y', 'x\ny'],
  ['a.md', 'x\n', 'y', 'x\n\ny'],
  ['a.md', 'x\n\n', 'y', 'x\n\ny'],
  ['a.MD', 'x', '\ny', 'x\n\ny'],
  ['a.md', '', 'y', 'y'],
  ['a.md', null, ' ', ' '],
  ['a.txt', '1\r\n2\r\n', '3\n4', '1\r\n2\r\n3\r\n4'],
])('adding to %s with %j: %j', async (name, before, content, after) => {
  if (before !== null) home.write(name, before)
  const answer = await caller.text(appendToFile, { filePath: `~/${name}`, content })
  expect(answer).toBe(`Appended ${content.length} characters to "${home.at(name)}".`)
  expect(contentOf(name)).toBe(after)
})

test('a long file keeps its line breaks, also when its end is read from within one', async () => {
  const lines = 'x\r\n'.repeat(2000)
  await caller.text(appendToFile, { filePath: home.write('long.txt', lines), content: '3\n4' })
  expect(contentOf('long.txt').slice(lines.length)).toBe('3\r\n4')
})

test('a text is added only where its letters stay what they are', async () => {
  const wide = home.write('wide.txt', Buffer.from('\ufeff牛奶', 'utf16le'))
  expect(await caller.text(appendToFile, { filePath: wide, content: 'Tea' })).toContain('would damage it')
  const before = Buffer.from('für\n', 'latin1')
  const path = home.write('old.csv', before)
  expect(await caller.text(appendToFile, { filePath: path, content: 'Müller' })).toContain('would damage it')
  expect(readFileSync(path)).toEqual(before)
  expect(await caller.text(appendToFile, { filePath: path, content: 'Li' })).toContain('Appended')
  home.write('new.csv', 'für\n')
  expect(await caller.text(appendToFile, { filePath: '~/new.csv', content: 'Müller' })).toContain('Appended')
  expect(contentOf('new.csv')).toBe('für\nMüller')
})

describe('files and folders', () => {
  it('are made, copied and moved, also into a folder', async () => {
    const made = await caller.text(createDirectory, { dirPath: '~/new/er' })
    expect([made, caller.notes.at(-1)]).toEqual([
      `Created directory "${home.at('new/er')}".`,
      expect.objectContaining({ producedFilePath: home.at('new/er'), producedIsDirectory: true }),
    ])
    home.write('a.txt', 'a')
    await caller.text(copyPath, { source: 'a.txt', destination: '~/new/er' })
    await caller.text(copyPath, { source: 'new', destination: 'copy' })
    await caller.text(movePath, { source: 'a.txt', destination: 'copy/b.txt' })
    expect([contentOf('copy/er/a.txt'), contentOf('copy/b.txt'), existsSync(home.at('a.txt'))]).toEqual([
      'a',
      'a',
      false,
    ])
    expect(caller.notes.at(-1)?.producedFilePath).toBe(home.at('copy/b.txt'))
  })

  it('are not copied over others unasked, nor into themselves', async () => {
    home.write('a/x', 'a')
    home.write('b/x', 'b')
    expect(await caller.text(copyPath, { source: 'a/x', destination: 'b' })).toContain('already exists')
    expect(await caller.text(copyPath, { source: 'a', destination: 'a/c' })).toContain('lies inside')
    expect(await caller.text(movePath, { source: 'a', destination: 'a/c' })).toContain('lies inside')
    expect(contentOf('b/x')).toBe('b')
    await caller.text(copyPath, { source: 'a/x', destination: 'b', overwrite: true })
    expect(contentOf('b/x')).toBe('a')
  })

  it.skipIf(lacksUnix())('are known by whichever name, and take no place from themselves', async () => {
    home.write('papers/a.txt', 'a')
    symlinkSync(home.at('papers'), home.at('link'))
    expect(await caller.text(movePath, { source: 'papers/a.txt', destination: 'link' })).toContain('Moved')
    expect([contentOf('papers/a.txt'), caller.trash]).toEqual(['a', []])
    expect(await caller.text(copyPath, { source: 'papers', destination: 'link/b/c' })).toContain(
      'lies inside',
    )
    expect(readdirSync(home.at('papers'))).toEqual(['a.txt'])
  })

  it.skipIf(lacksUnix())('take the place of a link that leads to them', async () => {
    home.write('notes.txt', 'new')
    for (const tool of [copyPath, movePath]) {
      rmSync(home.at('latest.txt'), { force: true })
      symlinkSync(home.at('notes.txt'), home.at('latest.txt'))
      const args = { source: '~/notes.txt', destination: '~/latest.txt', overwrite: true }
      expect(await caller.text(tool, args)).toMatch(/^(?:Copied|Moved)/)
      expect([contentOf('latest.txt'), lstatSync(home.at('latest.txt')).isSymbolicLink()]).toEqual([
        'new',
        false,
      ])
    }
  })

  it('come back when what was to take their place can’t be moved', async () => {
    const old = home.write('archive/letter.txt', 'old')
    const source = home.write('letter.txt', 'new')
    // What another program has open can't be moved on Windows. Here somebody takes it away at this moment.
    const keepOld = async (path: string) => {
      for (const gone of [path, source]) rmSync(gone)
    }
    const moved = movePath.run({ source, destination: old }, { ...caller.context(), keepOld })
    expect(await moved).toMatchObject({ isFailed: true })
    expect([contentOf('archive/letter.txt'), readdirSync(home.at('archive'))]).toEqual([
      'old',
      ['letter.txt'],
    ])
  })

  it.skipIf(lacksUnix())(
    'keep their links to each other, as nothing may be left where they came from',
    async () => {
      home.write('from/a', 'a')
      symlinkSync('a', home.at('from/link'))
      symlinkSync('from/a', home.at('alone'))
      for (const overwrite of [false, true])
        await caller.text(copyPath, { source: 'from', destination: 'to/', overwrite })
      await caller.text(copyPath, { source: 'alone', destination: 'to/alone' })
      expect(['to/from/link', 'to/alone'].map((link) => readlinkSync(home.at(link)))).toEqual([
        'a',
        home.at('from/a'),
      ])
    },
  )

  it.skipIf(lacksUnix())('are copied whole or not at all', async () => {
    home.write('from/a', 'a')
    // It can't be copied, as little as anything when the disk is full.
    execFileSync('mkfifo', [home.at('from/b')])
    expect(await caller.text(copyPath, { source: 'from', destination: 'to' })).toContain('Error')
    expect(readdirSync(home.path)).toEqual(['from'])
  })

  it.skipIf(lacksUnix())('are deleted only by the path that was approved', async () => {
    home.write('report-2024/x')
    symlinkSync(home.at('report-2024'), home.at('link'))
    expect(await caller.text(deletePath, { path: 'report-2025' })).toContain('does not exist')
    await caller.text(deletePath, { path: 'link' })
    expect(readdirSync(home.path)).toEqual(['report-2024'])
    await caller.text(deletePath, { path: 'report-2024' })
    expect(readdirSync(home.path)).toEqual([])
  })

  it('are opened by the main process, which may refuse', async () => {
    home.write('a.txt')
    home.write('a.sh')
    const open = vi.fn((path: string) => {
      if (path.endsWith('.sh')) throw new Error('This is a program')
    })
    caller = new ToolCaller({}, { host: { 'open-path': open } })
    expect(await caller.text(openPath, { path: 'a.txt' })).toBe(`Opened "${home.at('a.txt')}".`)
    expect(await caller.text(openPath, { path: 'a.sh' })).toBe('Error (open_path): This is a program')
  })

  it('are opened under a slightly wrong name, and only suggested for one that could mean any', async () => {
    const diary = home.write('diary.txt')
    const report = home.write('report.pdf')
    const open = vi.fn()
    caller = new ToolCaller({}, { host: { 'open-path': open } })
    expect(await caller.text(openPath, { path: 'a' })).toContain(`Did you mean one of these?\n- ${diary}`)
    expect(open).not.toHaveBeenCalled()
    expect(await caller.text(openPath, { path: 'reprot.pdf' })).toContain(`Opened "${report}".`)
  })
})
