import { expect, test } from 'vitest'
import { SearchEngine } from './search-engine.ts'

const engine = new SearchEngine('http://127.0.0.1:4380')
const found = 'https://tea.example/green?a=1'

test.each([
  [found, found],
  ['HTTPS://Tea.example/', 'HTTPS://Tea.example/'],
  [`https://www.google.com/url?sa=t&q=${encodeURIComponent(found)}&ved=1`, found],
  [`http://127.0.0.1:4380/url?url=${encodeURIComponent(found)}`, found],
  ['https://www.google.co.uk/url?q=javascript:alert(1)', null],
  ['https://www.google.com/url', null],
  ['https://www.google.com/goto?url=CAES', 'https://www.google.com/goto?url=CAES'],
  ['https://www.google.de/search?q=more', null],
  ['http://127.0.0.1:4380/search?q=more', null],
  ['https://accounts.google.com/signin', null],
  ['https://developers.google.com/maps', 'https://developers.google.com/maps'],
  ['https://google.com.tea.example/', 'https://google.com.tea.example/'],
  ['https://notgoogle.com/', 'https://notgoogle.com/'],
  ['https://webcache.googleusercontent.com/search?q=cache', null],
  ['https://www.googleadservices.com/pagead/aclk?x', null],
  ['http://localhost:4380/practice', 'http://localhost:4380/practice'],
  ['javascript:void(0)', null],
  ['https://', null],
  ['', null],
])('the link %j stands for %j', (link, result) => {
  expect(engine.resultOf(link)).toBe(result)
})

test('each result counts once, however it is linked', () => {
  const redirect = `https://www.google.com/url?q=${encodeURIComponent(found)}`
  expect(engine.resultsOf([redirect, found, 'https://a.example/', 'https://b.example/'], 2)).toEqual([
    found,
    'https://a.example/',
  ])
})
