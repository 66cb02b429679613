import { posix } from 'node:path'
import { namespaces } from './namespaces.ts'
import { packFiles, unpackFiles } from './packed-files.ts'
import { changeXml, encodeXml, parseXml, type XmlElement } from './xml.ts'

interface Relationship {
  readonly id: string
  /** The last word of its type, such as "styles" or "image". */
  readonly kind: string
  /** The name of another part, or an address outside of the file. */
  readonly target: string
}

const relationshipsOf = (part: string): string =>
  posix.join(posix.dirname(part), '_rels', `${posix.basename(part)}.rels`)

const placeOf = ({ start, end }: XmlElement) => ({ start, end })

/** Files of older programs write their texts in another way, and say so at the beginning. */
const decodeSource = (bytes: Uint8Array): string => {
  const [first, second] = bytes
  const isWide = (first === 0xff && second === 0xfe) || (first === 0xfe && second === 0xff)
  if (!isWide) return new TextDecoder().decode(bytes)
  return new TextDecoder(first === 0xff ? 'utf-16le' : 'utf-16be')
    .decode(bytes)
    .replace(/^(<\?xml[^>]*?)\s+encoding=(?:"[^"]*"|'[^']*')/, '$1')
}

/** A file of Word, PowerPoint or Excel: parts that refer to one another. */
export class OfficePackage {
  readonly #files: Record<string, Uint8Array>
  readonly #roots = new Map<string, XmlElement>()
  /** By the files that tell of them, which a document with thousands of links asks again and again. */
  readonly #relationships = new Map<string, readonly Relationship[]>()

  constructor(files: Readonly<Record<string, Uint8Array>>) {
    this.#files = { ...files }
  }

  static open(bytes: Uint8Array): OfficePackage {
    return new OfficePackage(unpackFiles(bytes))
  }

  /** The part that everything else belongs to. */
  get mainPart(): string {
    const main = this.relationships('').find(({ kind }) => kind === 'officeDocument')?.target
    if (!main || !this.has(main)) throw new Error('The file is damaged, or not what its name says.')
    return main
  }

  has(part: string): boolean {
    return Object.hasOwn(this.#files, part)
  }

  get parts(): readonly string[] {
    return Object.keys(this.#files)
  }

  /** For parts that are too large to be read at once. */
  bytesOf(part: string): Uint8Array {
    return this.#files[part] ?? new Uint8Array()
  }

  /** Its root element. */
  read(part: string): XmlElement {
    const known = this.#roots.get(part)
    if (known) return known
    const bytes = this.#files[part]
    if (!bytes) throw new Error('The file is damaged: a part of it is missing.')
    const root = parseXml(decodeSource(bytes))
    this.#roots.set(part, root)
    return root
  }

  write(part: string, source: string): void {
    this.#files[part] = new TextEncoder().encode(source)
    this.#roots.delete(part)
    this.#relationships.delete(part)
  }

  /** Puts something ahead of the end of a part's root element. */
  extend(part: string, xml: string): void {
    const { source, innerStart, innerEnd, fullName, start, end } = this.read(part)
    const isEmpty = innerStart === end
    const opening = isEmpty ? source.slice(start, end).replace(/\/>$/, '>') : source.slice(start, innerEnd)
    this.write(part, `${source.slice(0, start)}${opening}${xml}</${fullName}>`)
  }

  delete(part: string): void {
    delete this.#files[part]
    delete this.#files[relationshipsOf(part)]
    this.#roots.delete(part)
    this.#relationships.delete(relationshipsOf(part))
    const types = this.read('[Content_Types].xml')
    const entry = types.all('Override').find((element) => element.attribute('PartName') === `/${part}`)
    if (entry) this.write('[Content_Types].xml', types.source.replace(entry.xml, ''))
  }

  /** Which other parts, pictures and addresses a part uses; with an empty name, those of the whole file. */
  relationships(part: string): readonly Relationship[] {
    const file = relationshipsOf(part)
    const known = this.#relationships.get(file)
    if (known || !this.has(file)) return known ?? []
    const found = this.read(file)
      .all('Relationship')
      .map((element) => {
        const target = element.attribute('Target') ?? ''
        const isOutside = element.attribute('TargetMode') === 'External'
        return {
          id: element.attribute('Id') ?? '',
          kind: element.attribute('Type')?.split('/').at(-1) ?? '',
          target: isOutside
            ? target
            : posix.join(target.startsWith('/') ? '' : posix.dirname(part), target).replace(/^\//, ''),
        }
      })
    this.#relationships.set(file, found)
    return found
  }

  related(part: string, kind: string): string | undefined {
    return this.relationships(part).find((relationship) => relationship.kind === kind)?.target
  }

  /** Returns the id by which the part refers to the target. */
  relate(part: string, kind: string, target: string, isOutside = false): string {
    const known = this.relationships(part)
    let number = known.length + 1
    while (known.some(({ id }) => id === `rId${number}`)) number++
    const file = relationshipsOf(part)
    if (!this.has(file))
      this.write(file, `<Relationships xmlns="${namespaces.package}/relationships"></Relationships>`)
    const mode = isOutside ? ' TargetMode="External"' : ''
    const { fullName } = this.read(file)
    const prefix = fullName.slice(0, fullName.indexOf(':') + 1)
    this.extend(
      file,
      `<${prefix}Relationship Id="rId${number}" Type="${namespaces.office}/${kind}" Target="${encodeXml(isOutside ? target : `/${target}`)}"${mode}/>`,
    )
    this.#relationships.set(file, [...known, { id: `rId${number}`, kind, target }])
    return `rId${number}`
  }

  /** Takes back what a part uses of one kind. */
  unrelate(part: string, kind: string): void {
    const file = relationshipsOf(part)
    if (!this.has(file)) return
    const root = this.read(file)
    const gone = root.all('Relationship').filter((each) => each.attribute('Type')?.endsWith(`/${kind}`))
    this.write(
      file,
      changeXml(
        root.source,
        gone.map((each) => ({ ...placeOf(each), xml: '' })),
      ),
    )
  }

  /** Adds a part that another one uses, and returns the id by which it does. */
  add(
    part: string,
    source: string,
    use: { readonly by: string; readonly kind: string; readonly type: string },
  ): string {
    this.write(part, source)
    this.setType(part, use.type)
    return this.relate(use.by, use.kind, part)
  }

  setType(part: string, type: string): void {
    const file = '[Content_Types].xml'
    const types = this.read(file)
    const entry = types.all('Override').find((element) => element.attribute('PartName') === `/${part}`)
    const prefix = types.fullName.slice(0, types.fullName.indexOf(':') + 1)
    const xml = `<${prefix}Override PartName="/${part}" ContentType="${type}"/>`
    if (entry)
      this.write(
        file,
        types.source.replace(entry.xml, () => xml),
      )
    else this.extend(file, xml)
  }

  /** Of the whole document, as its properties tell it. */
  setTitle(title: string): void {
    const part = this.relationships('').find(({ kind }) => kind === 'core-properties')?.target
    if (!part || !this.has(part)) return
    const properties = this.read(part)
    const known = properties.child('title')
    const xml = `<dc:title xmlns:dc="http://purl.org/dc/elements/1.1/">${encodeXml(title)}</dc:title>`
    if (known) this.write(part, changeXml(properties.source, [{ ...placeOf(known), xml }]))
    else this.extend(part, xml)
  }

  /** A name with the next free number, such as "ppt/slides/slide3.xml". */
  freeName(nameOf: (number: number) => string): string {
    let number = 1
    while (this.has(nameOf(number))) number++
    return nameOf(number)
  }

  pack(): Uint8Array {
    return packFiles(this.#files)
  }
}
