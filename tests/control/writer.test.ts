import { afterAll, beforeAll, expect, test } from 'vitest'
import type { OutputRequest } from '#shared/outputs'
import { eventually, installSignedIn, type Norvanta, openDocument } from '../harness/index.ts'

let norvanta: Norvanta
let perform: (request: OutputRequest) => Promise<unknown>
/** The texts that the panel keeps. */
let kept: () => Promise<readonly string[]>

beforeAll(async () => {
  norvanta = (await installSignedIn()).norvanta
  await norvanta.start()
  const panel = await norvanta.window('/panel')
  await panel.getByRole('button', { name: 'Expand' }).waitFor()
  perform = (request) => panel.evaluate((asked) => window.norvanta?.invoke('output-perform', asked), request)
  kept = () =>
    panel.evaluate(async () => {
      const begun = await window.norvanta?.invoke('begun-recall')
      const texts = (begun as Record<string, { value: { text: string }[] } | null>)['texts without a place']
      return texts?.value.map(({ text }) => text) ?? []
    })
})
afterAll(() => norvanta.uninstall())

const type = (text: string, appliesDictationCorrections = true) =>
  perform({ type: 'type-if-focused', text, appliesDictationCorrections })

const paragraphs = Array.from({ length: 20 }, (_, at) => `Paragraph ${at + 1} says that nothing is missing.`)

test('A letter in a word processor gets each paragraph once, also in a table, and no line gets the rest of another', async () => {
  const cells = '<table:table-row><table:table-cell><text:p/></table:table-cell></table:table-row>'
  const letter = await openDocument(
    norvanta,
    `<text:h text:outline-level="1"/><table:table><table:table-column/>${cells}</table:table><text:p/>`,
  )
  const press = (...keys: string[]) => norvanta.onScreen('xdotool', 'key', ...keys)
  try {
    expect(await type('My title')).toBe(true)
    await press('Down')
    expect(await type('In a cell')).toBe(true)
    await press('ctrl+End')
    expect(await type(paragraphs.join('\n'))).toBe(true)
    expect(await letter.paragraphs()).toEqual(['My title', 'In a cell', ...paragraphs])
    expect(await kept()).toEqual([])

    await press('Return')
    const long = Array.from({ length: 4000 }, (_, at) => `No. ${at}`).join(' ')
    const interrupted = type(long, false)
    await new Promise((resolve) => setTimeout(resolve, 700))
    await press('ctrl+Home')
    // It makes room for the next text at once, which lands where the word processor has got to by then.
    const next = type('New: ', false)
    expect(await Promise.all([interrupted, next])).toEqual([true, true])
    const rest = await eventually('The rest in the panel', async () => (await kept())[0])
    const lines = (await letter.paragraphs()).map((line) => line.replace('New: ', ''))
    expect(lines.slice(0, -1)).toEqual(['My title', 'In a cell', ...paragraphs])
    expect(`${lines.at(-1)}${rest}`).toBe(long)
  } finally {
    letter.close()
  }
})
