import type { OfficePackage, XmlElement } from '../../packages/index.ts'
import type { Slide } from './plan-slides.ts'
import { slidesOf } from './read-slides.ts'

/** In English Metric Units. */
export interface Box {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

const boxOf = (shape: XmlElement | undefined): Box | undefined => {
  const place = shape?.at('spPr', 'xfrm')
  const number = (name: string, of: string) => Number(place?.child(name)?.attribute(of))
  return (
    place && {
      x: number('off', 'x'),
      y: number('off', 'y'),
      width: number('ext', 'cx'),
      height: number('ext', 'cy'),
    }
  )
}

const placeholders = (root: XmlElement): XmlElement[] =>
  [...root.descendants('sp')].filter((shape) => shape.at('nvSpPr', 'nvPr', 'ph'))

const typeOf = (shape: XmlElement): string => shape.at('nvSpPr', 'nvPr', 'ph')?.attribute('type') ?? 'obj'

const isTitle = (shape: XmlElement): boolean => ['title', 'ctrTitle'].includes(typeOf(shape))
const isText = (shape: XmlElement): boolean => ['obj', 'body', 'subTitle'].includes(typeOf(shape))

/** A layout of the file, with the places for a title and for text. */
export interface Layout {
  readonly part: string
  readonly title?: XmlElement
  readonly text?: XmlElement
}

/** One look of a presentation, with a layout for each kind of slide. */
export class SlideDesign {
  readonly #master: XmlElement
  readonly #layouts: readonly (Layout & { readonly type: string })[]

  constructor(file: OfficePackage, master: string) {
    this.#master = file.read(master)
    this.#layouts = file
      .relationships(master)
      .filter(({ kind, target }) => kind === 'slideLayout' && file.has(target))
      .map(({ target: part }) => {
        const root = file.read(part)
        const shapes = placeholders(root)
        const [title, text] = [shapes.find(isTitle), shapes.find(isText)]
        return { part, type: root.attribute('type') ?? '', title, text }
      })
  }

  /** Whether items of lists get their signs without being told. */
  get hasBullets(): boolean {
    const style = this.#master.at('txStyles', 'bodyStyle', 'lvl1pPr')
    return style?.child('buChar') !== undefined || style?.child('buBlip') !== undefined
  }

  layoutFor({ isOpening, lines, table }: Slide): Layout {
    const named = (type: string) => this.#layouts.find((layout) => layout.type === type)
    const usual = this.#layouts.find(({ title, text }) => title && text) ?? this.#layouts[0]
    const layout =
      (isOpening ? named('title') : undefined) ??
      (table && lines.length === 0 ? named('titleOnly') : undefined) ??
      (isOpening ? usual : undefined) ??
      named('obj') ??
      named('tx') ??
      usual
    if (!layout) throw new Error('The presentation has no layouts to go by.')
    return layout
  }

  /** Where text goes, as the layout or its master has it. */
  textBox(layout: Layout, width: number, height: number): Box {
    const margin = width * 0.06
    const usual = { x: margin, y: height * 0.25, width: width - 2 * margin, height: height * 0.65 }
    return boxOf(layout.text) ?? boxOf(placeholders(this.#master).find(isText)) ?? usual
  }
}

/** Those of the first slide and of the others, as far as the presentation shows. */
export const designsOf = (
  file: OfficePackage,
): { readonly opening: SlideDesign; readonly usual: SlideDesign } => {
  const used = slidesOf(file).flatMap((slide) => {
    const layout = file.related(slide, 'slideLayout')
    return (layout && file.related(layout, 'slideMaster')) ?? []
  })
  const first = used[0] ?? file.related(file.mainPart, 'slideMaster')
  if (!first) throw new Error('The presentation has no layouts to go by.')
  const opening = new SlideDesign(file, first)
  const last = used.at(-1) ?? first
  return { opening, usual: last === first ? opening : new SlideDesign(file, last) }
}
