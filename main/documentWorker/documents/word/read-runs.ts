import type { XmlElement } from '../../packages/index.ts'
import { drawnElements } from '../drawn-texts.ts'
import type { Fragment, Look } from '../editing/inline-pieces.ts'

export const isOn = (element: XmlElement | undefined): boolean =>
  element !== undefined && !['0', 'false', 'off', 'none'].includes(element.attribute('val') ?? '')

/** Some styles say no more than Markdown can. */
const styleLooks: readonly (readonly [name: RegExp, look: Look])[] = [
  [/code|preformatted/i, { isCode: true }],
  [/^strong$/i, { isBold: true }],
  [/^emphasis$/i, { isItalic: true }],
]

const lookOf = (run: XmlElement): Look => {
  const properties = run.child('rPr')
  const style = properties?.child('rStyle')?.attribute('val') ?? ''
  return {
    ...styleLooks.find(([name]) => name.test(style))?.[1],
    ...(isOn(properties?.child('b')) && { isBold: true }),
    ...(isOn(properties?.child('i')) && { isItalic: true }),
    ...(isOn(properties?.child('strike')) && { isStruck: true }),
  }
}

/** Their texts aren't there any more: somebody has deleted or moved them, and the file only remembers. */
const gone = ['del', 'moveFrom']
const FIELD = 'a field that Word fills in by itself'

/** The texts of a paragraph. Notes, text boxes, diagrams and charts stand elsewhere, and are told of. */
export class RunReader {
  readonly fragments: Fragment[] = []
  readonly textBoxes: XmlElement[] = []
  readonly drawn: XmlElement[] = []
  readonly notes: { readonly kind: 'footnote' | 'endnote'; readonly id: string }[] = []
  /** The thing in the paragraph that can't be made anew from the text. */
  keeps: string | undefined
  readonly #linkOf: (id: string) => string | undefined
  /** A field consists of its instruction and of what it shows, between marks that can stand in several runs. */
  readonly #fields: { instruction: string; isShown: boolean }[] = []

  constructor(linkOf: (id: string) => string | undefined) {
    this.#linkOf = linkOf
  }

  read(parent: XmlElement, outer: Look = {}, lock?: string): void {
    for (const element of parent.children) this.#readElement(element, outer, lock)
  }

  #readElement(element: XmlElement, outer: Look, lock: string | undefined): void {
    const { name } = element
    if (name === 'r') this.#readRun(element, outer, lock)
    else if (gone.includes(name)) this.keeps ??= 'tracked changes'
    else if (name === 'hyperlink') {
      const link = this.#linkOf(element.attribute('id') ?? '')
      this.read(element, link ? { ...outer, link } : outer, lock)
    } else if (name === 'fldSimple') {
      this.keeps ??= 'fields'
      this.read(element, outer, FIELD)
    } else if (name === 'oMath' || name === 'oMathPara') {
      this.keeps ??= 'formulas'
      const text = [...element.descendants('t')].map((each) => each.text).join('')
      this.fragments.push({ text, look: {}, lock: 'a formula' })
    } else if (name === 'commentRangeStart') this.keeps ??= 'comments'
    else if (name === 'bookmarkStart' && element.attribute('name') !== '_GoBack') this.keeps ??= 'bookmarks'
    else if (!name.endsWith('Pr')) {
      if (name === 'ins' || name === 'moveTo') this.keeps ??= 'tracked changes'
      if (name === 'sdt') this.keeps ??= 'form fields'
      this.read(element, outer, lock)
    }
  }

  #readRun(run: XmlElement, outer: Look, outerLock: string | undefined): void {
    const look = { ...outer, ...lookOf(run) }
    for (const element of run.children) {
      const field = this.#fields.at(-1)
      const isLink = /^\s*HYPERLINK\b/.test(field?.instruction ?? '')
      const lock = outerLock ?? (field && !isLink ? FIELD : undefined)
      const isHidden = this.#fields.some(({ isShown }) => !isShown)
      const add = (text: string, source?: Fragment['source']) => {
        if (text && !isHidden)
          this.fragments.push({ text, look, ...(source && { source }), ...(lock && { lock }) })
      }
      switch (element.name) {
        case 't':
          add(element.text, { node: element, offset: 0 })
          break
        case 'tab':
        case 'ptab':
          add('\t')
          break
        case 'br':
        case 'cr':
          if (!['page', 'column'].includes(element.attribute('type') ?? '')) add('\n')
          break
        case 'noBreakHyphen':
          add('-')
          break
        case 'fldChar':
          this.#changeField(element.attribute('fldCharType'))
          break
        case 'instrText':
          if (field) field.instruction += element.text
          break
        case 'footnoteReference':
        case 'endnoteReference':
          this.#readNote(element, add)
          break
        case 'ruby':
          this.keeps ??= 'readings of characters'
          for (const base of element.all('rubyBase')) this.read(base, look, lock)
          break
        case 'AlternateContent':
        case 'drawing':
        case 'pict':
        case 'object':
          this.#readDrawing(element)
          break
      }
    }
  }

  #changeField(type: string | undefined): void {
    const field = this.#fields.at(-1)
    this.keeps ??= 'fields'
    if (type === 'begin') this.#fields.push({ instruction: '', isShown: false })
    else if (type === 'separate' && field) field.isShown = true
    else if (type === 'end') this.#fields.pop()
  }

  #readNote(reference: XmlElement, add: (text: string) => void): void {
    const kind = reference.name === 'footnoteReference' ? 'footnote' : 'endnote'
    const id = reference.attribute('id') ?? ''
    this.keeps ??= 'footnotes'
    this.notes.push({ kind, id })
    add(`[^${kind === 'endnote' ? 'e' : ''}${id}]`)
  }

  /** Reads a drawing once: newer programs show the first version, and a copy for older ones follows. */
  #readDrawing(element: XmlElement): void {
    this.keeps ??= 'pictures'
    const shown = element.name === 'AlternateContent' ? (element.child('Choice') ?? element) : element
    this.textBoxes.push(...shown.descendants('txbxContent'))
    this.drawn.push(...shown.descendants(...drawnElements))
  }
}
