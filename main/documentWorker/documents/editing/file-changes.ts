import { changeXml, type OfficePackage, type XmlChange, type XmlElement } from '../../packages/index.ts'
import type { DocumentBlock } from './document-text.ts'

const rootOf = (element: XmlElement): XmlElement => {
  let root = element
  while (root.parent) root = root.parent
  return root
}

/** Gathers what changes in the parts of a file. Nothing is written before all of it is known. */
export class FileChanges {
  readonly #file: OfficePackage
  readonly #changes = new Map<string, XmlChange[]>()
  /** By their root elements: two parts can read the same. */
  readonly #parts: ReadonlyMap<XmlElement, string>

  constructor(file: OfficePackage, blocks: readonly DocumentBlock[]) {
    this.#file = file
    this.#parts = new Map(blocks.map(({ part, elements: [element] }) => [rootOf(element), part]))
  }

  replace(element: XmlElement, xml: string): void {
    const { start, end } = element
    this.#add(this.#parts.get(rootOf(element)) ?? '', { start, end, xml })
  }

  insert(part: string, at: number, xml: string): void {
    this.#add(part, { start: at, end: at, xml })
  }

  write(): void {
    for (const [part, changes] of this.#changes)
      this.#file.write(part, changeXml(this.#file.read(part).source, changes))
  }

  #add(part: string, change: XmlChange): void {
    const changes = this.#changes.get(part)
    if (changes) changes.push(change)
    else this.#changes.set(part, [change])
  }
}
