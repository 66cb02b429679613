import type { OfficePackage, XmlElement } from '../../packages/index.ts'
import { parseMarkdown } from '../markdown/index.ts'
import { planSlides, type Slide } from './plan-slides.ts'
import { slidesOf } from './read-slides.ts'
import { lineXml, tableXml } from './render-text.ts'

const SLIDE = 'application/vnd.openxmlformats-officedocument.presentationml.slide+xml'
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const DRAWING = 'http://schemas.openxmlformats.org/drawingml/2006/main'
const SLIDES = 'http://schemas.openxmlformats.org/presentationml/2006/main'

interface Box {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

const LINE_HEIGHT = 400_000
const GAP = 150_000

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
interface Layout {
  readonly part: string
  readonly title?: XmlElement
  readonly text?: XmlElement
}

/** Puts slides into a presentation, each on that layout of the file which suits it. */
export class SlideWriter {
  readonly #file: OfficePackage
  readonly #layouts: readonly (Layout & { readonly type: string })[]
  readonly #master: XmlElement

  constructor(file: OfficePackage) {
    this.#file = file
    const master = file.related(file.mainPart, 'slideMaster')
    if (!master) throw new Error('The presentation has no layouts to go by.')
    this.#master = file.read(master)
    this.#layouts = file
      .relationships(master)
      .filter(({ kind, target }) => kind === 'slideLayout' && file.has(target))
      .map(({ target: part }) => {
        const root = file.read(part)
        const shapes = placeholders(root)
        return {
          part,
          type: root.attribute('type') ?? '',
          title: shapes.find(isTitle),
          text: shapes.find(isText),
        }
      })
    if (this.#layouts.length === 0) throw new Error('The presentation has no layouts to go by.')
  }

  add(markdown: string): void {
    for (const slide of planSlides(parseMarkdown(markdown))) this.#addSlide(slide)
  }

  /** What a template shows as an example. */
  deleteAll(): void {
    const main = this.#file.mainPart
    for (const part of slidesOf(this.#file)) {
      const notes = this.#file.related(part, 'notesSlide')
      if (notes) this.#file.delete(notes)
      this.#file.delete(part)
    }
    this.#file.unrelate(main, 'slide')
    const root = this.#file.read(main)
    // Sections and shows of one's own name slides that are gone.
    const stale = [root.child('sldIdLst'), root.child('custShowLst'), root.child('extLst')]
    const source = stale.reduce(
      (text, element) => (element ? text.replace(element.xml, '') : text),
      root.source,
    )
    this.#file.write(main, source)
  }

  #layoutFor({ isOpening, lines, table }: Slide): Layout {
    const named = (type: string) => this.#layouts.find((layout) => layout.type === type)
    const full = this.#layouts.find(({ title, text }) => title && text)
    const first = this.#layouts[0] as Layout
    if (isOpening) return named('title') ?? full ?? first
    if (table && lines.length === 0) return named('titleOnly') ?? named('obj') ?? full ?? first
    return named('obj') ?? named('tx') ?? full ?? first
  }

  /** Where text goes, as the layout or its master has it. */
  #textBox(layout: Layout): Box {
    const inMaster = placeholders(this.#master).find(isText)
    const size = this.#file.read(this.#file.mainPart).child('sldSz')
    const [width, height] = [
      Number(size?.attribute('cx') ?? 12_192_000),
      Number(size?.attribute('cy') ?? 6_858_000),
    ]
    const margin = width * 0.06
    return (
      boxOf(layout.text) ??
      boxOf(inMaster) ?? { x: margin, y: height * 0.25, width: width - 2 * margin, height: height * 0.65 }
    )
  }

  #addSlide(slide: Slide): void {
    const main = this.#file.mainPart
    const part = this.#file.freeName((number) => `ppt/slides/slide${number}.xml`)
    const layout = this.#layoutFor(slide)
    this.#file.write(part, `<p:sld xmlns:a="${DRAWING}" xmlns:r="${OFFICE}" xmlns:p="${SLIDES}"/>`)
    this.#file.relate(part, 'slideLayout', layout.part)
    const shapes = this.#shapesOf(slide, layout, part)
    const id = this.#file.add(
      part,
      `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n<p:sld xmlns:a="${DRAWING}" xmlns:r="${OFFICE}" xmlns:p="${SLIDES}"><p:cSld><p:spTree><p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>${shapes}</p:spTree></p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sld>`,
      { by: main, kind: 'slide', type: SLIDE },
    )
    this.#list(id)
  }

