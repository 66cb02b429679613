import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import fc from 'fast-check'
import { zipSync } from 'fflate'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { DocumentFormat } from '#shared/files'
import { inOneLine } from '#shared/lib'
import { removeFolder, workedMs } from '#shared/lib/testing'
import { encodeXml, OfficePackage } from '../packages/index.ts'
import { appendToDocument, documentToMarkdown, editDocument, finishPdf, markdownToDocument } from './index.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-documents-'))
})
afterEach(() => removeFolder(folder))

const save = (name: string, bytes: Uint8Array): string => {
  writeFileSync(join(folder, name), bytes)
  return join(folder, name)
}
const write = async (format: 'docx' | 'pptx', markdown: string): Promise<string> =>
  save(`a.${format}`, await markdownToDocument(markdown, format))
const read = async (path: string, format: DocumentFormat) => (await documentToMarkdown(path, format)).markdown
const edit = (path: string, format: DocumentFormat, find: string, replace: string, isEvery = false) =>
  editDocument(path, format, { find, replace, isEvery })

const report = `# Report 第三季度 📊

A *short* summary with **bold** words, \`code\` and [a link](https://example.com/?a=1&b=2).

| Customer | Revenue |
| --- | --- |
| 株式会社さくら | 9,800 |
| Müller \\| Söhne | |

- Call 王小明
  - before Friday
- Write to Zoë 😀

1. First
2. Second

> Wise words

---

3\\. isn’t an item, and 5 * 3 is 15.`

test('a Word document reads as it was written', async () => {
  expect(await read(await write('docx', `${report}\n\n\`\`\`\nif (a)\n  b()\n\`\`\``), 'docx')).toBe(
    `${report}\n\n\`\`\`\nif (a)\n  b()\n\`\`\``,
  )
})

test('lists of a Word document keep their numbers', async () => {
  const text = '1. First:\n\nBut carefully.\n\n2. Second\n  1. a\n  2. b\n3. Third\n\nEnd\n\n  1. x\n  2. y'
  expect(await read(await write('docx', text), 'docx')).toBe(text)
})

