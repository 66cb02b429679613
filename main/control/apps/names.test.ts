import { describe, expect, it } from 'vitest'
import { decodeHtmlEntities } from '#shared/lib'
import { fuzzyFind } from './fuzzy-find.ts'
import { isInstalledName, resolveAppName, resolveOpenAppProcessName } from './resolve-name.ts'
import { toInstalledWinApps } from './windows-apps.ts'
import { cleanInstalledAppName } from './windows-names.ts'

it.each([
  ['AT&amp;T &#65;&#x42; &#X1F600;', 'AT&T AB 😀'],
  ['&AMP; &unknown; &#1114112; &constructor; & b', '&AMP; &unknown; &#1114112; &constructor; & b'],
])('"%s" reads "%s"', (text, decoded) => {
  expect(decodeHtmlEntities(text)).toBe(decoded)
})

it.each([
  [' Notepad++ (64-bit) ', 'Notepad 64-bit'],
  ['Tools_and/more\\here', 'Tools and more here'],
  ['हिन्दी लेखक', 'हिन्दी लेखक'],
  ['™', ''],
])('"%s" is called "%s"', (name, cleaned) => {
  expect(cleanInstalledAppName(name)).toBe(cleaned)
})

it('leaves out what removes programs', () => {
  const entries = [
    { name: 'UnInstall Paint', path: 'a' },
    { name: 'Paint&amp;Draw', path: 'C:\\P&amp;D' },
  ]
  expect(toInstalledWinApps(entries)).toEqual([{ Name: 'Paint&Draw', Path: 'C:\\P&D' }])
})

describe('a program that is asked for', () => {
  const installed = ['Excel', 'PowerPoint', 'Spotify', 'Visual Studio', 'Visual Studio Code']
  it.each([
    ['visual studio code', 'Visual Studio Code', true],
    ['code', 'Visual Studio Code', true],
    ['spotfy', 'Spotify', false],
    ['ppt', 'PowerPoint', false],
    ['zzz', 'zzz', false],
    ['power point', 'PowerPoint', true],
  ])('as "%s" is %s, and is there without guessing: %s', (name, found, isThere) => {
    expect(resolveAppName(name, installed)).toBe(found)
    expect(isInstalledName(name, installed)).toBe(isThere)
  })

  it.each([
    ['teams', 'ms-teams'],
    ['ms-teams', 'ms-teams'],
    ['winword', 'WINWORD'],
    ['one note', 'ONENOTE'],
    ['ppt', 'POWERPNT'],
    ['qqq', null],
    ['it', null],
    ['sit', null],
    ['norva', 'Norvanta'],
    ['nvt', null],
  ])('to close as "%s" runs as %s', (name, process) => {
    const open = [
      { id: 'Microsoft Teams', processName: 'ms-teams' },
      { id: 'Microsoft Word', processName: 'WINWORD' },
      { id: 'OneNote', processName: 'ONENOTE' },
      { id: 'PowerPoint', processName: 'POWERPNT' },
      { id: 'Norvanta', processName: 'Norvanta' },
    ]
    expect(resolveOpenAppProcessName(name, open)).toBe(process)
  })
})

it.each([
  ['abc', ['a-b-c', 'xabcx', 'abc'], 'abc'],
  ['a b', ['a--b', 'a-b', 'b-a'], 'a-b'],
  ['ab', ['a-b', 'A-B'], 'a-b'],
  ['aab', ['aa-a-b'], 'aa-a-b'],
  [' ', ['a'], null],
])('"%s" among %j is at last %s', (query, names, found) => {
  expect(fuzzyFind(query, names, (name) => name)).toBe(found)
})
