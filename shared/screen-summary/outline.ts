import type { SnapshotNode } from '#shared/accessibility'
import { clip } from './clip.ts'
import { listItemTypes, roleWord } from './control-types.ts'
import { findPage } from './page.ts'
import { buildTree, isHidden, isNamed, labelOf, sectionTitleOf, type TreeNode } from './screen-tree.ts'

export interface OutlineOptions {
  readonly maxElements?: number
  readonly maxListItems?: number
  readonly maxTextPerSection?: number
  readonly maxChars?: number
  readonly includeOffscreen?: boolean
}

/** What finds the control again, and where it stood. */
export interface ScreenRef {
  readonly ref: string
  readonly name: string
  readonly controlType: string
  readonly automationId?: string
  readonly runtimeIds: readonly number[]
  readonly processId: number
  readonly appName: string
  readonly section?: string
  readonly outerSections?: readonly string[]
  readonly state?: string
}

export interface ScreenOutline {
  readonly text: string
  readonly refs: ReadonlyMap<string, ScreenRef>
  readonly elementCount: number
  readonly omittedCount: number
}

interface Section {
  readonly title: string
  readonly outer: readonly string[]
  readonly isDialog: boolean
  shownItems: number
  hiddenItems: number
  textLeft: number
  pending: string
}

const backButtons = /^(?:back|forward|refresh|reload)$/i
const addressFields = /address|search or enter|location/i
const isBrowserBarControl = ({ controlType, name }: SnapshotNode): boolean =>
  (roleWord(controlType) === 'button' && backButtons.test(name.trim())) ||
  (controlType === 'Edit' && addressFields.test(name))

const describeValue = ({ controlType, isPassword, value = '' }: SnapshotNode): string => {
  if (isPassword) return ' (password)'
  if (controlType === 'Edit' || controlType === 'ComboBox') {
    const text = clip(value, 60)
    return text ? ` = "${text}"` : ' (empty)'
  }
  return value && controlType !== 'Document' && controlType !== 'Hyperlink' ? ` = "${clip(value, 40)}"` : ''
}

const describeState = ({ state, isEnabled, isFocused }: SnapshotNode): string => {
  const words = state
    .split(',')
    .map((word) => word.trim())
    .filter((word) => word !== '')
  if (!isEnabled) words.push('disabled')
  if (isFocused) words.push('focused')
  return words.length > 0 ? ` (${words.join(', ')})` : ''
}

/** One outline in the making. */
class OutlineWriter {
  readonly top: Section
  readonly refs = new Map<string, ScreenRef>()
  omitted = 0
  focusedLine = ''
  readonly #lines: { readonly section: Section; readonly text: string }[] = []
  readonly #options: Required<OutlineOptions>
  readonly #appName: string

  constructor(options: Required<OutlineOptions>, appName: string) {
    this.#options = options
    this.#appName = appName
    this.top = this.createSection('Window', [], false)
  }

  createSection(title: string, outer: readonly string[], isDialog: boolean): Section {
    const textLeft = this.#options.maxTextPerSection
    return { title, outer, isDialog, shownItems: 0, hiddenItems: 0, textLeft, pending: '' }
  }

  visit(entry: TreeNode, current: Section, isInDocument: boolean, isInControl: boolean): void {
    const { node, children } = entry
    const { includeOffscreen, maxListItems, maxElements } = this.#options
    if (isHidden(node, isInDocument)) return
    if (node.isOffScreen && !node.isFocused && !includeOffscreen) return

    let section = current
    const title = sectionTitleOf(entry, isInDocument)
    if (title !== null) {
      this.#flush(current)
      const outer = current === this.top ? [] : [...current.outer, current.title]
      section = this.createSection(title, outer, current.isDialog || node.controlType === 'Window')
    }
    const areInDocument = isInDocument || node.controlType === 'Document'

    if (entry.isListed) {
      if (listItemTypes.has(node.controlType) && section.shownItems >= maxListItems) section.hiddenItems++
      else if (this.refs.size >= maxElements) this.omitted++
      else {
        this.#flush(section)
        this.addElement(entry, section)
        for (const child of children) this.visit(child, section, areInDocument, true)
      }
      return
    }
    if (!isInControl && isNamed(node)) {
      if (node.headingLevel > 0) {
        this.#flush(section)
        this.#add(section, `${'#'.repeat(Math.min(node.headingLevel, 3))} ${clip(node.name, 120)}`)
        return
      }
      if (node.controlType === 'Text') {
        this.#addText(section, node.name)
        return
      }
    }
    for (const child of children) this.visit(child, section, areInDocument, isInControl)
    this.#flush(section)
    if (section !== current && section.hiddenItems > 0) {
      this.#add(section, `…and ${section.hiddenItems} more items`)
      this.omitted += section.hiddenItems
    }
  }

