import {
  type AccessibilityElement,
  type Control,
  isInteractiveType,
  type SnapshotNode,
} from '#shared/accessibility'
import { documentText, hasWritableText, type Node, Property } from './ui-automation.ts'

const FIRST_TYPE = 50000
/** In the order of their numbers. */
const controlTypes =
  'Button Calendar CheckBox ComboBox Edit Hyperlink Image ListItem List Menu MenuBar MenuItem ProgressBar RadioButton ScrollBar Slider Spinner StatusBar Tab TabItem Text ToolBar ToolTip Tree TreeItem Custom Group Thumb DataGrid DataItem Document SplitButton Window Pane Header HeaderItem Table TitleBar Separator SemanticZoom AppBar'.split(
    ' ',
  )
const itemTypes = new Set(['DataItem', 'ListItem', 'TreeItem'])
/** By their numbers; half unfolded counts, and what has nothing to unfold says nothing. */
const expansions = ['collapsed', 'expanded', 'expanded']
const FIRST_HEADING = 80050

export interface Area {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

const textOf = (node: Node, property: Property): string => {
  const value = node.get(property)
  return typeof value === 'string' ? value : ''
}
const numbersOf = (node: Node, property: Property): readonly number[] => {
  const value = node.get(property)
  return Array.isArray(value) ? value : []
}

const toldTypeOf = (node: Node): string =>
  controlTypes[Number(node.get(Property.controlType)) - FIRST_TYPE] ?? 'Custom'

const editors = new WeakMap<Node, boolean>()
/** An editor of a web page is to its browser what it is made of: a group, a paragraph, an item of a list, a cell. */
const typesOfEditors = new Set(['Custom', 'Group', 'Text', 'ListItem', 'DataItem'])
/** For people it is a field. Files and the like can be selected instead, and there are thousands of them. */
const isPageEditor = (node: Node): boolean => {
  const type = toldTypeOf(node)
  if (!typesOfEditors.has(type) || node.get(Property.isFocusable) !== true) return false
  if (itemTypes.has(type) && typeof node.get(Property.isSelected) === 'boolean') return false
  // A search looks at each control several times, and each question to its program costs time.
  const known = editors.get(node) ?? hasWritableText(node)
  editors.set(node, known)
  return known
}

export const typeOf = (node: Node): string => (isPageEditor(node) ? 'Edit' : toldTypeOf(node))
export const isItem = (node: Node): boolean => itemTypes.has(typeOf(node))
export const isPassword = (node: Node): boolean => node.get(Property.isPassword) === true
export const idsOf = (node: Node): string => numbersOf(node, Property.runtimeIds).join('.')
/** Buttons that show only a picture often have only a hint. */
export const nameOf = (node: Node): string =>
  textOf(node, Property.name).trim() || textOf(node, Property.helpText).trim()
/** Passwords are never read. */
export const contentOf = (node: Node): string => {
  if (isPassword(node)) return ''
  const told = textOf(node, Property.value) || String(node.get(Property.rangeValue) ?? '')
  return told || (isPageEditor(node) && documentText(node)) || ''
}

/** In pixels, from the upper left corner of the main screen. */
export const areaOf = (node: Node): Area | null => {
  const [x = 0, y = 0, width = 0, height = 0] = numbersOf(node, Property.area)
  return width > 0 && height > 0 ? { x, y, width, height } : null
}
export const centreOf = ({ x, y, width, height }: Area) => ({
  x: Math.round(x + width / 2),
  y: Math.round(y + height / 2),
})

/** In a web page the items of lists and tables are often only text. */
const isInteractive = (node: Node): boolean =>
  isItem(node)
    ? node.get(Property.isFocusable) === true || typeof node.get(Property.isSelected) === 'boolean'
    : isInteractiveType(typeOf(node))

const isShowing = (node: Node): boolean => node.get(Property.isOffScreen) !== true && areaOf(node) !== null

/** Each value costs a call, so that only what a search compares is read. */
export const controlOf = (node: Node): Control => ({
  get name() {
    return nameOf(node)
  },
  get controlType() {
    return typeOf(node)
  },
  get isEnabled() {
    return node.get(Property.isEnabled) !== false
  },
  get isShowing() {
    return isShowing(node)
  },
  get isInteractive() {
    return isInteractive(node)
  },
  get isFocusable() {
    return node.get(Property.isFocusable) === true
  },
  get runtimeIds() {
    return idsOf(node)
  },
})

export const elementOf = (
  node: Node,
  { appName, processId }: Pick<AccessibilityElement, 'appName' | 'processId'>,
): AccessibilityElement => {
  const automationId = textOf(node, Property.automationId)
  return {
    name: nameOf(node),
    controlType: typeOf(node),
    appName,
    processId,
    ...(automationId && { automationId }),
    runtimeIds: numbersOf(node, Property.runtimeIds),
  }
}

/** In the order in which they are read from top to bottom. */
export function* walk(node: Node, depth = 0): Generator<{ readonly node: Node; readonly depth: number }> {
  yield { node, depth }
  for (const child of node.children) yield* walk(child, depth + 1)
}

const stateOf = (node: Node): string =>
  [
    node.get(Property.toggle) === 1 && 'checked',
    expansions[Number(node.get(Property.expansion) ?? -1)],
    node.get(Property.isSelected) === true && 'selected',
  ]
    .filter(Boolean)
    .join(', ')

/** One line for each element, the window first. */
export const snapshotOf = (
  top: Node,
  program: Pick<AccessibilityElement, 'appName' | 'processId'>,
  maxNodes: number,
): readonly SnapshotNode[] =>
  [...walk(top)].slice(0, maxNodes).map(({ node, depth }) => {
    const { isInteractive, isEnabled } = controlOf(node)
    const value = isInteractive ? contentOf(node) : ''
    const isOffScreen = node !== top && !isShowing(node)
    const area = isInteractive && !isOffScreen ? areaOf(node) : null
    return {
      ...elementOf(node, program),
      depth,
      ...(value && { value }),
      state: isInteractive ? stateOf(node) : '',
      isEnabled,
      isFocused: node.get(Property.isFocused) === true,
      isPassword: isPassword(node),
      isInteractive,
      isOffScreen,
      headingLevel: Math.max(0, Number(node.get(Property.headingLevel) ?? 0) - FIRST_HEADING),
      ...(area && { clickablePoint: centreOf(area) }),
    }
  })
