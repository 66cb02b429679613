import type { SnapshotNode } from '#shared/accessibility'
import { isBrowserApp } from './browser-app.ts'
import { buildTree, type TreeNode } from './screen-tree.ts'

/** The largest page in sight; what lies inside a page is part of it. */
const largestPage = (entry: TreeNode): TreeNode | null => {
  if (entry.node.controlType === 'Document' && !entry.node.isOffScreen) return entry
  let largest: TreeNode | null = null
  for (const child of entry.children) {
    const page = largestPage(child)
    if (page && page.size > (largest?.size ?? 0)) largest = page
  }
  return largest
}

/** The web page that a browser shows; null in every other program. */
export const findPage = (root: TreeNode): TreeNode | null =>
  isBrowserApp(root.node.appName) ? largestPage(root) : null

/** A page that is there has more than a frame. */
const LEAST_NODES = 4

/** Whether a browser hasn't got its page yet. */
export const isPageLoading = (nodes: readonly SnapshotNode[]): boolean => {
  const [root] = buildTree(nodes)
  if (!root || !isBrowserApp(root.node.appName)) return false
  const page = findPage(root)
  return !page || /^loading\b/i.test(page.node.name.trim()) || page.size < LEAST_NODES
}
