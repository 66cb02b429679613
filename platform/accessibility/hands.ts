import { type AccessibilityElement, Refusal } from '#shared/accessibility'
import type { AccessibilityBus, Ref } from './accessibility-bus.ts'
import { areaOfRef, centreOf } from './area.ts'
import { childrenOf, roleOf, statesOf } from './nodes.ts'
import { controlTypeOf } from './roles.ts'
import { readIds } from './runtime-ids.ts'
import type { Area, WindowSystem } from './window-system.ts'

/** Names that programs give to what a click does; browsers give it none. */
const pressNames = ['click', 'press', 'jump', 'toggle', 'select', 'dodefault', 'check', 'activate', '']
/** Here "activate" is the Enter key. */
const fieldTypes = new Set(['Document', 'Edit', 'Spinner'])
/** Here it is a double click. */
const itemTypes = new Set(['DataItem', 'ListItem', 'TreeItem'])

/** For a question that only some elements know. */
const unlessHanging =
  <Answer>(otherwise: Answer) =>
  (error: unknown): Answer => {
    if (error instanceof Refusal) throw error
    return otherwise
  }

/** Presses, chooses and focuses elements. */
export class Hands {
  readonly #windows: WindowSystem
  readonly #bus: AccessibilityBus | null

  constructor(windows: WindowSystem, bus: AccessibilityBus | null) {
    this.#windows = windows
    this.#bus = bus
  }

  async areaOf(element: AccessibilityElement): Promise<Area | null> {
    const target = readIds(element.runtimeIds)
    if (!target) return null
    if ('window' in target) return this.#windows.areaOf(target.window)
    return this.#bus && areaOfRef(this.#bus, target.ref)
  }

  /**
   * Does what a click on it does. Of several pages in one window only a real click tells which one gets the keys.
   */
  async press(element: AccessibilityElement, hasSeveralPages: () => Promise<boolean>): Promise<boolean> {
    const target = readIds(element.runtimeIds)
    if (!target) return false
    if ('window' in target) return this.focus(element)
    const bus = this.#bus
    if (!bus) return false
    const { ref } = target
    const [role, states] = await Promise.all([roleOf(bus, ref), statesOf(bus, ref)])
    if (!states.has('sensitive')) return false
    const type = controlTypeOf(role)
    const click = () => this.#click(bus, ref, element)
    if (fieldTypes.has(type)) return ((await hasSeveralPages()) && (await click())) || this.focus(element)
    if (itemTypes.has(type)) return (await this.#choose(bus, ref)) || click()
    return (await this.#act(bus, ref)) || click()
  }

  async focus(element: AccessibilityElement): Promise<boolean> {
    const target = readIds(element.runtimeIds)
    if (!target) return false
    if ('window' in target) {
      this.#windows.activate(target.window)
      return true
    }
    const bus = this.#bus
    if (!bus) return false
    const { ref } = target
    // Taking the focus anew selects the field's text, and the next key would replace it.
    if ((await statesOf(bus, ref)).has('focused')) return true
    const caret = await bus.get<number>(ref, 'Text', 'CaretOffset').catch(() => null)
    const isTaken = await bus.call<boolean>(ref, 'Component', 'GrabFocus')
    if (isTaken && caret !== null)
      await bus.call(ref, 'Text', 'SetCaretOffset', 'i', [caret]).catch(() => undefined)
    return isTaken
  }

  /** The element that gets what is typed while this one has the focus. */
  async typeTarget(element: AccessibilityElement): Promise<AccessibilityElement | null> {
    const target = readIds(element.runtimeIds)
    if (!target) return null
    if ('window' in target) return element
    const bus = this.#bus
    return bus && (await takesText(bus, target.ref)) ? element : null
  }

  async #act(bus: AccessibilityBus, ref: Ref): Promise<boolean> {
    const actions = await bus
      .call<[string, string, string][]>(ref, 'Action', 'GetActions')
      .catch(unlessHanging([]))
    const names = actions.map(([name]) => name.toLowerCase())
    const known = pressNames.map((name) => names.indexOf(name)).find((at) => at >= 0)
    if (known === undefined) return false
    // A program that asks something back answers only afterwards, so no answer in time means that it was done.
    const isLate = (error: unknown) => error instanceof Refusal
    return bus.call<boolean>(ref, 'Action', 'DoAction', 'i', [known]).catch(isLate)
  }

  /** Entries of lists and tables are chosen through the list. */
  async #choose(bus: AccessibilityBus, ref: Ref): Promise<boolean> {
    try {
      const [program, path] = await bus.get<[string, string]>(ref, 'Accessible', 'Parent')
      const index = await bus.call<number>(ref, 'Accessible', 'GetIndexInParent')
      return await bus.call<boolean>({ program, path }, 'Selection', 'SelectChild', 'i', [index])
    } catch {
      return false
    }
  }

  async #click(bus: AccessibilityBus, ref: Ref, { processId }: AccessibilityElement): Promise<boolean> {
    const area = await areaOfRef(bus, ref).catch(() => null)
    if (!area) return false
    const { x, y } = centreOf(area)
    const above = await this.#windows.at(x, y)
    // Another program may lie there, such as our panel with a question that only the person answers.
    if (above && above.processId !== processId) return false
    await this.#windows.click(x, y)
    return true
  }
}

/** A terminal takes what is typed although its text can't be edited, and so does an editable list's field. */
const takesText = async (bus: AccessibilityBus, ref: Ref): Promise<boolean> => {
  const [role, states] = await Promise.all([roleOf(bus, ref), statesOf(bus, ref)])
  if (!states.has('sensitive') || states.has('readOnly')) return false
  if (role === 'terminal' || states.has('editable')) return true
  if (role !== 'combo box') return false
  const inside = await Promise.all((await childrenOf(bus, ref)).map((child) => statesOf(bus, child)))
  return inside.some((states) => states.has('editable'))
}
