/** Stands for an address while the marks around it are taken away. No keyboard writes it. */
const MASK = '\uE000'
const MASKED = new RegExp(`${MASK}(\\d+)${MASK}`, 'g')

const autolink = /<((?:https?:\/\/|mailto:)[^\s>]{1,2000})>/gi
const linkLike = /^(?:https?:\/\/|mailto:|tel:|www\.)/i
const bareAddress = /(?:https?:\/\/|mailto:|www\.)[^\s<>()[\]"'`]+/gi
const emailAddress = /(?<![\w.%+-])[\w.%+-]+@[a-z\d-]+(?:\.[a-z\d-]+)+/gi

/** What ends a sentence belongs to the sentence and not to an address in it. */
const withoutPunctuation = (address: string): string => {
  let end = address.length
  while ('.,;:!?'.includes(address.charAt(end - 1)) && end > 0) end--
  return address.slice(0, end)
}

/** Lines that only say how others are to be shown. */
const isMark = (line: string): boolean => {
  const text = line.trim()
  if (/^(?:```|~~~)/.test(text)) return true
  const cells = text.replace(/^\|/, '').replace(/\|$/, '').split('|')
  return cells.every((cell) => /^:?-{3,}:?$/.test(cell.trim()))
}

/** Where a link leads, if a reader can follow it from a letter; otherwise nothing. */
const targetOf = (written: string): string => {
  const inside = written.trim().replace(/^</, '').replace(/>$/, '')
  const title = inside.search(/\s["'(]/)
  const target = (title < 0 ? inside : inside.slice(0, title)).trim()
  return linkLike.test(target) ? withoutPunctuation(target) : ''
}

/** Replaces "[label](target)", or the same behind a "!". A pattern would take minutes for a text full of brackets. */
const replaceLinks = (
  text: string,
  opening: '[' | '![',
  replace: (label: string, target: string) => string,
): string => {
  const [first = '', ...others] = text.split('](')
  const pieces: string[] = []
  let before = first
  for (const behind of others) {
    const start = before.indexOf(opening, before.lastIndexOf(']') + 1)
    const end = behind.search(/[\n)]/)
    const label = before.slice(start + opening.length)
    if (start >= 0 && behind[end] === ')' && (label || opening === '![')) {
      pieces.push(before.slice(0, start), replace(label, behind.slice(0, end)))
      before = behind.slice(end + 1)
    } else {
      pieces.push(before, '](')
      before = behind
    }
  }
  return [...pieces, before].join('')
}

const linksToText = (text: string): string => {
  const withoutPictures = replaceLinks(text.replace(autolink, '$1'), '![', (label) => label)
  return replaceLinks(withoutPictures, '[', (label, written) => {
    const target = targetOf(written)
    return target && !label.includes(target) ? `${label} (${target})` : label
  })
}

const cleanLine = (line: string): string => {
  const text = line
    .replace(/^ {0,3}#{1,6}\s+/, '')
    .replace(/^ {0,3}> ?/, '')
    .replace(/^(\s*)[-*+]\s+/, '$1- ')
    .replace(/^(\s*\d+)[.)]\s+/, '$1. ')
  if (!text.includes('|')) return text
  const cells = text.replace(/^\s*\| ?/, '').replace(/ ?\|\s*$/, '')
  return cells
    .split('|')
    .map((cell) => cell.trim())
    .join('\t')
}

/** Marks count only right beside what they mark: "2 * 3 * 4" is no slanted 3. */
const withoutMarks = (text: string): string =>
  text
    .split('\n')
    .filter((line) => !isMark(line))
    .join('\n')
    .replace(/`([^`\n]+)`/g, '$1')
    .replace(/(\*\*|__)(?!\s)([\s\S]{1,2000}?)(?<!\s)\1/g, '$2')
    .replace(/~~(?!\s)([\s\S]{1,2000}?)(?<!\s)~~/g, '$1')
    .replace(/(?<![\p{L}\d_])([*_])(?!\s)([^*_\n]+)(?<!\s)\1/gu, '$2')
    .replace(/\\([\\`*_{}[\]()#+\-.!|])/g, '$1')
    .split('\n')
    .map(cleanLine)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()

/** Markdown as people write letters: links with their address, tables with tabs, and no marks. */
export const stripMarkdownForPlainText = (text: string): string => {
  const addresses: string[] = []
  const mask = (found: string) => {
    const address = withoutPunctuation(found)
    addresses.push(address)
    return `${MASK}${addresses.length - 1}${MASK}${found.slice(address.length)}`
  }
  const masked = linksToText(text.replace(/\r\n?/g, '\n'))
    .replace(bareAddress, mask)
    .replace(emailAddress, mask)
  const plain = withoutMarks(masked)
  if (addresses.length === 0) return plain
  return plain
    .replace(MASKED, (group, number: string) => addresses[Number(number)] ?? group)
    .replaceAll(MASK, '')
}

/** Some programs take whatever stands around an "@" for an address to write to, and cut the link in two. */
export const encodeAtSignsInUrls = (text: string): string =>
  text.replace(/https?:\/\/[^\s<>()[\]"'`]+/gi, (address) => {
    const end = address.slice(address.indexOf('://') + 3).search(/[/?#]/)
    const path = end < 0 ? address.length : address.indexOf('://') + 3 + end
    return address.slice(0, path) + address.slice(path).replaceAll('@', '%40')
  })
