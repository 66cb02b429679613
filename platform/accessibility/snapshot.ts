import type { SnapshotNode } from '#shared/accessibility'
import { withoutEmbedded } from '#shared/accessibility'
import { type AccessibilityBus, type Ref, toRef } from './accessibility-bus.ts'
import { areaOfRef, centreOf } from './area.ts'
import { type Node, walk } from './nodes.ts'
import { controlTypeOf, isInteractive, stateText } from './roles.ts'
import { elementOf } from './screen-reader.ts'
import type { AppWindow } from './window-system.ts'

const typesWithText = new Set(['ComboBox', 'Edit', 'Spinner'])
const typesWithNumber = new Set(['ProgressBar', 'Slider'])

/** Lists that take no text only tell which of their items is chosen. */
const chosenIn = async (bus: AccessibilityBus, list: Node): Promise<string | undefined> => {
  for (const { node } of walk(list)) if (node !== list && node.states.has('selected')) return node.name
  const item = toRef(await bus.call(list.ref, 'Selection', 'GetSelectedChild', 'i', [0]))
  return item ? bus.get<string>(item, 'Accessible', 'Name') : undefined
}

const readValue = async (bus: AccessibilityBus, node: Node): Promise<string | undefined> => {
  const { ref, role } = node
  const type = controlTypeOf(role)
  if (role === 'password text') return undefined
  try {
    if (typesWithText.has(type)) {
      const text = bus.call<string>(ref, 'Text', 'GetText', 'ii', [0, -1])
      if (type !== 'ComboBox') return withoutEmbedded(await text)
      return withoutEmbedded(await text.catch(() => '')) || (await chosenIn(bus, node))
    }
    // Where it leads.
    if (type === 'Hyperlink') return await bus.call<string>(ref, 'Hyperlink', 'GetURI', 'i', [0])
    if (typesWithNumber.has(type)) return String(await bus.get<number>(ref, 'Value', 'CurrentValue'))
  } catch {
    // It has no text or value of its own.
  }
  return undefined
}

const headingLevelOf = async (bus: AccessibilityBus, ref: Ref): Promise<number> => {
  const details = await bus.call<{ level?: string }>(ref, 'Accessible', 'GetAttributes').catch(() => null)
  return Number(details?.level ?? 1)
}

/** One line for each element, the window first. */
export const snapshotOf = (
  bus: AccessibilityBus,
  window: AppWindow,
  top: Node,
): Promise<readonly SnapshotNode[]> =>
  Promise.all(
    [...walk(top)].map(async ({ node, depth }): Promise<SnapshotNode> => {
      const { ref, role, name, states } = node
      const isControl = isInteractive(role, name, states)
      const isOffScreen = node !== top && !states.has('showing')
      const [value, area, headingLevel] = await Promise.all([
        isControl ? readValue(bus, node) : undefined,
        isControl && !isOffScreen ? areaOfRef(bus, ref).catch(() => null) : null,
        role === 'heading' ? headingLevelOf(bus, ref) : 0,
      ])
      return {
        ...elementOf(node, window),
        depth,
        ...(value && { value }),
        state: stateText(states),
        isEnabled: node === top || states.has('sensitive') || !isControl,
        isFocused: states.has('focused'),
        isPassword: role === 'password text',
        isInteractive: isControl,
        isOffScreen,
        headingLevel,
        ...(area && { clickablePoint: centreOf(area) }),
      }
    }),
  )
