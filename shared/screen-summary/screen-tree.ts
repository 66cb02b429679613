import type { SnapshotNode } from '#shared/accessibility'
import { clip } from './clip.ts'
import {
  containerTypes,
  groupingTypes,
  neverShownTypes,
  passiveTypes,
  sectionTitles,
} from './control-types.ts'

/** A node of the snapshot in its place, with what the whole subtree says about it. */
export interface TreeNode {
  readonly node: SnapshotNode
  readonly parent: TreeNode | null
  readonly children: TreeNode[]
  /** Nodes in the subtree, this one included. */
  size: number
  hasNamedText: boolean
  /** It is a control that a person can act on, and worth a line. */
  isListed: boolean
  hasListed: boolean
}

export const isNamed = ({ name }: SnapshotNode): boolean => name.trim() !== ''

/**
 * Builds the tree from the flat list. Only what is below the first node counts. Gives the nodes in tree order,
 * the root first.
 */
export const buildTree = (nodes: readonly SnapshotNode[]): readonly TreeNode[] => {
  const tree: TreeNode[] = []
  const open: { readonly depth: number; readonly entry: TreeNode | null }[] = []
  for (const node of nodes) {
    while ((open.at(-1)?.depth ?? -1) >= node.depth) open.pop()
    const parent = open.at(-1)?.entry ?? null
    const isPart = parent !== null || tree.length === 0
    const entry = isPart ? createNode(node, parent) : null
    if (entry) {
      tree.push(entry)
      parent?.children.push(entry)
    }
    open.push({ depth: node.depth, entry })
  }
  // The list holds parents before their children, so from its end each child is summarised before its parent.
  for (const entry of tree.toReversed()) summarise(entry)
  return tree
}

const createNode = (node: SnapshotNode, parent: TreeNode | null): TreeNode => ({
  node,
  parent,
  children: [],
  size: 1,
  hasNamedText: false,
  isListed: false,
  hasListed: false,
})

const summarise = (entry: TreeNode): void => {
  const { node, children } = entry
  for (const child of children) {
    entry.size += child.size
    entry.hasNamedText ||= child.hasNamedText || (child.node.controlType === 'Text' && isNamed(child.node))
    entry.hasListed ||= child.hasListed || child.isListed
  }
  const isControl = node.isInteractive && !passiveTypes.has(node.controlType)
  const isWorthIt = !containerTypes.has(node.controlType) || isNamed(node) || entry.hasNamedText
  entry.isListed = isControl && isWorthIt && !(containerTypes.has(node.controlType) && entry.hasListed)
}

export function* subtreeOf(entry: TreeNode): Generator<TreeNode> {
  yield entry
  for (const child of entry.children) yield* subtreeOf(child)
}

const LABEL_TEXTS = 3

/** What a person would call it: its name, else the texts inside it, else its technical id. */
export const labelOf = (entry: TreeNode): string => {
  const { node } = entry
  if (isNamed(node)) return node.name.trim()
  if (entry.hasNamedText) {
    const texts = new Set<string>()
    for (const { node: inner } of subtreeOf(entry)) {
      if (inner !== node && inner.controlType === 'Text' && isNamed(inner)) texts.add(inner.name.trim())
      if (texts.size === LABEL_TEXTS) break
    }
    return [...texts].join(' · ')
  }
  return node.automationId ? `#${node.automationId}` : ''
}

const windowButtons = /^(?:minimize|maximize|restore|restore down|close)$/i

/** Left out with everything inside it. */
export const isHidden = ({ controlType, name }: SnapshotNode, isInDocument: boolean): boolean =>
  neverShownTypes.has(controlType) ||
  (!isInDocument && controlType === 'Button' && windowButtons.test(name.trim()))

/** Counts no further than to two. */
const countMeaningful = ({ node, children }: TreeNode, isInDocument: boolean): number => {
  const areInDocument = isInDocument || node.controlType === 'Document'
  let count = 0
  for (const child of children) {
    if (count > 1) break
    const { isInteractive, controlType, headingLevel } = child.node
    if (isHidden(child.node, areInDocument)) continue
    const isText = controlType === 'Text' || headingLevel > 0
    count += isInteractive || (isText && isNamed(child.node)) ? 1 : countMeaningful(child, areInDocument)
  }
  return count
}

/** The title of the section that the node opens; null when it opens none. */
export const sectionTitleOf = (entry: TreeNode, isInDocument: boolean): string | null => {
  const { node, parent } = entry
  const title = sectionTitles[node.controlType]
  if (!parent || !title) return null
  if (groupingTypes.has(node.controlType) && !(isNamed(node) && countMeaningful(entry, isInDocument) > 1))
    return null
  return isNamed(node) ? `${title} "${clip(node.name, 60)}"` : title
}
