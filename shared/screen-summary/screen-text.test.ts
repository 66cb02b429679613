import { expect, it, test } from 'vitest'
import { buildScreenText, isPageLoading } from './index.ts'
import { screenOf } from './testing/screen-of.ts'

const shop = screenOf(
  `
Window "Shop"
  ToolBar
    Text "Bookmarks"
  Document "Shop"
    Text "Your cart" h2
      Text "Your cart"
    Group "Your cart"
      Text "Two things"
      Text "<b>for</b> you"
      Hyperlink "Pay" value=https://shop.example/pay
      Hyperlink "Help" value=#help
      List
        ListItem "Tea"
        ListItem
          Text "Milk"
          Text "2 l"
      DataItem "Sum"
    Button "Close"
      Text "Close"
    Edit "Street" value=Lane
    Edit value=12
    Edit "Code" password value=secret
      Text "secret"
    Text "Below" off
`,
  'Google Chrome',
)
const cart = [
  'Two things for you Pay (https://shop.example/pay) Help',
  '- Tea',
  '- Milk · 2 l',
  '| Sum',
].join('\n')

it('reads a page as a person would, and no password', () => {
  expect(buildScreenText(shop).text).toBe(`## Your cart\n${cart}\nClose\nStreet: Lane\nfield: 12\nBelow`)
})

it('reads one part, which isn’t its heading, or all when there is none of that name', () => {
  expect(buildScreenText(shop, { section: ' your CART ' })).toMatchObject({ text: cart, sectionFound: true })
  expect(buildScreenText(shop, { section: 'Orders' })).toMatchObject({
    text: buildScreenText(shop).text,
    sectionFound: false,
  })
  expect(buildScreenText([]).text).toBe('')
})

test.each([
  ['lines', 'word '.repeat(20).trim()],
  ['words', 'word '.repeat(3000).trim()],
  ['characters', '😀'.repeat(7500)],
])('a long text comes in pages between %s, and nothing is lost', (_, line) => {
  const screen = screenOf(`Window\n${`  Group\n    Text "${line}"\n`.repeat(15_000 / line.length)}`)
  const pages: string[] = []
  let offset: number | null = 0
  while (offset !== null) {
    const { text, nextOffset } = buildScreenText(screen, { offset })
    if (nextOffset !== null) expect(nextOffset - offset).toBeGreaterThan(3000)
    expect(text.length).toBeLessThanOrEqual(6000)
    pages.push(text)
    offset = nextOffset
  }
  const whole = buildScreenText(screen, { maxChars: 20_000 }).text
  expect(pages.join('').replace(/\s/g, '')).toBe(whole.replace(/\s/g, ''))
  expect(pages.join('')).not.toMatch(/[\ud800-\udbff](?![\udc00-\udfff])/)
})

test.each([
  ['Document "Loading…"\n    Text "a"\n    Text "b"\n    Text "c"', true],
  ['Document "News"\n    Text "a"\n    Text "b"', true],
  ['Document "News"\n    Text "a"\n    Text "b"\n    Text "c"', false],
  ['Document "Loadings"\n    Text "a"\n    Text "b"\n    Text "c"', false],
  ['ToolBar', true],
])('a browser with %j still loads: %s', (inside, isLoading) => {
  expect(isPageLoading(screenOf(`Window\n  ${inside}`, 'Firefox'))).toBe(isLoading)
  expect(isPageLoading(screenOf(`Window\n  ${inside}`))).toBe(false)
})
