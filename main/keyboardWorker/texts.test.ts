import { expect, it } from 'vitest'
import { windowTitleNamesApp } from './app-window.ts'
import { encodeText } from './automation/windows.ts'
import { correctDictation } from './dictation-corrections.ts'

it.each([
  ['Report.docx - Word', 'Microsoft Word', true],
  ['Inbox — Mail', 'Mail.app', true],
  ['Notes', 'notes.exe', true],
  ['Notes app - Safari', 'Notes', false],
  ['notes.txt | Visual Studio Code (Admin)', 'Visual Studio Code', true],
  ['Word', 'Microsoft', false],
  ['メモ帳', 'メモ帳', true],
  ['', 'Mail', false],
  ['Mail', ' (beta) ', false],
])('the title "%s" names "%s": %s', (title, app, isNamed) => {
  expect(windowTitleNamesApp(title, app)).toBe(isNamed)
})

it.each([
  ['en-us', 'dear ada comma new line how are you question mark', 'dear ada,\nhow are you?'],
  ['en-us', 'a period of time period', 'a period of time.'],
  ['en-us', 'a new line of shoes new line of course', 'a new line of shoes\nof course'],
  ['en-us', 'new line of products', 'new line of products'],
  ['es', 'nueva línea de productos nueva línea hola', 'nueva línea de productos\nhola'],
  ['fr', "nouvelle ligne d'habits à la ligne merci", "nouvelle ligne d'habits\nmerci"],
  ['en-gb', 'see open bracket here close bracket full stop Then go', 'see (here). Then go'],
  ['en-us', 'the commander said Comma', 'the commander said,'],
  ['fr', "ça va point d'interrogation oui virgule merci", 'ça va ? oui, merci'],
  ['es', 'hola coma punto de vista punto', 'hola, punto de vista.'],
  ['de-AT', 'hallo komma neue zeile bis morgen punkt', 'hallo,\nbis morgen.'],
  ['ja', 'こんにちは読点世界句点', 'こんにちは、世界。'],
  ['zh-CN', '你好 逗号 世界 句号', '你好，世界。'],
  ['pt', 'hello comma', 'hello,'],
])('%s: "%s" is written "%s"', (locale, said, written) => {
  expect(correctDictation(said, locale)).toBe(written)
})

it('Windows gets each character as it is, and a tab and the end of a line as keys', () => {
  const records = encodeText('é😀\t\n')
  const events = Array.from({ length: records.length / 40 }, (_, at) => {
    const [type, key, unit, flags] = [0, 8, 10, 12].map((offset) => records.readUInt16LE(at * 40 + offset))
    return { type, key, unit, flags }
  })
  const down = events.filter((_, at) => at % 2 === 0)
  expect(down.map(({ unit }) => unit)).toEqual([0xe9, 0xd83d, 0xde00, 0x0f, 0x1c])
  expect(down.map(({ key }) => key)).toEqual([0, 0, 0, 9, 13])
  expect(down.map(({ flags }) => flags)).toEqual([4, 4, 4, 0, 0])
  expect(events.filter((_, at) => at % 2 === 1).map(({ flags }) => flags)).toEqual([6, 6, 6, 2, 2])
  expect(new Set(events.map(({ type }) => type))).toEqual(new Set([1]))
})
