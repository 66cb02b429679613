import { expect, test } from 'vitest'
import { localeOf, spokenTime, textsOf } from './texts.ts'

/** Every text by its key, with only its placeholders left. */
const placeholdersOf = (texts: object, path = ''): Record<string, string> =>
  Object.fromEntries(
    Object.entries(texts).flatMap(([key, value]) =>
      typeof value === 'string'
        ? [[path + key, value.match(/\{\w+\}/g)?.join() ?? '']]
        : Object.entries(placeholdersOf(value, `${path}${key}.`)),
    ),
  )

test.each(Object.entries(textsOf))('%s has the texts and placeholders of the others', (_, texts) => {
  expect(placeholdersOf(texts)).toEqual(placeholdersOf(textsOf.en))
})

test.each([
  ['de', 'fr,en', 'de'],
  ['zh-CN', undefined, 'zh-hans'],
  [null, 'nl, fr-CA;q=0.8, en;q=0.5', 'fr'],
  ['xx', undefined, 'en'],
])('culture %s with the languages %s shows %s', (culture, languages, locale) => {
  expect(localeOf(culture, languages)).toBe(locale)
})

test('a pause is never told shorter than it is', () => {
  expect(spokenTime(29_100, 'en')).toBe('30 seconds')
  expect(spokenTime(121_000, 'de')).toBe('3 Minuten')
})
