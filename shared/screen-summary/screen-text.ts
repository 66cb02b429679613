import type { SnapshotNode } from '#shared/accessibility'
import { clean } from './clip.ts'
import { listItemTypes } from './control-types.ts'
import { findPage } from './page.ts'
import { buildTree, isHidden, isNamed, labelOf, type TreeNode } from './screen-tree.ts'

export interface ScreenTextOptions {
  /** Where an earlier page ended. */
  readonly offset?: number
  readonly maxChars?: number
  /** The name of a part of the screen, or a piece of it. */
  readonly section?: string
}

export interface ScreenText {
  readonly text: string
  readonly totalChars: number
  /** Where the next page begins; null on the last one. */
  readonly nextOffset: number | null
  readonly sectionFound: boolean
}

const isLine = ({ node }: TreeNode): boolean =>
  isNamed(node) && (node.headingLevel > 0 || node.controlType === 'Text' || node.controlType === 'Hyperlink')

/** A heading or an entry of a list bears the name of what it leads to, and holds nothing else to read. */
const findSection = (tree: readonly TreeNode[], section: string): TreeNode | undefined => {
  const wanted = section.trim().toLowerCase()
  return tree.find(
    (entry) =>
      entry.children.length > 0 &&
      entry.node.name.toLowerCase().includes(wanted) &&
      !isLine(entry) &&
      !listItemTypes.has(entry.node.controlType),
  )
}

const describeLink = ({ name, value = '' }: SnapshotNode): string => {
  const address = value.trim()
  return /^https?:\/\//i.test(address) && !name.includes(address) ? `${name} (${address})` : name
}

const readLines = (start: TreeNode): readonly string[] => {
  const lines: string[] = []
  let run: string[] = []
  const endRun = () => {
    const line = clean(run.join(' '))
    if (line) lines.push(line)
    run = []
  }
  const add = (line: string) => {
    endRun()
    lines.push(line)
  }
  const read = (entry: TreeNode, isInDocument: boolean): void => {
    const { node, children } = entry
    const { controlType, name, value, headingLevel } = node
    if (isHidden(node, isInDocument)) return
    if (isLine(entry)) {
      if (headingLevel > 0) add(`${'#'.repeat(Math.min(headingLevel, 6))} ${name.trim()}`)
      else run.push(controlType === 'Hyperlink' ? describeLink(node) : name)
      return
    }
    if (listItemTypes.has(controlType)) {
      const label = labelOf(entry)
      if (label) add(`${controlType === 'DataItem' ? '|' : '-'} ${label}`)
      else endRun()
      return
    }
    // What stands in it may be the password itself.
    if (node.isPassword) return
    if ((controlType === 'Edit' || controlType === 'ComboBox') && value) {
      add(`${clean(name) || 'field'}: ${clean(value)}`)
      return
    }
    for (const child of children) read(child, isInDocument || controlType === 'Document')
    if (children.length > 0) endRun()
  }
  read(start, start.node.controlType === 'Document')
  endRun()
  return lines
}

/** Ends a page between lines or else words, unless that would leave it half empty. */
const findEnd = (text: string, start: number, maxChars: number): number => {
  const end = start + maxChars
  if (end >= text.length) return text.length
  for (const between of ['\n', ' ']) {
    const at = text.lastIndexOf(between, end)
    if (at > start + maxChars / 2) return at
  }
  // Half a character would be shown as a broken one.
  return /[\ud800-\udbff]/.test(text.charAt(end - 1)) ? end - 1 : end
}

/** What there is to read in a window, or in one part of it, page by page. */
export const buildScreenText = (
  nodes: readonly SnapshotNode[],
  { offset = 0, maxChars = 6000, section = '' }: ScreenTextOptions = {},
): ScreenText => {
  const tree = buildTree(nodes)
  const [root] = tree
  if (!root) return { text: '', totalChars: 0, nextOffset: null, sectionFound: false }
  const found = section.trim() ? findSection(tree, section) : undefined
  const text = readLines(found ?? findPage(root) ?? root).join('\n')
  const start = Math.min(Math.max(offset, 0), text.length)
  const end = findEnd(text, start, maxChars)
  return {
    text: text.slice(start, end).trim(),
    totalChars: text.length,
    nextOffset: end < text.length ? end : null,
    sectionFound: !section.trim() || found !== undefined,
  }
}
