import { posix, win32 } from 'node:path'
import { describe, expect, it, test } from 'vitest'
import { workedMs } from '#shared/lib/testing'
import {
  type Computer,
  formatScopeForPrompt,
  formatScopeGuidanceForPrompt,
  fuzzyNameScore,
  PathScope,
  pickBestNameMatch,
  type ScopeContext,
  scopeOfSettings,
} from './index.ts'

const linux: Computer = { path: posix, home: '/home/me', platform: 'linux' }
const mac: Computer = { path: posix, home: '/Users/me', platform: 'darwin' }
const windows: Computer = { path: win32, home: 'C:\\Users\\me', platform: 'win32', systemDrive: undefined }
const [onLinux, onMac, onWindows] = [new PathScope(linux), new PathScope(mac), new PathScope(windows)]

const everywhere: ScopeContext = {
  workspaceFolderPath: null,
  restrictToFolder: false,
  newFileFolderPath: null,
}
const inWork: ScopeContext = { ...everywhere, workspaceFolderPath: '/job' }
const onlyWork: ScopeContext = { ...inWork, restrictToFolder: true }

test.each<[paths: PathScope, given: string, scope: ScopeContext, existing: string, created: string]>([
  [onLinux, '~', everywhere, '/home/me', '/home/me'],
  [onLinux, ' ~/notes.txt ', everywhere, '/home/me/notes.txt', '/home/me/notes.txt'],
  [onLinux, '~bob/x', everywhere, '/home/me/~bob/x', '/home/me/~bob/x'],
  [onLinux, 'a.docx', everywhere, '/home/me/a.docx', '/home/me/Norvanta-Work/a.docx'],
  [onLinux, 'a.docx', inWork, '/job/a.docx', '/home/me/Norvanta-Work/a.docx'],
  [onLinux, 'a.docx', onlyWork, '/job/a.docx', '/job/a.docx'],
  [onLinux, 'a.docx', { ...onlyWork, newFileFolderPath: '/else' }, '/job/a.docx', '/job/a.docx'],
  [onLinux, 'a.docx', { ...onlyWork, newFileFolderPath: '/job/new' }, '/job/a.docx', '/job/new/a.docx'],
  [onLinux, 'a.docx', { ...inWork, newFileFolderPath: ' /else ' }, '/job/a.docx', '/else/a.docx'],
  [onLinux, 'sub/../b/a.docx', inWork, '/job/b/a.docx', '/job/b/a.docx'],
  [onWindows, '~\\notes.txt', everywhere, 'C:\\Users\\me\\notes.txt', 'C:\\Users\\me\\notes.txt'],
  [onWindows, 'D:/a/./b', everywhere, 'D:\\a\\b', 'D:\\a\\b'],
  [onWindows, 'a', everywhere, 'C:\\Users\\me\\a', 'C:\\Users\\me\\Norvanta-Work\\a'],
])('%#: "%s" leads somewhere', (paths, given, scope, existing, created) => {
  expect([paths.resolvePath(given, scope), paths.resolveNewFilePath(given, scope)]).toEqual([
    existing,
    created,
  ])
})

it('needs a path', () => {
  for (const nothing of [undefined, null, '', '  ']) {
    expect(() => onLinux.resolvePath(nothing, everywhere)).toThrow('A file or folder path is required.')
    expect(() => onLinux.resolveNewFilePath(nothing, everywhere)).toThrow('is required.')
    expect(onLinux.isExplicitFilePath(nothing)).toBe(false)
  }
})

test.each<[paths: PathScope, path: string, folder: string, isInside: boolean]>([
  [onLinux, '/a/b', '/a/b/', true],
  [onLinux, '/a/b/..c/d', '/a/b', true],
  [onLinux, '/a/bc', '/a/b', false],
  [onLinux, '/a/b/../c', '/a/b', false],
  [onLinux, '/a', '/a/b', false],
  [onLinux, '/A/b', '/a', false],
  [onLinux, '/a', '/', true],
  [onWindows, 'C:\\A\\b', 'c:\\a', true],
  [onWindows, 'D:\\a\\b', 'C:\\a', false],
])('%#: whether %s lies in %s', (paths, path, folder, isInside) => {
  expect(paths.isPathInside(path, folder)).toBe(isInside)
})