test('a presentation has a slide for each part, and for what doesn’t fit', async () => {
  const points = Array.from({ length: 20 }, (_, index) => `${index + 1}. Point ${index + 1}`).join('\n')
  const text = await read(await write('pptx', `${report}\n\n## Points\n\n${points}`), 'pptx')
  expect(text.match(/^# \w+/gm)).toEqual([...Array(4).fill('# Report'), '# Points', '# Points'])
  for (const part of ['**bold**', '| 株式会社さくら | 9,800 |', '  - before Friday', '😀', '20. Point 20'])
    expect(text).toContain(part)
})

const letter =
  'It’s “new” – see:\n\nDear Ms **Lovelace**,\n\nThe engine is ready.\n\n- oil\n- coal\n\n| part | price |\n| --- | --- |\n| wheel | 5 |'

test.each([
  ['Dear Ms Lovelace', 'Dear Ms Hopper', 'Dear Ms **Hopper**,'],
  ['Ms **Lovelace**', 'Ms Lovelace', 'Dear Ms Lovelace,'],
  ['engine', '**engine**', 'The **engine** is ready.'],
  ['is ready.', 'is ready.\n\nYours, Ada', 'The engine is ready.\n\nYours, Ada\n\n- oil'],
  ['- oil\n', '', 'ready.\n\n- coal\n\n|'],
  ['- coal', '- coal\n- water', '- oil\n- coal\n- water\n\n|'],
  ['| wheel | 5 |', '| wheel | 6 |\n| axle | 7 |', '| --- |\n| wheel | 6 |\n| axle | 7 |'],
  ['The engine', '# The engine', '\n\n# The engine is ready.'],
  ['ready', '$& <b> & \\', 'The engine is $& '],
  [`It's "new" - see`, `It's "old" - see`, 'It’s “old” – see'],
  ['is ready. ', 'is done.', 'The engine is done.\n\n- oil'],
])('%j becomes %j in a letter', async (find, replace, expected) => {
  const result = await edit(await write('docx', letter), 'docx', find, replace)
  expect(result).toMatchObject({ outcome: 'changed', markdown: expect.stringContaining(expected) })
})

test('a text that stands within a paragraph is never taken from the edges of two', async () => {
  const path = await write('docx', 'One -\n\n\\- - two')
  expect(await edit(path, 'docx', '- -', 'x')).toMatchObject({ count: 1, markdown: 'One -\n\nx two' })
})

const cell = (...texts: readonly string[]) =>
  `<w:tc>${texts.map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`).join('')}</w:tc>`

test.each([
  [
    '<w:p><w:r><w:t>Done</w:t><w:sym w:font="Wingdings" w:char="F0FC"/></w:r></w:p>',
    'Done',
    'Ready\n\nBye',
    'letters of several looks',
  ],
  ['<w:p><w:r><w:t>Done</w:t><w:br w:type="page"/></w:r></w:p>', 'Done', 'Ready\n\nBye', 'page breaks'],
  [
    '<w:p><w:pPr><w:pageBreakBefore/></w:pPr><w:r><w:t>Done</w:t></w:r></w:p>',
    'Done',
    'Ready\n\nBye',
    'page breaks',
  ],
  [
    `<w:tbl><w:tr>${cell('What')}</w:tr><w:tr>${cell('Done', 'today')}</w:tr></w:tbl>`,
    '| Done today |',
    '| Ready today |\n| Bye |',
    'cells with several paragraphs',
  ],
])('what %s holds beside its text is only lost with all of it', async (xml, find, replacement, reason) => {
  const file = OfficePackage.open(await markdownToDocument('Text', 'docx'))
  const { source } = file.read(file.mainPart)
  file.write(file.mainPart, source.replace('<w:body>', `<w:body>${xml}`))
  const path = save('a.docx', file.pack())
  expect(await edit(path, 'docx', find, replacement)).toEqual({ outcome: 'refused', reason })
  const result = await edit(path, 'docx', 'Done', 'Ready')
  const changed = OfficePackage.open((result.outcome === 'changed' && result.bytes) || new Uint8Array())
  expect(changed.read(file.mainPart).source).toContain(xml.replace('Done', 'Ready'))
  expect(await edit(path, 'docx', find, '')).toMatchObject({ markdown: expect.stringMatching(/Text$/) })
})

test('an edit says when a text is missing or there more than once', async () => {
  const path = await write('docx', 'one two one')
  expect(await edit(path, 'docx', 'three', '')).toEqual({ outcome: 'not-found', count: 0 })
  expect(await edit(path, 'docx', 'one', '')).toEqual({ outcome: 'not-found', count: 2 })
  expect(await edit(path, 'docx', 'one', '1', true)).toMatchObject({ count: 2, markdown: '1 two 1' })
})

test('of two slides that read the same each is changed by itself', async () => {
  const path = await write('pptx', '## Same\n\n- a<br>b\n\n---\n\n## Same\n\n- a<br>b')
  const result = await edit(path, 'pptx', 'Same', 'Other', true)
  expect(result).toMatchObject({ count: 2, markdown: '# Other\n\n- a\nb\n\n# Other\n\n- a\nb' })
})

const diagram =
  '<dgm:dataModel><dgm:ptLst><dgm:pt><dgm:t><a:p><a:r><a:t>Hire </a:t></a:r><a:r><a:t>three nurses</a:t></a:r></a:p></dgm:t></dgm:pt><dgm:pt><dgm:t><a:p><a:endParaRPr/></a:p></dgm:t></dgm:pt><dgm:pt><dgm:t><a:p><a:r><a:t>Train *them*</a:t></a:r></a:p></dgm:t></dgm:pt></dgm:ptLst></dgm:dataModel>'
const names = (...texts: readonly string[]) =>
  `<c:strRef><c:strCache>${texts.map((text) => `<c:pt><c:v>${text}</c:v></c:pt>`).join('')}</c:strCache></c:strRef>`
const chart = `<c:chartSpace><c:chart><c:title><c:tx><c:rich><a:p><a:r><a:t>Patients</a:t></a:r></a:p></c:rich></c:tx></c:title>${['Ward A', 'Ward B'].map((ward) => `<c:ser><c:tx>${names(ward)}</c:tx><c:cat>${names('May', 'June')}</c:cat><c:val><c:numRef><c:numCache><c:pt><c:v>7</c:v></c:pt></c:numCache></c:numRef></c:val></c:ser>`).join('')}</c:chart></c:chartSpace>`

test.each([
  ['pptx', '# Plan\n\none point', '</p:spTree>', 'ppt/slides/slide1.xml'],
  ['docx', 'Plan', '<w:sectPr', 'word/document.xml'],
] as const)(
  'the texts of diagrams and charts are read, and stay as they are (%s)',
  async (format, text, end, part) => {
    const file = OfficePackage.open(await markdownToDocument(text, format))
    const add = (name: string, source: string) => file.add(name, source, { by: part, kind: name, type: 'x' })
    const graphics = `<dgm:relIds r:dm="${add('diagram', diagram)}"/><c:chart r:id="${add('chart', chart)}"/>`
    const xml =
      format === 'docx'
        ? `<w:p><w:r><w:drawing>${graphics}</w:drawing></w:r></w:p>`
        : `<p:graphicFrame>${graphics}</p:graphicFrame>`
    file.write(part, file.read(part).source.replace(end, `${xml}${end}`))
    const path = save(`a.${format}`, file.pack())
    expect(await read(path, format)).toBe(
      `${text}\n\n- Hire three nurses\n- Train \\*them\\*\n\n- Patients\n- Ward A\n- May\n- June\n- Ward B`,
    )
    expect(await edit(path, format, 'three', 'four')).toEqual({ outcome: 'refused', reason: 'a diagram' })
    if (format === 'pptx')
      expect(await edit(path, format, 'three nurses', 'three nurses\n\nMore')).toMatchObject({
        outcome: 'refused',
      })
    const inText = text.slice(-4)
    expect(await edit(path, format, inText, 'Idea')).toMatchObject({ outcome: 'changed' })
  },
)

interface Run {
  readonly text: string
  readonly look: string
}

/** A Word document of paragraphs whose letters change their look anywhere. */
const documentOf = async (paragraphs: readonly (readonly Run[])[]): Promise<Uint8Array> => {
  const file = OfficePackage.open(await markdownToDocument('', 'docx'))
  const xml = paragraphs.map((runs) => {
    const texts = runs.map(
      ({ text, look }) =>
        `<w:r><w:rPr>${look}</w:rPr><w:t xml:space="preserve">${encodeXml(text)}</w:t></w:r>`,
    )
    return `<w:p>${texts.join('')}</w:p>`
  })
  const { source } = file.read(file.mainPart)
  file.write(
    file.mainPart,
    source.replace('<w:body>', () => `<w:body>${xml.join('')}`),
  )
  return file.pack()
}
const textsOf = (bytes: Uint8Array): string[] => {
  const file = OfficePackage.open(bytes)
  return [...file.read(file.mainPart).descendants('p')].map((paragraph) =>
    [...paragraph.descendants('t')].map(({ text }) => text).join(''),
  )
}
const filled = (texts: readonly string[]) => texts.map((text) => inOneLine(text)).filter(Boolean)

const words =
  'a Ada b*c * ** _ _x_ ` # ## 1. - + > | [a] [a](b) <i> & \\ ~~ 日本 😀 é --- 2) \\* a|b ``` ﬁ'.split(' ')
