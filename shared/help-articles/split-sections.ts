import type { HelpSection } from './records.ts'

const headingLine = /^#{1,6}[ \t]+(.+?)[ \t]*#*[ \t]*$/

/** Cuts an article at its headings, of whatever level. Text before the first one has none. */
export const splitSections = (body: string): readonly HelpSection[] => {
  const sections: { heading: string; lines: string[] }[] = [{ heading: '', lines: [] }]
  let isCode = false
  for (const line of body.split(/\r?\n/)) {
    if (/^\s*(?:```|~~~)/.test(line)) isCode = !isCode
    const [, heading] = (!isCode && headingLine.exec(line)) || []
    if (heading) sections.push({ heading: heading.replace(/[*_`]/g, ''), lines: [] })
    else sections.at(-1)?.lines.push(line)
  }
  return sections
    .map(({ heading, lines }) => ({ heading, text: lines.join('\n').trim() }))
    .filter(({ heading, text }) => heading || text)
}
