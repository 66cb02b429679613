import type { OfficePackage, XmlElement } from '../packages/index.ts'
import { type DocumentBlock, inlinePieces } from './editing/index.ts'

/** Elements by which a slide or a paragraph refers to a diagram or a chart. Their texts stand in another part. */
export const drawnElements = ['relIds', 'chart']

const paragraphsOf = (element: XmlElement | undefined): string[] =>
  (element?.all('p') ?? []).map((paragraph) =>
    [...paragraph.descendants('t')].map(({ text }) => text).join(''),
  )

const diagramTexts = (data: XmlElement): string[] =>
  [...data.descendants('pt')].flatMap((point) => paragraphsOf(point.child('t')))

/** The titles, then what the series, their categories and the axes are called. */
const chartTexts = (chart: XmlElement): string[] => [
  ...[...chart.descendants('rich')].flatMap(paragraphsOf),
  ...[...chart.descendants('strCache', 'multiLvlStrCache', 'txData')].flatMap((cache) =>
    [...cache.descendants('v')].map(({ text }) => text),
  ),
  ...[...chart.descendants('strDim')].flatMap((names) =>
    [...names.descendants('pt')].map(({ text }) => text),
  ),
]

interface DrawnText {
  readonly lines: readonly string[]
  /** The thing in which these texts stand, as a noun phrase. */
  readonly lock: string
}

/** Reads the texts of a diagram or a chart as people see them, each once. */
export const drawnTextOf = (file: OfficePackage, part: string, element: XmlElement): DrawnText => {
  const isChart = element.name === 'chart'
  const id = element.attribute(isChart ? 'id' : 'dm')
  const target = file.relationships(part).find((relationship) => relationship.id === id)?.target
  const texts = target && file.has(target) ? (isChart ? chartTexts : diagramTexts)(file.read(target)) : []
  const lines = new Set(texts.map((text) => text.replace(/\s+/g, ' ').trim()).filter(Boolean))
  return { lines: [...lines], lock: isChart ? 'a chart' : 'a diagram' }
}

/** Shows such texts as a list, which can't be changed. */
export const drawnBlock = (
  { lines, lock }: DrawnText,
  place: Pick<DocumentBlock, 'part' | 'elements' | 'isClosed'>,
): DocumentBlock[] => {
  if (lines.length === 0) return []
  const pieces = lines.flatMap((text, index) => [
    { text: index === 0 ? '- ' : '\n- ', lock },
    ...inlinePieces([{ text, look: {}, lock }]),
  ])
  return [{ kind: 'paragraph', pieces, keeps: lock, ...place }]
}
