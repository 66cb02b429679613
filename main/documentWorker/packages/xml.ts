const token =
  /<!--[\s\S]*?-->|<!\[CDATA\[[\s\S]*?\]\]>|<\?[\s\S]*?\?>|<(\/?)([^\s/>!?]+)([^>"']*(?:(?:"[^"]*"|'[^']*')[^>"']*)*)>|<!/g

const entities: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }

const decode = (text: string): string =>
  text.includes('&')
    ? text.replace(/&(?:#x([\da-f]{1,6})|#(\d{1,7})|(\w+));/gi, (whole, hex, decimal, name) => {
        if (name) return entities[name] ?? whole
        const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
        return code <= 0x10ffff ? String.fromCodePoint(code) : ''
      })
    : text

/** Characters that no XML may hold, not even as entities: one of them, and the file opens nowhere. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
const forbidden = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g

export const encodeXml = (text: string): string =>
  text
    .replace(forbidden, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')

/** An element and where it stands in its source, so that all else can stay as it was when it is changed. */
export class XmlElement {
  readonly children: XmlElement[] = []
  /** Behind its end tag. */
  end = 0
  innerEnd = 0
  readonly source: string
  /** With the prefix that the file uses for its namespace. */
  readonly fullName: string
  readonly start: number
  readonly innerStart: number
  readonly parent: XmlElement | null
  readonly #attributes: string

  constructor(
    place: Pick<XmlElement, 'source' | 'fullName' | 'start' | 'innerStart' | 'parent'>,
    attributes: string,
  ) {
    this.source = place.source
    this.fullName = place.fullName
    this.start = place.start
    this.innerStart = place.innerStart
    this.parent = place.parent
    this.#attributes = attributes
  }

  /** Without its prefix. */
  get name(): string {
    return this.fullName.slice(this.fullName.indexOf(':') + 1)
  }

  /** Which its own prefix stands for. Only the root tells. */
  get namespace(): string {
    const prefix = this.fullName.slice(0, Math.max(0, this.fullName.indexOf(':')))
    return this.attribute(prefix ? `xmlns:${prefix}` : 'xmlns') ?? ''
  }

  get xml(): string {
    return this.source.slice(this.start, this.end)
  }

  get innerXml(): string {
    return this.source.slice(this.innerStart, this.innerEnd)
  }

  /** Of an element that holds only text. */
  get text(): string {
    const inner = this.innerXml
    if (!inner.includes('<')) return decode(inner)
    return inner
      .split(/(<!\[CDATA\[[\s\S]*?\]\]>)/)
      .map((part) =>
        part.startsWith('<![CDATA[') ? part.slice(9, -3) : decode(part.replace(/<[^>]*>/g, '')),
      )
      .join('')
  }

  /** By its name as the file writes it; without a prefix, with whichever prefix it has. */
  attribute(name: string): string | undefined {
    const prefix = name.includes(':') ? '' : '(?:[\\w.-]+:)?'
    const found = new RegExp(`(?:^|\\s)${prefix}${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`).exec(
      this.#attributes,
    )
    const value = found?.[1] ?? found?.[2]
    return value === undefined ? undefined : decode(value)
  }

  child(name: string): XmlElement | undefined {
    return this.children.find((child) => child.name === name)
  }

  /** Follows a path of children. */
  at(...names: readonly string[]): XmlElement | undefined {
    return names.reduce<XmlElement | undefined>((element, name) => element?.child(name), this)
  }

  all(name: string): XmlElement[] {
    return this.children.filter((child) => child.name === name)
  }

  /** With this name, however deep. Nothing is looked for inside of those that were found. */
  *descendants(...names: readonly string[]): Generator<XmlElement> {
    for (const child of this.children)
      if (names.includes(child.name)) yield child
      else yield* child.descendants(...names)
  }
}

const MAX_DEPTH = 500

/** Gives the root element. Throws for what isn't well-formed. */
export const parseXml = (source: string): XmlElement => {
  let root: XmlElement | undefined
  const open: XmlElement[] = []
  for (const match of source.matchAll(token)) {
    const [whole, isEnd, fullName, attributes = ''] = match
    if (whole === '<!') throw new Error('The file holds definitions of its own, which are not read.')
    if (!fullName) continue
    const end = match.index + whole.length
    if (isEnd) {
      const element = open.pop()
      if (element?.fullName !== fullName) throw new Error('The file is damaged.')
      element.innerEnd = match.index
      element.end = end
      continue
    }
    const parent = open.at(-1) ?? null
    const element = new XmlElement(
      { source, fullName, start: match.index, innerStart: end, parent },
      attributes,
    )
    if (parent) parent.children.push(element)
    else root ??= element
    if (attributes.endsWith('/')) {
      element.innerEnd = end
      element.end = end
    } else if (open.push(element) > MAX_DEPTH) throw new Error('The file is nested too deeply.')
  }
  if (!root || open.length > 0) throw new Error('The file is damaged.')
  return root
}

export interface XmlChange {
  readonly start: number
  readonly end: number
  readonly xml: string
}

/** Changes parts of a source, which mustn't overlap. Those at the same place keep their order. */
export const changeXml = (source: string, changes: readonly XmlChange[]): string => {
  const pieces: string[] = []
  let at = 0
  for (const { start, end, xml } of changes.toSorted((one, other) => one.start - other.start)) {
    pieces.push(source.slice(at, start), xml)
    at = end
  }
  return [...pieces, source.slice(at)].join('')
}
