import type { AccessibilityBus, Ref } from './accessibility-bus.ts'
import { toRef } from './accessibility-bus.ts'
import { controlTypeOf, isInteractiveRole, readStates, type States } from './roles.ts'

/** An element as its program shows it, with those inside it. */
export interface Node {
  readonly ref: Ref
  readonly role: string
  readonly name: string
  readonly states: States
  readonly children: readonly Node[]
}

export interface ReadLimits {
  readonly maxNodes: number
  /** Leaves out what can't be seen, with everything inside it. */
  readonly onlyShowing: boolean
}

const LABELLED_BY = 2

export const statesOf = async (bus: AccessibilityBus, ref: Ref): Promise<States> =>
  readStates(await bus.call<readonly number[]>(ref, 'Accessible', 'GetState'))
/** An editor of a web page may be a mere part of it to its browser. For people it is a field. */
export const roleOf = async (bus: AccessibilityBus, ref: Ref, known?: States): Promise<string> => {
  const role = await bus.call<string>(ref, 'Accessible', 'GetRoleName')
  if (!['Custom', 'Group'].includes(controlTypeOf(role))) return role
  const states = known ?? (await statesOf(bus, ref))
  return states.has('editable') && states.has('focusable') ? 'entry' : role
}
export const childrenOf = async (bus: AccessibilityBus, ref: Ref): Promise<readonly Ref[]> => {
  const children = await bus.call<readonly unknown[]>(ref, 'Accessible', 'GetChildren')
  return children.map(toRef).filter((child) => child !== null)
}

const isBlank = (text: string | undefined): boolean => !text?.trim()

/** Fields have their names from the label beside them, and buttons that show only a picture from their hint. */
const borrowedName = async (bus: AccessibilityBus, ref: Ref): Promise<string> => {
  const relations = await bus.call<[number, unknown[]][]>(ref, 'Accessible', 'GetRelationSet')
  const [label] = relations.find(([kind]) => kind === LABELLED_BY)?.[1] ?? []
  const labelRef = label ? toRef(label) : null
  const text = labelRef ? await bus.get<string>(labelRef, 'Accessible', 'Name') : ''
  return isBlank(text) ? bus.get<string>(ref, 'Accessible', 'Description') : text
}

export const nameOf = async (bus: AccessibilityBus, ref: Ref, role: string): Promise<string> => {
  const name = await bus.get<string>(ref, 'Accessible', 'Name')
  if (!isBlank(name) || !isInteractiveRole(role)) return name
  return borrowedName(bus, ref).catch(() => '')
}

/** The id that a page gives to its element. */
export const automationIdOf = async (bus: AccessibilityBus, ref: Ref): Promise<string | undefined> => {
  const { id } = await bus.call<{ id?: string }>(ref, 'Accessible', 'GetAttributes')
  return id
}

/** Reads the element and what is inside it. What vanishes meanwhile is left out. */
export const readNode = async (
  bus: AccessibilityBus,
  ref: Ref,
  { maxNodes, onlyShowing }: ReadLimits,
): Promise<Node | null> => {
  let left = maxNodes
  const read = async (ref: Ref, isTop: boolean): Promise<Node | null> => {
    if (left <= 0) return null
    left--
    try {
      const states = await statesOf(bus, ref)
      if (onlyShowing && !isTop && !states.has('showing')) {
        left++
        return null
      }
      const [role, inside] = await Promise.all([roleOf(bus, ref, states), childrenOf(bus, ref)])
      const [name, children] = await Promise.all([
        nameOf(bus, ref, role),
        Promise.all(inside.map((child) => read(child, false))),
      ])
      return { ref, role, name, states, children: children.filter((child) => child !== null) }
    } catch {
      return null
    }
  }
  return read(ref, true)
}

/** In the order in which they are read from top to bottom. */
export function* walk(node: Node, depth = 0): Generator<{ readonly node: Node; readonly depth: number }> {
  yield { node, depth }
  for (const child of node.children) yield* walk(child, depth + 1)
}