const outside =
  'Access denied: "/etc/hosts" is outside the allowed workspace folder "/job". Disable "restrict to folder" in settings to allow access elsewhere.'
const isProtected = 'is a protected system location and cannot be modified or deleted.'

test.each<[PathScope, path: string, ScopeContext, mode: 'read' | 'write', refusal: string | null]>([
  [onLinux, '/etc/hosts', everywhere, 'read', null],
  [onLinux, '/etc/hosts', onlyWork, 'read', outside],
  [onLinux, '/etc/hosts', onlyWork, 'write', outside],
  [onLinux, '/etc/hosts', { ...everywhere, restrictToFolder: true }, 'read', null],
  [onLinux, '/job/a', onlyWork, 'write', null],
  [onLinux, '/', everywhere, 'write', isProtected],
  [onLinux, '/tmp/a.txt', everywhere, 'write', null],
  [onLinux, '/usr/local/bin/x', everywhere, 'write', isProtected],
  [onWindows, 'C:\\', everywhere, 'write', isProtected],
  [onWindows, 'C:\\Windows\\x', everywhere, 'write', isProtected],
  [onWindows, 'c:\\program files (X86)', everywhere, 'write', isProtected],
  [onWindows, 'C:\\Users\\me\\x', everywhere, 'write', null],
  [onWindows, 'C:\\Users\\me\\At 10:30.txt', everywhere, 'write', 'is no path on Windows'],
  [onWindows, 'C:\\Users\\me\\Aux.txt', everywhere, 'write', 'is no path on Windows'],
  [onWindows, '\\\\server\\share\\nullable.txt', everywhere, 'write', null],
  [onLinux, '/job/At 10:30.txt', onlyWork, 'write', null],
  // Its disk may keep them apart.
  [onMac, '/Job/a', onlyWork, 'read', 'outside the allowed workspace folder'],
  [onMac, '/USR/bin/x', everywhere, 'write', isProtected],
  [new PathScope({ ...windows, systemDrive: 'E:' }), 'e:\\windows', everywhere, 'write', isProtected],
])('%#: %s in %j, to %s', (paths, path, scope, mode, refusal) => {
  const check = () => paths.assertPathAllowed(path, scope, mode)
  if (refusal === null) expect(check).not.toThrow()
  else expect(check).toThrow(refusal)
})

it('knows the folders that macOS guards', () => {
  expect(onMac.getMacProtectedScope('/Users/me/Documents/a/b')).toEqual({
    label: 'Documents',
    root: '/Users/me/Documents',
  })
  expect(onMac.getMacProtectedScope('/Users/me/Music')).toBeNull()
  expect(new PathScope({ ...mac, platform: 'win32' }).getMacProtectedScope('/Users/me/Desktop')).toBeNull()
})

describe('what the agent is told', () => {
  it('names the folders', () => {
    const lines = [everywhere, inWork, onlyWork].map((scope) => formatScopeForPrompt(onLinux, scope))
    expect(lines).toEqual([
      'Full filesystem (no workspace folder selected). New files default to: /home/me/Norvanta-Work',
      'Workspace folder: /job (full filesystem allowed). New files default to: /home/me/Norvanta-Work',
      'Restricted to workspace folder: /job. New files default to: /job',
    ])
  })

  it('says how far its tools reach', () => {
    const guidance = [everywhere, inWork, onlyWork].map((scope) =>
      formatScopeGuidanceForPrompt(onLinux, scope).split('\n'),
    )
    expect(guidance.map((lines) => lines.length)).toEqual([3, 4, 6])
    expect(guidance.map(([, next = '']) => next.slice(0, 40))).toEqual([
      '- You have access to the whole computer.',
      '- This workspace folder is your DEFAULT ',
      '- This workspace folder is a hard bounda',
    ])
    for (const lines of guidance) expect(lines.at(-1)).toContain('pass ONLY the file name')
  })

  it('has no boundary without a folder, whatever the settings say', () => {
    const settings = { workspaceFolderPath: '  ', restrictToFolder: true, newFileFolderPath: ' /new ' }
    expect(scopeOfSettings(settings)).toEqual({ ...everywhere, newFileFolderPath: '/new' })
    expect(scopeOfSettings({ ...settings, workspaceFolderPath: ' /job' })).toEqual({
      ...onlyWork,
      newFileFolderPath: '/new',
    })
  })
})

