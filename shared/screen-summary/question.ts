import type { SnapshotNode } from '#shared/accessibility'
import { findPage } from './page.ts'
import { buildTree, subtreeOf, type TreeNode } from './screen-tree.ts'

/** More controls than that make a window in which people work. */
const MOST_CONTROLS = 6
const answering = new Set(['Button', 'CheckBox', 'Hyperlink', 'RadioButton'])

/** The texts of a small window that has nothing but buttons; empty for every other. */
const textsOf = (window: TreeNode): string => {
  const entries = [...subtreeOf(window)].filter(({ node }) => !node.isOffScreen)
  const controls = entries.filter(({ node }) => node.isInteractive)
  const isAsking =
    controls.length > 0 &&
    controls.length <= MOST_CONTROLS &&
    controls.every(({ node }) => answering.has(node.controlType))
  const texts = entries.flatMap(({ node: { controlType, name } }) =>
    controlType === 'Text' && name.trim() ? [name.trim()] : [],
  )
  return isAsking ? texts.join(' ') : ''
}

/** Finds the question of a small window, such as "Save the changes?"; null when there is none. */
export const findQuestion = (nodes: readonly SnapshotNode[]): string | null => {
  const [root] = buildTree(nodes)
  if (!root || findPage(root)) return null
  // Those that lie in front of the window come after it.
  const windows = [...subtreeOf(root)].filter(
    (entry) => entry === root || (entry.node.controlType === 'Window' && !entry.node.isOffScreen),
  )
  // A player with three buttons is a window of its own, too.
  const isAsking = (text: string, entry: TreeNode) => text !== '' && (entry !== root || /[?？]/.test(text))
  for (const window of windows.toReversed()) {
    const text = textsOf(window)
    if (isAsking(text, window)) return text
  }
  return null
}
