import { describe, expect, it } from 'vitest'
import { defaultKeyMappings, interestIds } from '#shared/devices'
import { locales } from '#shared/localization'
import { firstProfile, PublicProfiles } from './index.ts'

const catalogue = new PublicProfiles()
const query = { skip: 0, take: 100, isHidden: false, platform: 'Windows' } as const

describe.each(locales.voice)('in %s', (locale) => {
  const profiles = [
    firstProfile(locale),
    ...catalogue.find({ ...query, locale }),
    ...catalogue.find({ ...query, locale, platform: 'MacOS' }),
  ]

  it('every phrase of a profile does one thing, and none begins dictation', () => {
    for (const { name, configuration } of profiles) {
      const inputs = [...configuration.macros, ...(configuration.audioEvents ?? [])]
      const phrases = inputs.flatMap(({ commands }) => commands)
      expect(new Set(phrases).size, name).toBe(phrases.length)
      for (const phrase of phrases) {
        expect(phrase, name).toBe(
          phrase.toLowerCase() === phrase || phrase.startsWith('hotkey_') ? phrase : '',
        )
        for (const word of configuration.dictationCommands ?? [])
          expect(phrase.startsWith(word), `${name}: ${phrase}`).toBe(false)
      }
    }
  })
})

it('comes in pages, in one language, for one system, and only what is newer', () => {
  const all = catalogue.find({ ...query, locale: 'en-gb' })
  expect(all.length).toBeGreaterThan(3)
  expect(new Set(all.map(({ defaultLocale }) => defaultLocale))).toEqual(new Set(['en-us']))
  expect(all.some(({ platform }) => platform === 'MacOS')).toBe(false)
  expect(catalogue.find({ ...query, locale: 'en-gb', skip: 1, take: 2 })).toEqual(all.slice(1, 3))
  expect(catalogue.find({ ...query, modifiedDate: all[0]?.modifiedDate })).toEqual([])
  expect(catalogue.find({ ...query, searchText: 'SPOTIFY' }).map(({ name }) => name)).toEqual([
    'Music and videos',
  ])
})

it('has more than one page, and something for every interest', () => {
  const all = catalogue.find(query)
  expect(all.length).toBeGreaterThan(25)
  expect(new Set(all.flatMap(({ interests }) => interests ?? []))).toEqual(new Set(interestIds))
})

it('presses only keys that there are', () => {
  const keys = [
    firstProfile('en-us'),
    ...catalogue.find({ ...query, platform: 'MacOS' }),
    ...catalogue.find(query),
  ]
    .flatMap(({ configuration }) => configuration.macros)
    .flatMap(({ events }) => events.flatMap((event) => event.keys ?? []))
  const known = defaultKeyMappings.en.map(({ key }) => key)
  expect(keys.filter((key) => !known.includes(key))).toEqual([])
})
