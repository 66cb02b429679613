import { expect, test } from 'vitest'
import { resolveNavigationInput } from './navigation-input.ts'

const searched = (words: string) => `https://search.example/search?q=${encodeURIComponent(words)}`

test.each([
  [' https://norvanta.example/a b ', 'https://norvanta.example/a%20b'],
  ['HTTP://Norvanta.example', 'http://norvanta.example/'],
  ['norvanta.example', 'https://norvanta.example/'],
  ['norvanta.example:8080/help?a=1#b', 'https://norvanta.example:8080/help?a=1#b'],
  ['münchen.example', 'https://xn--mnchen-3ya.example/'],
  ['localhost:3000/a', 'http://localhost:3000/a'],
  ['192.168.0.1', 'http://192.168.0.1/'],
  ['[::1]:80/a', 'http://[::1]/a'],
  ['printer:631', 'http://printer:631/'],
  ['weather', searched('weather')],
  ['what is node.js', searched('what is node.js')],
  ['3.14', searched('3.14')],
  ['ada@norvanta.example', searched('ada@norvanta.example')],
  ['define: a & b', searched('define: a & b')],
  ['javascript:alert(1)', searched('javascript:alert(1)')],
  ['view-source:http://norvanta.example', 'view-source:http://norvanta.example/'],
  ['view-source:file:///etc/passwd', null],
  ['file:///etc/passwd', null],
  ['File:C:/letter.txt', null],
  ['norvanta-app://app/', null],
  ['chrome://settings', null],
  ['  ', null],
])('%j leads to %s', (input, address) => {
  expect(resolveNavigationInput(input, 'https://search.example')).toBe(address)
})