  #shapesOf(slide: Slide, layout: Layout, part: string): string {
    const noteLink = (address: string) => this.#file.relate(part, 'hyperlink', address, true)
    const { title, lines, table } = slide
    const titleXml =
      title.length > 0 ? lineXml({ kind: 'paragraph', level: 0, inlines: title }, noteLink) : ''
    const text = lines.map((line) => lineXml(line, noteLink)).join('')
    const box = this.#textBox(layout)
    const textHeight = table ? Math.min(box.height / 2, lines.length * LINE_HEIGHT) : box.height
    const shapes: string[] = []
    if (titleXml) shapes.push(shapeXml(2, layout.title, plain(titleXml)))
    if (text) {
      const isPlaced = !layout.text || table
      shapes.push(
        shapeXml(
          3,
          layout.text,
          slide.isOpening ? plain(text) : text,
          isPlaced ? { ...box, height: textHeight } : undefined,
        ),
      )
    }
    if (table) {
      const top = box.y + (text ? textHeight + GAP : 0)
      const frame = { ...box, y: top, height: box.y + box.height - top }
      shapes.push(
        `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="4" name="Table"/><p:cNvGraphicFramePr><a:graphicFrameLocks noGrp="1"/></p:cNvGraphicFramePr><p:nvPr/></p:nvGraphicFramePr>${xfrm('p', frame)}<a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/table">${tableXml(table, box.width, noteLink)}</a:graphicData></a:graphic></p:graphicFrame>`,
      )
    }
    return shapes.join('')
  }

  /** Makes the presentation show it, behind all others. */
  #list(relationship: string): void {
    const main = this.#file.mainPart
    const root = this.#file.read(main)
    const list = root.child('sldIdLst')
    const id = Math.max(255, ...(list?.all('sldId') ?? []).map((each) => Number(each.attribute('id')))) + 1
    const entry = `<p:sldId xmlns:p="${root.namespace}" xmlns:r="${OFFICE}" id="${id}" r:id="${relationship}"/>`
    const entries = `<p:sldIdLst xmlns:p="${root.namespace}">${list?.innerXml ?? ''}${entry}</p:sldIdLst>`
    const lists = ['handoutMasterIdLst', 'notesMasterIdLst', 'sldMasterIdLst'].flatMap(
      (name) => root.child(name) ?? [],
    )
    const [start, end] = list
      ? [list.start, list.end]
      : [lists[0]?.end ?? root.innerStart, lists[0]?.end ?? root.innerStart]
    this.#file.write(main, root.source.slice(0, start) + entries + root.source.slice(end))
  }
}

/** A title and the words below it look as the layout wants them. */
const plain = (paragraphs: string): string =>
  paragraphs.replace(/<a:pPr marL="0" indent="0"><a:buNone\/><\/a:pPr>/g, '')

const xfrm = (prefix: 'a' | 'p', { x, y, width, height }: Box): string =>
  `<${prefix}:xfrm><a:off x="${Math.round(x)}" y="${Math.round(y)}"/><a:ext cx="${Math.round(width)}" cy="${Math.round(height)}"/></${prefix}:xfrm>`

const shapeXml = (id: number, like: XmlElement | undefined, paragraphs: string, box?: Box): string => {
  const place = like?.at('nvSpPr', 'nvPr', 'ph')
  const names = ['type', 'idx', 'sz', 'orient'].flatMap((name) => {
    const value = place?.attribute(name)
    return value === undefined ? [] : [`${name}="${value}"`]
  })
  const own = box ? `${xfrm('a', box)}${like ? '' : '<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>'}` : ''
  return `<p:sp><p:nvSpPr><p:cNvPr id="${id}" name="${id === 2 ? 'Title' : 'Text'}"/><p:cNvSpPr/><p:nvPr>${place ? `<p:ph ${names.join(' ')}/>` : ''}</p:nvPr></p:nvSpPr><p:spPr>${own}</p:spPr><p:txBody><a:bodyPr><a:normAutofit/></a:bodyPr><a:lstStyle/>${paragraphs}</p:txBody></p:sp>`
}
