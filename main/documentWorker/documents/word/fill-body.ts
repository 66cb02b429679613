import type { OfficePackage, XmlElement } from '../../packages/index.ts'

const drawings = ['drawing', 'pict', 'AlternateContent']

const isPicture = (element: XmlElement): boolean =>
  element.name === 'p' &&
  element.at('pPr', 'sectPr') === undefined &&
  [...element.descendants(...drawings)].length > 0

/** The last element of a text tells of its pages and isn't part of what people read. */
const placesIn = (file: OfficePackage) => {
  const root = file.read(file.mainPart)
  const body = root.child('body')
  if (!body) throw new Error('The file is damaged, or not what its name says.')
  const last = body.children.at(-1)
  const end = last?.name === 'sectPr' ? last.start : body.innerEnd
  const first = body.children.find((element) => !isPicture(element))
  return { source: root.source, start: Math.min(end, first?.start ?? end), end }
}

/** A template's own text is only a sample; a picture above it is the head of a letter. */
export const fillBody = (file: OfficePackage, xml: string): void => {
  const { source, start, end } = placesIn(file)
  file.write(file.mainPart, source.slice(0, start) + xml + source.slice(end))
}

export const addToBody = (file: OfficePackage, xml: string): void => {
  const { source, end } = placesIn(file)
  file.write(file.mainPart, source.slice(0, end) + xml + source.slice(end))
}
