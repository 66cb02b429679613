import { changeXml, type OfficePackage, type XmlChange, type XmlElement } from '../../packages/index.ts'
import type { DocumentBlock } from './document-text.ts'

/** Gathers what changes in the parts of a file. Nothing is written before all of it is known. */
export class FileChanges {
  readonly #file: OfficePackage
  readonly #changes = new Map<string, XmlChange[]>()
  /** By their sources. */
  readonly #parts: ReadonlyMap<string, string>

  constructor(file: OfficePackage, blocks: readonly DocumentBlock[]) {
    this.#file = file
    const parts = new Map(blocks.map(({ part, elements: [{ source }] }) => [part, source]))
    this.#parts = new Map([...parts].map(([part, source]) => [source, part]))
  }

  replace({ source, start, end }: XmlElement, xml: string): void {
    this.#add(this.#parts.get(source) ?? '', { start, end, xml })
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
