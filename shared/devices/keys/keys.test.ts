import { describe, expect, it } from 'vitest'
import { locales } from '#shared/localization'
import {
  defaultKeyMappings,
  getDefaultKeyMapping,
  getKeyDisplayname,
  getKeyIcon,
  getKeyValue,
  KeybindingViewModelFromModel,
} from './key-mappings.ts'

describe.each(locales.display)('the keys in %s', (locale) => {
  const mapping = defaultKeyMappings[locale]

  it('have one name and one phrase each', () => {
    const phrases = mapping.flatMap(({ commands }) => commands.map(({ command }) => command))
    const names = mapping.flatMap(({ key, alternateKeys }) => [key, ...alternateKeys])
    for (const list of [phrases, names, mapping.map(({ displayName }) => displayName)])
      expect(list.filter((entry, index) => list.indexOf(entry) !== index)).toEqual([])
  })

  it('all have a name that people read', () => {
    const unnamed = mapping.filter(({ key, displayName }) => displayName === key).map(({ key }) => key)
    expect(unnamed.filter((key) => key.length > 1 && !/^f\d+$/.test(key))).toEqual([])
  })
})

it('those of the other system are left out', () => {
  const mac = getDefaultKeyMapping('en-gb', 'MacOS').map(({ key }) => key)
  expect(mac).toContain('fn')
  expect(mac).not.toContain('printscreen')
  expect(getDefaultKeyMapping('en').length).toBeGreaterThan(mac.length)
  expect(getDefaultKeyMapping('pt')).toEqual([])
})

it('a key is found by each of its names', () => {
  expect(['control', 'Space Bar', 'backslash', 'unheard'].map((name) => getKeyValue(name, 'en-us'))).toEqual([
    'ctrl',
    'space',
    '\\',
    'unheard',
  ])
  expect(['a', 'xy', 'enter'].map((key) => getKeyDisplayname(key, 'de'))).toEqual(['A', 'xy', 'Eingabe'])
  expect(['Left Click', 'control', 'xy'].map((key) => getKeyIcon(key, 'en'))).toEqual([
    'mouse',
    'keySpace',
    'xy',
  ])
})

it('a binding of a profile takes its name from the table and keeps its own phrases', () => {
  expect(KeybindingViewModelFromModel({ key: 'enter', commands: ['send', 'smile'] }, 'fr')).toEqual({
    key: 'enter',
    displayName: 'Entrée',
    alternateKeys: [],
    icon: 'keySpace',
    platform: 'generic',
    commands: [
      { command: 'send', commandType: 'voice' },
      { command: 'smile', commandType: 'expression' },
    ],
  })
})
