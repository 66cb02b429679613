import { expect, test } from 'vitest'
import { columnWidths, inlineText, parseInlines, parseMarkdown } from './index.ts'

/** Each block in short, with its texts. */
const outline = (text: string): string[] =>
  parseMarkdown(text).map((block) => {
    switch (block.type) {
      case 'heading':
        return `h${block.level} ${inlineText(block.inlines)}`
      case 'code':
        return `code${block.lang ? `(${block.lang})` : ''} ${block.text}`
      case 'list':
        return `${block.ordered ? 'ol' : 'ul'} ${block.start > 1 ? `from ${block.start} ` : ''}${block.items.map(({ inlines, depth }) => `${depth}${inlineText(inlines)}`).join(' ')}`
      case 'table':
        return `table ${[block.headers, ...block.rows].map((row) => row.join(',')).join(' / ')}`
      case 'hr':
        return 'hr'
      default:
        return `${block.type} ${inlineText(block.inlines)}`
    }
  })

test.each([
  ['a\r\nb\r# C # D ##\n#e', ['paragraph a\nb', 'h1 C # D', 'paragraph #e']],
  ['# C#', ['h1 C']],
  ['####### a', ['paragraph ####### a']],
  ['```js\n  a\n~~~\nb\n~~~\nc', ['code(js)   a', 'paragraph b', 'code c']],
  ['***\n- - -\n___', ['hr', 'ul 0- -', 'hr']],
  ['a | b\n---\n1\\|2 | 3 | 4\nend', ['table a,b / 1|2,3,4', 'paragraph end']],
  ['> a\n>b\n>  c', ['blockquote a\nb\nc']],
  ['1. a\n2) b\n- c\n  - d\n\t+ e\nf', ['ol 0a 0b', 'ul 0c 1d 1e', 'paragraph f']],
  ['- a\n\n- b', ['ul 0a', 'ul 0b']],
  ['Ms Ada Lovelace\n12 St James’s Square', ['paragraph Ms Ada Lovelace\n12 St James’s Square']],
  [
    'This text was written in lines that are not longer than sixty\ncharacters, and its paragraphs go on until the next empty one.',
    [
      'paragraph This text was written in lines that are not longer than sixty characters, and its paragraphs go on until the next empty one.',
    ],
  ],
  ['1. a\n   - b\n2. c\n- [x] d', ['ol 0a', 'ul 1b', 'ol from 2 0c', 'ul 0☑\ufe0e d']],
  [
    'Tea[^1] and `[^1]`, but no[^x]\n\n| Cup[^b] |\n| --- |\n\n[^1]: From China.\n[^b]: Of *glass*.',
    ['paragraph Tea¹ and [^1], but no[^x]', 'table Cup²', 'paragraph ¹ From China.', 'paragraph ² Of glass.'],
  ],
  ['', []],
])('the blocks of %j', (text, blocks) => expect(outline(text)).toEqual(blocks))

test.each([
  ['a **b *c* d** e', 'a |b:b |bi:c|b: d| e'],
  ['***a* b** ~~c~~ `*d*`', 'bi:a|b: b| |s:c| |c:*d*'],
  ['2*3*4 * 5 snake_case_name **open', '2*3*4 * 5 snake_case_name **open'],
  ['[a _b_](https://x.y/c_(d)) \\*e\\*', 'l:a |il:b| *e*'],
  ['**日本**語', 'b:日本|語'],
  ['Salt &amp; pepper&nbsp;&#8211; `&amp;` &unknown; AT&T', 'Salt & pepper\u00a0– |c:&amp;| &unknown; AT&T'],
  ['`<br>` and `npm\ninstall`', 'c:<br>| and |c:npm install'],
])('the looks in %j', (text, expected) => {
  const pieces = parseInlines(text).map((inline) => {
    const marks = `${inline.isBold ? 'b' : ''}${inline.isItalic ? 'i' : ''}${inline.isStruck ? 's' : ''}${inline.isCode ? 'c' : ''}${inline.link ? 'l' : ''}`
    return marks ? `${marks}:${inline.text}` : inline.text
  })
  expect(pieces.join('|')).toBe(expected)
})

test('words, dates and numbers of a table stay whole beside long texts', () => {
  const rows = [
    ['#', 'Customer', 'Country', 'Last order'],
    ['1', 'Donaudampfschifffahrtselektrizitätenhauptbetriebswerk und Söhne', 'Germany', '2026-01-14'],
  ]
  const lettersOf = (room: number) => {
    const { shares, scale } = columnWidths(rows, room)
    return shares.map((share) => (share * room) / scale)
  }
  for (const room of [84, 40]) {
    const [number = 0, , country = 0, date = 0] = lettersOf(room)
    expect([number >= 1, country >= 7, date >= 10]).toEqual([true, true, true])
  }
})
