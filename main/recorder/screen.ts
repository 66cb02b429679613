import type { AccessibilityMethod, MethodArguments, MethodResult } from '#main/accessibilityWorker'
import type { AccessibilityChannel } from '#main/control/accessibility'
import { createLogger } from '#main/node'
import type { AccessibilityApp, AccessibilityElement, Point, SnapshotNode } from '#shared/accessibility'
import { type Clock, wait, withTimeout } from '#shared/lib'
import type { RecordedElement } from '#shared/recorder'
import { locateElementContext, summarizeScreen } from '#shared/screen-summary'

const logger = createLogger('[RecorderService]:')
const SNAPSHOT_REUSE_MS = 300
const SNAPSHOT_NODES = 3000
/** Long web pages have more, and a field may stand at their end. */
const MOST_NODES = 30_000
const SLOW_HIT_TEST_MS = 1500
const ANSWER_LIMIT_MS = 5000
/** From the press on an item until its list shows it. */
const CHOICE_MS = 400

const isEmpty = (element: RecordedElement): boolean =>
  !element.name && !element.controlType && !element.appName && !element.domain && !element.automationId

/** What a recording keeps of an element or a program. */
export const toRecordedElement = (
  seen: (Partial<AccessibilityElement> & Pick<AccessibilityApp, 'name' | 'appName'>) | null | undefined,
): RecordedElement | undefined => {
  if (!seen) return undefined
  const { name, controlType, appName, domain, automationId, runtimeIds } = seen
  const element: RecordedElement = {
    ...(name && { name }),
    ...(controlType && { controlType }),
    ...(appName && { appName }),
    ...(domain && { domain }),
    ...(automationId && { automationId }),
    ...(runtimeIds?.length && { runtimeId: runtimeIds.join('.') }),
  }
  return isEmpty(element) ? undefined : element
}

/** Only some programs number their elements. */
const isSame = (node: SnapshotNode, { runtimeId, name = '', controlType }: RecordedElement): boolean =>
  runtimeId && node.runtimeIds.length > 0
    ? node.runtimeIds.join('.') === runtimeId
    : node.name === name && node.controlType === controlType

const insideControls = /^(?:text|image)$/i

/** The control that a click on its text is meant for. Some programs show the text inside it, and some don't. */
const controlOf = (nodes: readonly SnapshotNode[], element: RecordedElement): SnapshotNode | undefined => {
  if (!insideControls.test(element.controlType ?? '')) return undefined
  const at = nodes.findIndex((node) => isSame(node, element))
  let node = nodes[at]
  for (let outer = at - 1; node && !node.isInteractive && outer >= 0; outer--)
    if ((nodes[outer]?.depth ?? 0) < node.depth) node = nodes[outer]
  if (node?.isInteractive) return node
  return element.name
    ? nodes.find(({ isInteractive, name }) => isInteractive && name === element.name)
    : undefined
}

/** A list with what was chosen in it. */
export interface ListState {
  readonly element: RecordedElement
  readonly value: string | undefined
}

/** Looks at the program in front for the recorder. What can't be told is left out, and nothing here fails. */
export class RecordedScreen {
  readonly #accessibility: Pick<AccessibilityChannel, 'request'>
  readonly clock: Clock
  #snapshot: { readonly at: number; readonly nodes: Promise<readonly SnapshotNode[] | null> } | null = null

  constructor(accessibility: Pick<AccessibilityChannel, 'request'>, clock: Clock) {
    this.#accessibility = accessibility
    this.clock = clock
  }

  activeElement(): Promise<AccessibilityElement | null> {
    return this.#ask('getActiveElement', {})
  }

  /** What somebody has clicked; what has the focus, where the point tells nothing. */
  async elementAt(point: Point): Promise<AccessibilityElement | null> {
    const began = this.clock.now()
    const found = await this.#ask('getElementAtPoint', { x: point.x, y: point.y })
    const duration = this.clock.now() - began
    if (duration > SLOW_HIT_TEST_MS) logger.warn(`The element of a click took ${Math.round(duration)} ms`)
    if (found) return found
    const active = await this.activeElement()
    if (!active) logger.info('Nobody can tell what was clicked')
    return active
  }

  /** Adds to an element where it stands on the screen, and its label when it has no name. */
  async addScreenContext(element: RecordedElement, point?: Point): Promise<void> {
    const nodes = await this.#snapshotWindow()
    // A click may have closed its window, and in the next one somebody else stands at that place.
    if (!nodes || (element.appName && nodes[0]?.appName !== element.appName)) return
    const control = point && controlOf(nodes, element)
    if (control?.name) Object.assign(element, toRecordedElement(control))
    const context = locateElementContext(nodes, { ...element, ...(point && { point }) })
    if (context?.section) element.section = context.section
    if (context?.heading) element.heading = context.heading
    if (context?.label) element.name ??= context.label
  }

  /** The titles of the sections that are on the screen. */
  async summarize(): Promise<string | undefined> {
    const nodes = await this.#snapshotWindow()
    return (nodes?.length && summarizeScreen(nodes)) || undefined
  }

  /** The field as it is now, and one that hides what is typed if several can't be told apart. Null when it isn't there. */
  async findField(field: RecordedElement): Promise<SnapshotNode | null> {
    const look = (nodes: readonly SnapshotNode[] | null) => {
      const found = nodes?.filter((node) => isSame(node, field)) ?? []
      return found.find(({ isPassword }) => isPassword) ?? found[0] ?? null
    }
    return look(await this.#snapshotWindow()) ?? look(await this.#takeSnapshot(MOST_NODES))
  }

  /**
   * What a click has chosen in a list that was open. The list is gone by the time when anybody can look, and what
   * stands under it has nothing to do with the click.
   */
  async chosenSince(list: ListState): Promise<RecordedElement | null> {
    await wait(this.clock, CHOICE_MS)
    const node = await this.findField(list.element)
    if (!node?.value || node.value === list.value) return null
    const { appName } = list.element
    return { name: node.value, controlType: 'ListItem', ...(appName && { appName }) }
  }

  textOf(field: SnapshotNode): Promise<string | null> {
    return this.#ask('getElementText', { element: field })
  }

  #snapshotWindow(): Promise<readonly SnapshotNode[] | null> {
    const now = this.clock.now()
    if (!this.#snapshot || now - this.#snapshot.at >= SNAPSHOT_REUSE_MS)
      this.#snapshot = { at: now, nodes: this.#takeSnapshot(SNAPSHOT_NODES) }
    return this.#snapshot.nodes
  }

  #takeSnapshot(maxNodes: number): Promise<readonly SnapshotNode[] | null> {
    return this.#ask('getScreenSnapshot', { maxNodes })
  }

  async #ask<Name extends AccessibilityMethod>(
    method: Name,
    args: MethodArguments<Name>,
  ): Promise<MethodResult<Name> | null> {
    try {
      const request = this.#accessibility.request(method, { ...args })
      const { success, result, error } = await withTimeout(request, ANSWER_LIMIT_MS)
      if (success) return result as MethodResult<Name>
      logger.warn(`"${method}" failed:`, error)
    } catch (error) {
      logger.warn(`"${method}" failed:`, error)
    }
    return null
  }
}
