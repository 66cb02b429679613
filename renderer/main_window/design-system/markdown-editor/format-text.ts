export const formats = [
  { id: 'heading', icon: 'textT' },
  { id: 'list', icon: 'listChecks' },
  { id: 'link', icon: 'link' },
  { id: 'code', icon: 'code' },
] as const

export type Format = (typeof formats)[number]['id']

interface Formatted {
  text: string
  /** The place where the next selection begins. */
  start: number
  end: number
}

/** Marks up what is selected of a text, as Markdown does. */
export const formatText = (format: Format, text: string, from: number, to: number): Formatted => {
  const replaced = (start: number, end: number, by: string, selected: [number, number]): Formatted => ({
    text: text.slice(0, start) + by + text.slice(end),
    start: start + selected[0],
    end: start + selected[1],
  })
  const words = text.slice(from, to)
  if (format === 'code') return replaced(from, to, `\`${words}\``, [1, 1 + words.length])
  if (format === 'link') {
    const address = 'https://'
    const before = words.length + 3
    return replaced(from, to, `[${words}](${address})`, [before, before + address.length])
  }
  // Headings and lists are made of whole lines.
  const start = text.lastIndexOf('\n', from - 1) + 1
  const next = text.indexOf('\n', to)
  const end = next < 0 ? text.length : next
  const marked = text
    .slice(start, end)
    .split('\n')
    .map((line, index) => (format === 'heading' ? `## ${line}` : `${index + 1}. ${line}`))
    .join('\n')
  return replaced(start, end, marked, [marked.length, marked.length])
}
