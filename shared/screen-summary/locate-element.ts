import type { Point, SnapshotNode } from '#shared/accessibility'
import { clip } from './clip.ts'
import { buildTree, isNamed, labelOf, sectionTitleOf, type TreeNode } from './screen-tree.ts'

export interface ElementTarget {
  readonly name?: string
  readonly controlType?: string
  /** Its numbers, joined with ".". */
  readonly runtimeId?: string
  readonly point?: Point
}

export interface ElementContext {
  readonly section?: string
  readonly heading?: string
  readonly label?: string
}

/** How far a click may lie from the control that it was meant for. */
const REACH = 40
const HEADING_SEARCH = 300
const OUTER_SECTIONS = 2

const distance = ({ clickablePoint }: SnapshotNode, point: Point | undefined): number =>
  clickablePoint && point ? Math.hypot(clickablePoint.x - point.x, clickablePoint.y - point.y) : Infinity

const nearest = (entries: readonly TreeNode[], point: Point | undefined): TreeNode | undefined => {
  let best: TreeNode | undefined
  for (const entry of entries)
    if (!best || distance(entry.node, point) < distance(best.node, point)) best = entry
  return best
}

const findElement = (
  tree: readonly TreeNode[],
  { name = '', runtimeId, point }: ElementTarget,
): TreeNode | undefined => {
  const known =
    runtimeId &&
    tree.find(({ node: { runtimeIds } }) => runtimeIds.length > 0 && runtimeIds.join('.') === runtimeId)
  if (known) return known
  const wanted = name.trim()
  const namesake =
    wanted &&
    nearest(
      tree.filter(({ node }) => node.name.trim() === wanted),
      point,
    )
  if (namesake) return namesake
  const control = nearest(
    tree.filter(({ node }) => node.isInteractive && node.clickablePoint),
    point,
  )
  return control && distance(control.node, point) <= REACH ? control : undefined
}

/** Finds an element in a snapshot and tells what is around it; null when it isn't there. */
export const locateElementContext = (
  nodes: readonly SnapshotNode[],
  target: ElementTarget,
): ElementContext | null => {
  const tree = buildTree(nodes)
  const entry = findElement(tree, target)
  if (!entry) return null

  const sections: string[] = []
  for (let outer = entry.parent; outer && sections.length < OUTER_SECTIONS; outer = outer.parent) {
    const title = sectionTitleOf(outer, true)
    if (title !== null) sections.unshift(title)
  }
  const at = tree.indexOf(entry)
  const heading = tree
    .slice(Math.max(0, at - HEADING_SEARCH), at)
    .findLast(({ node }) => node.headingLevel > 0 && isNamed(node))
  const label = clip(labelOf(entry), 120)
  return {
    ...(sections.length > 0 && { section: sections.join(' › ') }),
    ...(heading && { heading: clip(heading.node.name, 80) }),
    ...(label && { label }),
  }
}
