import { namespaces, type OfficePackage, type XmlElement } from '../../packages/index.ts'
import { parseMarkdown } from '../markdown/index.ts'
import { declarations } from './built-in-template.ts'
import { planSlides, type Slide } from './plan-slides.ts'
import { slidesOf } from './read-slides.ts'
import { lineXml, tableXml } from './render-text.ts'
import { type Box, designsOf, type Layout, type SlideDesign } from './slide-design.ts'

const SLIDE = 'application/vnd.openxmlformats-officedocument.presentationml.slide+xml'

const LINE_HEIGHT = 400_000
const GAP = 150_000

/** Where a slide goes and how it looks. */
interface Place {
  readonly design: SlideDesign
  readonly layout: Layout
  readonly box: Box
  readonly part: string
}

/** Puts slides into a presentation, each on that layout of the file which suits it. */
export class SlideWriter {
  readonly #file: OfficePackage
  readonly #designs: ReturnType<typeof designsOf>

  constructor(file: OfficePackage) {
    this.#file = file
    this.#designs = designsOf(file)
  }

  /** A new presentation begins with a slide for its title. */
  add(markdown: string, isNew: boolean): void {
    for (const slide of planSlides(parseMarkdown(markdown)))
      this.#addSlide({ ...slide, isOpening: isNew && slide.isOpening })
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

  #addSlide(slide: Slide): void {
    const main = this.#file.mainPart
    const part = this.#file.freeName((number) => `ppt/slides/slide${number}.xml`)
    const design = slide.isOpening ? this.#designs.opening : this.#designs.usual
    const layout = design.layoutFor(slide)
    const size = this.#file.read(main).child('sldSz')
    const [width, height] = [
      Number(size?.attribute('cx') ?? 12_192_000),
      Number(size?.attribute('cy') ?? 6_858_000),
    ]
    const box = design.textBox(layout, width, height)
    this.#file.write(part, `<p:sld ${declarations}/>`)
    this.#file.relate(part, 'slideLayout', layout.part)
    const shapes = this.#shapesOf(slide, { design, layout, box, part })
    const id = this.#file.add(
      part,
      `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n<p:sld ${declarations}><p:cSld><p:spTree><p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>${shapes}</p:spTree></p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sld>`,
      { by: main, kind: 'slide', type: SLIDE },
    )
    this.#list(id)
  }

  #shapesOf(slide: Slide, { design, layout, box, part }: Place): string {
    const noteLink = (address: string) => this.#file.relate(part, 'hyperlink', address, true)
    const { title, lines, table } = slide
    const titleXml =
      title.length > 0 ? lineXml({ kind: 'paragraph', level: 0, inlines: title }, noteLink) : ''
    const text = lines.map((line) => lineXml(line, noteLink, design.hasBullets)).join('')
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
    const entry = `<p:sldId xmlns:p="${root.namespace}" xmlns:r="${namespaces.office}" id="${id}" r:id="${relationship}"/>`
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
