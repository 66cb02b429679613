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

const isOf = (level: number) => (element: XmlElement) => Number(element.attribute('ilvl')) === level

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

  /** The number of the first item in one of the file's lists. */
  firstNumber(list: string, level: number): number {
    const change = this.#entryOf(list)?.all('lvlOverride').find(isOf(level))?.child('startOverride')
    return Number((change ?? this.#levelOf(list, level)?.child('start'))?.attribute('val') ?? 1)
  }

  #isBullet(list: string, level: number): boolean {
    const format = this.#levelOf(list, level)?.child('numFmt')?.attribute('val')
    return format === undefined || format === 'bullet' || format === 'none'
  }

  #entryOf(list: string): XmlElement | undefined {
    return this.#numbering?.all('num').find((num) => num.attribute('numId') === list)
  }

  #levelOf(list: string, level: number): XmlElement | undefined {
    const id = this.#entryOf(list)?.child('abstractNumId')?.attribute('val')
    const kind = this.#numbering?.all('abstractNum').find((each) => each.attribute('abstractNumId') === id)
    return kind?.all('lvl').find(isOf(level))
  }
}

/** In small letters: programs write it in several ways. */
export const nameOf = (style: XmlElement): string =>
  style.child('name')?.attribute('val')?.toLowerCase() ?? ''
