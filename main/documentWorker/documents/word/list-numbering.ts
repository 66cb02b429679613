import { namespaces, type OfficePackage } from '../../packages/index.ts'
import { withNamespace } from './with-namespace.ts'

const TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.numbering+xml'

const bullets = ['•', '◦', '▪']
const numbers = ['decimal', 'lowerLetter', 'lowerRoman']

/** In twentieths of a point. */
const INDENT = 360

const levelsOf = (isOrdered: boolean): string =>
  Array.from({ length: 9 }, (_, level) => {
    const text = isOrdered ? `%${level + 1}.` : bullets[level % 3]
    const format = isOrdered ? numbers[level % 3] : 'bullet'
    return `<w:lvl w:ilvl="${level}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/><w:lvlJc w:val="left"/><w:pPr><w:ind w:left="${INDENT * (level + 1)}" w:hanging="${INDENT}"/></w:pPr></w:lvl>`
  }).join('')

/** The lists of a Word file. */
export class ListNumbering {
  readonly #file: OfficePackage
  readonly #kinds = new Map<boolean, string>()

  constructor(file: OfficePackage) {
    this.#file = file
  }

  /** Returns the number by which paragraphs belong to the new list. */
  start(isOrdered: boolean, first = 1): string {
    const part = this.#ensurePart()
    const kind = this.#kinds.get(isOrdered) ?? this.#addKind(part, isOrdered)
    const list = this.#freeId(part, 'num', 'numId')
    const start = isOrdered
      ? `<w:lvlOverride w:ilvl="0"><w:startOverride w:val="${first}"/></w:lvlOverride>`
      : ''
    this.#insert(
      part,
      ['numIdMacAtCleanup'],
      `<w:num w:numId="${list}"><w:abstractNumId w:val="${kind}"/>${start}</w:num>`,
    )
    return list
  }

  #ensurePart(): string {
    const main = this.#file.mainPart
    const known = this.#file.related(main, 'numbering')
    if (known && this.#file.has(known)) return known
    const part = this.#file.freeName((number) => `word/numbering${number}.xml`)
    this.#file.add(part, `<w:numbering xmlns:w="${namespaces.word}"></w:numbering>`, {
      by: main,
      kind: 'numbering',
      type: TYPE,
    })
    return part
  }

  #freeId(part: string, element: string, name: string): string {
    const used = this.#file
      .read(part)
      .all(element)
      .map((each) => Number(each.attribute(name)))
    return `${Math.max(0, ...used) + 1}`
  }

  #addKind(part: string, isOrdered: boolean): string {
    const id = this.#freeId(part, 'abstractNum', 'abstractNumId')
    const xml = `<w:abstractNum w:abstractNumId="${id}"><w:multiLevelType w:val="hybridMultilevel"/>${levelsOf(isOrdered)}</w:abstractNum>`
    this.#insert(part, ['num', 'numIdMacAtCleanup'], xml)
    this.#kinds.set(isOrdered, id)
    return id
  }

  /** Word takes a file for damaged in which these don't stand in order. */
  #insert(part: string, ahead: readonly string[], xml: string): void {
    const root = this.#file.read(part)
    const own = withNamespace(xml, root)
    const next = root.children.find(({ name }) => ahead.includes(name))
    if (!next) this.#file.extend(part, own)
    else this.#file.write(part, root.source.slice(0, next.start) + own + root.source.slice(next.start))
  }
}