  addElement(entry: TreeNode, section: Section): void {
    const { node } = entry
    const { controlType, automationId, runtimeIds, processId, state } = node
    const ref = `e${this.refs.size + 1}`
    const name = labelOf(entry)
    this.refs.set(ref, {
      ref,
      name,
      controlType,
      ...(automationId && { automationId }),
      runtimeIds,
      processId,
      appName: this.#appName,
      ...(section !== this.top && { section: section.title }),
      ...(section.outer.length > 0 && { outerSections: section.outer }),
      ...(state && { state }),
    })
    if (listItemTypes.has(controlType)) section.shownItems++
    const label = name && ` "${clip(name, 80)}"`
    const line = `[${ref}] ${roleWord(controlType)}${label}${describeValue(node)}${describeState(node)}`
    this.#add(section, line)
    if (node.isFocused) this.focusedLine = line
  }

  /** Dialogs first. A section that others interrupt gets its title again. */
  body(): { readonly lines: readonly string[]; readonly hasDialog: boolean } {
    const dialogLines = this.#lines.filter(({ section }) => section.isDialog)
    const otherLines = this.#lines.filter(({ section }) => !section.isDialog)
    const lines: string[] = []
    let current = this.top
    for (const { section, text } of [...dialogLines, ...otherLines]) {
      if (section !== current) lines.push(section === this.top ? '' : `## ${section.title}`)
      current = section
      lines.push(section === this.top ? text : `  ${text}`)
    }
    return { lines, hasDialog: dialogLines.length > 0 }
  }

  #add(section: Section, text: string): void {
    this.#lines.push({ section, text })
  }

  #addText(section: Section, name: string): void {
    if (section.textLeft <= 0) return
    const text = clip(name, section.textLeft)
    if (!text) return
    section.pending = section.pending ? `${section.pending} ${text}` : text
    section.textLeft -= text.length + 1
  }

  #flush(section: Section): void {
    if (section.pending) this.#add(section, `text: ${section.pending}`)
    section.pending = ''
  }
}

function* outside(page: TreeNode, entry: TreeNode): Generator<TreeNode> {
  if (entry === page) return
  yield entry
  for (const child of entry.children) yield* outside(page, child)
}

/** Lists the browser's own bar and gives a sentence about its tabs. */
const describeBrowser = (writer: OutlineWriter, root: TreeNode, page: TreeNode): string => {
  const bar = writer.createSection('Browser', [], false)
  let tabs = 0
  let selected = ''
  for (const entry of outside(page, root)) {
    if (entry.node.controlType === 'TabItem') {
      tabs++
      if (entry.node.state.includes('selected')) selected = labelOf(entry)
    }
    if (entry.isListed && isBrowserBarControl(entry.node)) writer.addElement(entry, bar)
  }
  if (tabs < 2) return ''
  return `${tabs} tabs are open${selected && `; this one is "${clip(selected, 60)}"`}.`
}

const cutTo = (text: string, length: number): string => {
  if (text.length <= length) return text
  const end = text.lastIndexOf('\n', length)
  return `${text.slice(0, end > 0 ? end : length)}\n…the rest of the screen was cut to keep this short.`
}

const defaults: Required<OutlineOptions> = {
  maxElements: 120,
  maxListItems: 12,
  maxTextPerSection: 240,
  maxChars: 7000,
  includeOffscreen: false,
}

/** Describes a snapshot in lines: every control that a person can act on, by section, with a short text. */
export const buildScreenOutline = (
  nodes: readonly SnapshotNode[],
  options: OutlineOptions = {},
): ScreenOutline => {
  const [root] = buildTree(nodes)
  if (!root)
    return { text: 'Nothing on screen could be read.', refs: new Map(), elementCount: 0, omittedCount: 0 }
  const limits = { ...defaults, ...options }
  const { appName, name } = root.node
  const writer = new OutlineWriter(limits, appName)
  const page = findPage(root)
  const tabNote = page ? describeBrowser(writer, root, page) : ''
  const start = page ?? root
  writer.visit(start, writer.top, start.node.controlType === 'Document', false)

  const { lines, hasDialog } = writer.body()
  const title = isNamed(root.node) && name.trim() !== appName ? ` — "${clip(name, 80)}"` : ''
  const { omitted, refs } = writer
  const header = [
    `Screen: ${appName || 'the current app'}${title}`,
    tabNote,
    hasDialog ? 'A dialog is open; it is listed first.' : '',
    writer.focusedLine && `Focused: ${writer.focusedLine}`,
  ].filter((line) => line !== '')
  const footer = [
    omitted > 0
      ? `…${omitted} more controls are not listed. Scroll, or use find_and_select_text or read_screen_text to reach them.`
      : '',
    refs.size > 0
      ? 'Act on a control by its ref: click_element with ref="e4", or type_text with ref="e9" to type into a field.'
      : '',
  ].filter((line) => line !== '')
  const text = [...header, '', ...lines, ...(footer.length > 0 ? ['', ...footer] : [])].join('\n')
  return { text: cutTo(text, limits.maxChars), refs, elementCount: refs.size, omittedCount: omitted }
}

const SUMMARY_SECTIONS = 12

/** The names of the sections on the screen; null when there are none. */
export const summarizeScreen = (nodes: readonly SnapshotNode[]): string | null => {
  const { text } = buildScreenOutline(nodes, { maxElements: 400, maxChars: 40_000 })
  const titles = text.split('\n').flatMap((line) => (line.startsWith('## ') ? [line.slice(3)] : []))
  return [...new Set(titles)].slice(0, SUMMARY_SECTIONS).join(', ') || null
}