const runs = fc.array(
  fc.record({
    text: fc
      .tuple(fc.array(fc.constantFrom(...words), { minLength: 1, maxLength: 6 }), fc.constantFrom('', ' '))
      .map(([all, space]) => all.join(space)),
    look: fc.constantFrom('', '<w:b/>', '<w:i/>', '<w:b/><w:i/>', '<w:strike/>'),
  }),
  { minLength: 1, maxLength: 4 },
)
const paragraphs = fc.array(runs, { minLength: 1, maxLength: 4 })

test('no sign of a text is lost, whatever it could mean in Markdown', () =>
  fc.assert(
    fc.asyncProperty(paragraphs, async (document) => {
      const bytes = await documentOf(document)
      const markdown = await read(save('a.docx', bytes), 'docx')
      expect(filled(textsOf(await markdownToDocument(markdown, 'docx')))).toEqual(filled(textsOf(bytes)))
    }),
    { numRuns: 150 },
  ))

test('an edit changes the words that it names and no others', () =>
  fc.assert(
    fc.asyncProperty(paragraphs, fc.nat(), fc.nat(), fc.nat(), async (document, which, from, size) => {
      const bytes = await documentOf(document)
      const texts = textsOf(bytes)
      const index = which % document.length
      const text = texts[index] ?? ''
      const start = from % text.length
      const find = text.slice(start, start + 1 + (size % 12))
      fc.pre(find.trim() !== '' && !/[*_~`\\[\]|]|^\s|\s$|^[\udc00-\udfff]|[\ud800-\udbff]$/.test(find))
      // Of "###" it isn't plain which two are meant.
      const all = texts.join('\n')
      fc.pre(all.indexOf(find) === all.lastIndexOf(find))
      const result = await edit(save('a.docx', bytes), 'docx', find, 'Hopper')
      if (result.outcome !== 'changed') return
      texts[index] = text.replace(find, 'Hopper')
      expect(filled(textsOf(result.bytes ?? bytes))).toEqual(filled(texts))
    }),
    { numRuns: 150 },
  ))

test('an added text looks like the one before it', async () => {
  const look = '<w:rFonts w:ascii="Garamond"/><w:sz w:val="26"/>'
  const path = save('a.docx', await documentOf([[{ text: 'The engine is ready.', look }]]))
  const result = await appendToDocument(path, 'docx', 'Yours, **Ada**')
  const bytes = result.outcome === 'changed' && result.bytes ? result.bytes : new Uint8Array()
  const file = OfficePackage.open(bytes)
  expect(file.read(file.mainPart).source).toContain(
    '<w:r><w:rPr><w:rFonts w:ascii="Garamond"/><w:b/><w:bCs/><w:sz w:val="26"/></w:rPr><w:t xml:space="preserve">Ada</w:t></w:r>',
  )
})

test('a paragraph that is changed and followed by another one keeps its place on the page', async () => {
  const file = OfficePackage.open(await markdownToDocument('Dear Ada,\n\nThe engine is ready.', 'docx'))
  const { source } = file.read(file.mainPart)
  const right = '<w:p><w:pPr><w:jc w:val="right"/></w:pPr><w:r><w:t xml:space="preserve">'
  file.write(file.mainPart, source.replace('<w:body>', `<w:body>${right}London</w:t></w:r></w:p>`))
  const path = save('a.docx', file.pack())
  const textAfter = async (find: string, replacement: string) => {
    const result = await edit(path, 'docx', find, replacement)
    const bytes = result.outcome === 'changed' && result.bytes ? result.bytes : new Uint8Array()
    return OfficePackage.open(bytes).read(file.mainPart).source
  }
  expect(await textAfter('London', 'Paris, 1 May\n\nYour letter')).toContain(
    `${right}Paris, 1 May</w:t></w:r></w:p><w:p><w:r>`,
  )
  // Another one that moves up to where it stood has its own look.
  expect(await textAfter('London\n\nDear Ada,', 'Dear Grace,')).not.toContain(right)
})

test('a document takes on the look of the person’s template, and ours when that is damaged', async () => {
  const template = OfficePackage.open(await markdownToDocument('A sample', 'docx'))
  const styles = template.read('word/styles.xml').source
  template.write('word/styles.xml', styles.replaceAll('Calibri', 'Garamond'))
  const userFilePath = save('template.docx', template.pack())
  const stylesOf = (bytes: Uint8Array) => OfficePackage.open(bytes).read('word/styles.xml').source
  const letter = await markdownToDocument('# Hello', 'docx', { template: { userFilePath } })
  expect(stylesOf(letter)).toContain('Garamond')
  expect(textsOf(letter)).toEqual(['Hello'])
  save('template.docx', new Uint8Array(100))
  expect(stylesOf(await markdownToDocument('# Hello', 'docx', { template: { userFilePath } }))).toContain(
    'Calibri',
  )
})

test('a small file that would fill the memory isn’t opened', async () => {
  const packed = zipSync({ 'word/document.xml': new Uint8Array(10) }, { level: 0 })
  // The list at its end tells the size of each part.
  const list = Buffer.from(packed).lastIndexOf('PK\x01\x02', undefined, 'latin1')
  new DataView(packed.buffer).setUint32(list + 24, 400 * 1024 * 1024, true)
  await expect(read(save('a.docx', packed), 'docx')).rejects.toThrow('unpacks to 400 MB')
  await expect(read(save('a.docx', new Uint8Array(100)), 'docx')).rejects.toThrow('can’t be opened')
})

test('a small file with a text of millions of characters holds up nobody who gets it', async () => {
  const file = OfficePackage.open(await markdownToDocument('Hello', 'docx'))
  const { mainPart } = file
  file.write(mainPart, file.read(mainPart).source.replace('Hello', 'a'.repeat(11_000_000)))
  expect((await read(save('a.docx', file.pack()), 'docx')).length).toBe(10_000_000)
})

test('a document with thousands of links is read at once', async () => {
  const file = OfficePackage.open(await markdownToDocument('[Ada](https://a.b)', 'docx'))
  const links = 'word/_rels/document.xml.rels'
  const [link = ''] = /<Relationship [^>]*hyperlink[^>]*>/.exec(file.read(links).source) ?? []
  const more = Array.from({ length: 3000 }, (_, index) => link.replace(/Id="\w+"/, `Id="more${index}"`))
  file.extend(links, more.join(''))
  const text = file.read(file.mainPart)
  const [paragraph = ''] = /<w:p>.*<\/w:p>/.exec(text.source) ?? []
  file.write(file.mainPart, text.source.replace(paragraph, paragraph.repeat(3000)))
  const path = save('a.docx', file.pack())
  const start = workedMs()
  expect((await read(path, 'docx')).split('[Ada](https://a.b)')).toHaveLength(3001)
  expect(workedMs() - start).toBeLessThan(10_000)
})

test('a PDF of ours can be changed until somebody else has changed it', async () => {
  const page =
    '%PDF-1.4\n1 0 obj\n<</Title (a)>>\nendobj\nxref\n0 1\ntrailer\n<</Size 2 /Root 9 0 R /Info 1 0 R>>\nstartxref\n40\n%%EOF\n'
  const text = { markdown: 'Dear **Ada**', title: 'Letter' }
  const path = save('a.pdf', await finishPdf(new TextEncoder().encode(page), text))
  expect(await edit(path, 'pdf', 'Ada', 'Zoë')).toEqual({
    outcome: 'changed',
    count: 1,
    markdown: 'Dear **Zoë**',
    title: 'Letter',
  })
})
