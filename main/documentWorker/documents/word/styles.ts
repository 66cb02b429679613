import type { OfficePackage, XmlElement } from '../../packages/index.ts'
import type { BlockKind } from '../editing/document-text.ts'

export interface ParagraphKind {
  readonly kind: BlockKind
  readonly level?: number
  /** Which of the file's lists it belongs to. */
  readonly list?: string
}

const headingName = /^heading ([1-9])$/
const codeName = /preformatted|\bcode\b|source/

/** The styles of a Word file. What is called by names here has other ids in files of other languages. */
export class WordStyles {
  readonly #styles = new Map<string, XmlElement>()
  readonly #numbering: XmlElement | null

  constructor(file: OfficePackage) {
    const [styles, numbering] = ['styles', 'numbering'].map((kind) => {
      const part = file.related(file.mainPart, kind)
      return part && file.has(part) ? file.read(part) : null
    })
    for (const style of styles?.all('style') ?? []) this.#styles.set(style.attribute('styleId') ?? '', style)
    this.#numbering = numbering ?? null
  }

  /** The style and those that it is based on. */
  #chain(id: string | undefined): XmlElement[] {
    const chain: XmlElement[] = []
    let style = this.#styles.get(id ?? '')
    while (style && !chain.includes(style)) {
      chain.push(style)
      style = this.#styles.get(style.child('basedOn')?.attribute('val') ?? '')
    }
    return chain
  }

  kindOf(properties: XmlElement | undefined): ParagraphKind {
    const chain = this.#chain(properties?.child('pStyle')?.attribute('val'))
    const names = chain.map(nameOf)
    const heading = names.flatMap((name) => headingName.exec(name)?.[1] ?? [])[0]
    if (heading) return { kind: 'heading', level: Math.min(6, Number(heading)) }
    if (names.includes('title')) return { kind: 'heading', level: 1 }
    const all = [properties, ...chain.map((style) => style.child('pPr'))]
    const outline = all.flatMap((each) => each?.child('outlineLvl')?.attribute('val') ?? [])[0]
    if (outline && Number(outline) < 6) return { kind: 'heading', level: Number(outline) + 1 }
    const list = all.flatMap((each) => each?.child('numPr') ?? [])
    const number = list.flatMap((each) => each.child('numId')?.attribute('val') ?? [])[0]
    if (number && number !== '0') {
      const level = Number(list.flatMap((each) => each.child('ilvl')?.attribute('val') ?? [])[0] ?? 0)
      return { kind: this.#isBullet(number, level) ? 'bullet' : 'numbered', level, list: number }
    }
    if (names.some((name) => codeName.test(name))) return { kind: 'code' }
    if (names.some((name) => name.includes('quot'))) return { kind: 'quote' }
    return { kind: 'paragraph' }
  }

  #isBullet(number: string, level: number): boolean {
    const use = this.#numbering?.all('num').find((num) => num.attribute('numId') === number)
    const id = use?.child('abstractNumId')?.attribute('val')
    const list = this.#numbering?.all('abstractNum').find((each) => each.attribute('abstractNumId') === id)
    const format = list
      ?.all('lvl')
      .find((each) => Number(each.attribute('ilvl')) === level)
      ?.child('numFmt')
      ?.attribute('val')
    return format === undefined || format === 'bullet' || format === 'none'
  }
}

/** In small letters: programs write it in several ways. */
export const nameOf = (style: XmlElement): string =>
  style.child('name')?.attribute('val')?.toLowerCase() ?? ''
