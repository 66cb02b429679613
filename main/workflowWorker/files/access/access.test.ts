import { mkdirSync, readdirSync, symlinkSync } from 'node:fs'
import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import { lacksUnix } from '#shared/lib/testing'
import { homeForTests } from '../../testing/home.ts'
import { ToolCaller } from '../../testing/tool-caller.ts'
import { fileTools } from '../index.ts'
import { listDirectory } from '../read/list-directory.ts'
import { readUserFile } from '../read/read-user-file.ts'
import { searchInFiles } from '../read/search-in-files.ts'
import { copyPath, deletePath, movePath } from '../write/entries.ts'
import { writeUserFile } from '../write/write-user-file.ts'

const home = homeForTests()

describe('a private place', () => {
  let caller: ToolCaller
  beforeEach(() => {
    caller = new ToolCaller({ dataFolder: home.at('AppData/Norvanta') })
    for (const name of ['.ssh/id', '.bashrc', 'AppData/Norvanta/keys', 'work/notes'])
      home.write(name, 'secret')
    mkdirSync(home.at('Library/LaunchAgents'), { recursive: true })
    if (lacksUnix()) return
    symlinkSync(home.at('.ssh'), home.at('work/link'))
    symlinkSync(home.at('.newrc'), home.at('work/dangling'))
    symlinkSync(home.path, home.at('work/home'))
  })

  test.each([
    '.ssh/id',
    '~/.BASHRC',
    'work/../.ssh/id',
    ...(lacksUnix() ? [] : ['work/link/id', 'work/dangling', 'work/home/.ssh/id']),
    'appdata/norvanta/keys',
    'Library/LaunchAgents/new.plist',
    'Documents/WindowsPowerShell/Microsoft.PowerShell_profile.ps1',
  ])('is neither read nor written: %s', async (filePath) => {
    expect(await caller.text(readUserFile, { filePath })).toContain('Access denied')
    const write = { filePath, content: 'x', overwrite: true }
    expect(await caller.text(writeUserFile, write)).toContain('Access denied')
  })

  it('is known by no suggestion, search or copy', async () => {
    expect(await caller.text(readUserFile, { filePath: 'ssh/id' })).not.toContain('.ssh')
    expect(await caller.text(searchInFiles, { pattern: 'secret' })).toContain('Found 1 match')
    const linked = { pattern: 'secret', directory: lacksUnix() ? '~' : 'work/home' }
    expect(await caller.text(searchInFiles, linked)).toContain('Found 1')
    const copied = await caller.text(copyPath, { source: 'AppData', destination: 'work/copy' })
    expect(copied).toContain('1 private entries were left out')
    expect(readdirSync(home.at('work/copy'))).toEqual([])
  })

  it('goes nowhere with the folder around it', async () => {
    for (const path of ['~', 'AppData', '/']) {
      expect(await caller.text(deletePath, { path })).toContain('Access denied')
      expect(await caller.text(movePath, { source: path, destination: 'work/' })).toContain('Access denied')
    }
  })
})

describe.skipIf(lacksUnix())('a restricted folder', () => {
  let caller: ToolCaller
  beforeEach(() => {
    home.write('outside/secret.txt', 'secret')
    home.write('job/inside.txt', 'here')
    symlinkSync(home.at('outside'), home.at('job/link'))
    symlinkSync(home.at('outside/new.txt'), home.at('job/dangling.txt'))
    const folders = { workspaceFolderPath: home.at('job'), restrictToFolder: true, newFileFolderPath: null }
    caller = new ToolCaller({ folders })
  })

  test.each(['../outside/secret.txt', '/etc/hosts', 'link/secret.txt', '~/outside/secrets'])(
    'is not left by %s',
    async (filePath) => {
      const answer = await caller.text(readUserFile, { filePath })
      expect(answer).toContain('outside the allowed workspace folder')
      expect(answer).not.toContain('secret.txt"?')
    },
  )

  it('is not left by writing either', async () => {
    for (const filePath of ['../a.txt', 'link/a.txt', 'dangling.txt'])
      expect(await caller.text(writeUserFile, { filePath, content: 'x' })).toContain('outside the allowed')
    expect(await caller.text(listDirectory, { dirPath: 'link' })).toContain('outside the allowed')
    const out = await caller.text(movePath, { source: 'inside.txt', destination: '~/outside' })
    expect(out).toContain('outside the allowed')
  })

  it('may be called by either of its names', async () => {
    symlinkSync(home.at('job'), home.at('other name'))
    const folders = { ...caller.settings.folders, workspaceFolderPath: home.at('other name') }
    const other = new ToolCaller({ folders })
    for (const folder of ['job', 'other name'])
      expect(await other.text(readUserFile, { filePath: home.at(folder, 'inside.txt') })).toContain('here')
  })

  it('can lose a link to what lies outside', async () => {
    expect(await caller.text(deletePath, { path: 'link' })).toContain('Deleted')
    expect(await caller.text(readUserFile, { filePath: 'inside.txt' })).toContain('here')
  })
})

describe('on macOS', () => {
  beforeEach(() => {
    vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin')
    for (const name of ['Documents/a', 'Documents/b', 'Downloads/c', 'd']) home.write(name, 'text')
  })
  const readAll = async (caller: ToolCaller, ...paths: string[]) => {
    const answers = []
    for (const filePath of paths) answers.push(await caller.call(readUserFile, { filePath }))
    return answers
  }

  it('asks for each guarded folder once', async () => {
    const ask = vi.fn(() => ({ granted: true, fullDiskAccess: false }))
    const caller = new ToolCaller({}, { host: { 'ask-file-access': ask } })
    await readAll(caller, 'Documents/a', 'Documents/b', 'Downloads/c', 'd')
    expect(ask.mock.calls).toEqual([
      [home.at('Documents'), 'Documents'],
      [home.at('Downloads'), 'Downloads'],
    ])
  })

  it('asks nothing more with access to the whole disk', async () => {
    const ask = vi.fn(() => ({ granted: false, fullDiskAccess: true }))
    const caller = new ToolCaller({}, { host: { 'ask-file-access': ask } })
    const answers = await readAll(caller, 'Documents/a', 'Downloads/c')
    expect([ask.mock.calls.length, answers.every((answer) => typeof answer === 'string')]).toEqual([1, true])
  })

  it('touches no file any more after a refusal', async () => {
    const caller = new ToolCaller(
      {},
      { host: { 'ask-file-access': () => ({ granted: false, fullDiskAccess: false }) } },
    )
    const [first, second] = await readAll(caller, 'Documents/a', 'd')
    expect(first).toMatchObject({
      text: expect.stringMatching(/not granted access to your Documents folder.*Do not retry file tools\.$/),
      status: 'executing-permission-block',
      details: { scope: 'Documents' },
    })
    expect(second).toMatchObject({ text: expect.stringMatching(/start the workflow again\.$/) })
  })
})

test('broken arguments cost only their call', async () => {
  const folders = { workspaceFolderPath: home.path, restrictToFolder: true, newFileFolderPath: null }
  const caller = new ToolCaller({ folders })
  for (const tool of fileTools)
    for (const path of ['', ' ', '\0', 'a\0b', 'x'.repeat(100_000), '/'.repeat(10_000), '../'.repeat(5000)]) {
      const texts = [
        'filePath',
        'dirPath',
        'path',
        'source',
        'destination',
        'directory',
        'query',
        'pattern',
        'find',
      ]
      const args = Object.fromEntries([...texts, 'content'].map((name) => [name, path]))
      if (tool.name !== 'list_directory') expect(await caller.text(tool, args)).not.toBe('')
    }
})