test.each([
  ['report docx', 'Report.DOCX', 1000],
  ['resume', 'Résumé', 1000],
  ['R&D.docx', 'r and d docx', 1000],
  ['budget', 'budget_2024.xlsx', 743],
  ['my report', 'report', 675],
  ['qtrly', 'quarterly', 356],
  ['colour', 'color', 367],
  ['open the quarterly sales report', 'Sales Report Q3 2024.xlsx', 523],
  ['notes', 'Meeting minutes', 0],
  ['...', 'a', 0],
])('"%s" fits "%s" with %i', (query, name, score) => {
  expect(fuzzyNameScore(query, name)).toBe(score)
})

it('picks the best name, and suggests those that come near', () => {
  const names = ['a1', 'a2', 'a', 'a3', 'a4', 'a5', 'xyz']
  expect(pickBestNameMatch('a', names)).toEqual({ match: 'a', suggestions: ['a', 'a1', 'a2', 'a3', 'a4'] })
  expect(pickBestNameMatch('colour', ['color'], { minScore: 400 })).toEqual({
    match: null,
    suggestions: ['color'],
  })
  expect(pickBestNameMatch('notes', ['Meeting minutes'])).toEqual({ match: null, suggestions: [] })
})

test.each([
  ['reprot.pdf', 'report.pdf'],
  ['notes.md', 'Notes.txt'],
  ['my report', 'Report'],
  ['tax', 'Tax 2025.pdf'],
  ['a', 'Plan A.txt'],
  ['budget', 'budget_2024.xlsx'],
  ['report sales', 'Sales Report Q3.xlsx'],
  ['quarterly report', 'Report (quarterly).docx'],
  ['qtrly', 'quarterly'],
  ['rechnung', 'Stromrechnung.pdf'],
  ['報告', '月次報告書.docx'],
])('"%s" finds "%s"', (query, name) => {
  expect(pickBestNameMatch(query, ['xyz', name]).match).toBe(name)
})

test.each([
  ['a', 'diary.txt'],
  ['a.txt', 'b.txt'],
  ['pdf', 'report.pdf'],
  ['*.txt', 'notes.txt'],
  ['port', 'airport.txt'],
  ['ant.txt', 'annual statement.txt'],
  ['banana', 'a'],
  ['Marie.docx', 'Maria.docx'],
  ['report 2024.pdf', 'report 2025.pdf'],
  ['IMG_1.jpg', 'IMG_10.jpg'],
  ['sales report march', 'Sales Report April.xlsx'],
])('"%s" opens no "%s", which is at most suggested', (query, name) => {
  expect(pickBestNameMatch(query, [name])).toEqual({
    match: null,
    suggestions: fuzzyNameScore(query, name) > 0 ? [name] : [],
  })
})

it('compares long names in no time', () => {
  const names = Array.from({ length: 5000 }, (_, index) => `${'ab'.repeat(100)}${index}`)
  const start = workedMs()
  for (const query of ['x y '.repeat(100_000), 'ba c'.repeat(200)]) pickBestNameMatch(query, names)
  expect(workedMs() - start).toBeLessThan(5000)
})
