import { expect, test } from 'vitest'
import { i18n } from '#shared/localization'
import {
  formatDate,
  formatLargeNumber,
  formatParamValue,
  humanizeKey,
  trimSentencePunctuationFromUrl,
} from './index.ts'

test.each<[value: unknown, locale: string, label: string]>([
  [1234, 'en', '1.2K'],
  [12345, 'en', '12K'],
  [0, 'en', '0'],
  [Number.NaN, 'en', 'N/A'],
  ['12345', 'en', 'N/A'],
  [12345, 'ja', '1.2万'],
])('the number %j is %s: %s', (value, locale, label) => {
  expect(formatLargeNumber(value, locale, i18n.t)).toBe(label)
})

test.each([
  ['maxRetryCount', 'Max retry count'],
  ['file_path--name', 'File path name'],
  [' URL2Open ', 'Url2 open'],
  ['', ''],
])('the key %j reads "%s"', (key, label) => {
  expect(humanizeKey(key)).toBe(label)
})

test('a value is shown whatever it is', () => {
  const circle: { self?: object } = {}
  circle.self = circle
  const values = [null, undefined, '', 'text', 0, false, { a: [1] }, circle]
  expect(values.map(formatParamValue)).toEqual([
    '—',
    '—',
    '',
    'text',
    '0',
    'false',
    '{\n  "a": [\n    1\n  ]\n}',
    '[object Object]',
  ])
})

test.each([
  ['https://a.test/b?!.', 'https://a.test/b'],
  ['WWW.a.test,', 'WWW.a.test'],
  ['mailto:a@b.test;', 'mailto:a@b.test'],
  ['ftp://a.test.', 'ftp://a.test.'],
  ['wow!', 'wow!'],
])('the link "%s" is "%s"', (text, link) => {
  expect(trimSentencePunctuationFromUrl(text)).toBe(link)
})

test('a date is short, names another year, and stays as it is when it is none', () => {
  const date = new Date(new Date().getFullYear(), 0, 5, 15, 7)
  expect(formatDate(date, 'en')).toBe('Jan 5 · 3:07 PM')
  expect(formatDate(date.toISOString(), 'de')).toBe('5. Jan. · 15:07')
  expect(formatDate(new Date(2019, 0, 5, 15, 7), 'en')).toBe('Jan 5, 2019 · 3:07 PM')
  expect(formatDate('yesterday', 'en')).toBe('yesterday')
})
