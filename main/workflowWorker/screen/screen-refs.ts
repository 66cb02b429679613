import { type AccessibilityElement, isSameElement, type SnapshotNode } from '#shared/accessibility'
import { isSameAppName } from '#shared/app-names'
import { buildScreenOutline, type ScreenRef } from '#shared/screen-summary'
import { failed, type ToolContext, type ToolFailure } from '../tools/index.ts'

type OutlineOptions = Parameters<typeof buildScreenOutline>[1]

const keyOf = (ref: string): string => ref.trim().replace(/^\[|\]$/g, '')

/** The controls of the last outline, by the short names that the model has for them. */
class ScreenRefs {
  #refs: ReadonlyMap<string, ScreenRef> = new Map()
  /** Something was pressed since, and controls may have become others. */
  isWorn = false

  /** Earlier names mean nothing any more. */
  outline(nodes: readonly SnapshotNode[], options?: OutlineOptions) {
    const outline = buildScreenOutline(nodes, options)
    this.#refs = outline.refs
    this.isWorn = false
    return outline
  }

  find(ref: string): ScreenRef | undefined {
    return this.#refs.get(keyOf(ref))
  }

  /** Finds controls as they are named now, also after later outlines have given them other names. */
  keep(): (ref: string) => ScreenRef | undefined {
    const refs = this.#refs
    return (ref) => {
      const meant = refs.get(keyOf(ref))
      if (!meant || refs === this.#refs) return meant
      return [...this.#refs.values()].find((other) => isSameElement(other, meant))
    }
  }
}

const createRefs = () => new ScreenRefs()
/** A run may go on with what an earlier one has seen. */
export const screenRefsOf = ({ forConversation }: Pick<ToolContext, 'forConversation'>): ScreenRefs =>
  forConversation(createRefs)

/** Describes a control so that the main process finds it on the screen. */
export const refToElement = (ref: ScreenRef): AccessibilityElement => {
  const { name, controlType, appName, processId, automationId, runtimeIds } = ref
  // One without a name is called by its technical id in an outline.
  const isNamed = name !== `#${automationId}`
  return {
    name: isNamed ? name : '',
    controlType,
    appName,
    processId,
    runtimeIds,
    ...(automationId && { automationId }),
  }
}

/** Why a control isn't used that belongs to a program which is no longer in front; null when it is. */
export const refFromAnotherApp = (
  { screen }: ToolContext,
  { ref, appName }: ScreenRef,
): ToolFailure | null => {
  const current = screen.current.appName
  if (!current || !appName || current === appName || isSameAppName(current, appName)) return null
  return failed(
    `Error: ${ref} belongs to ${appName}, but ${current} is in front now. Call get_all_interactive_elements to see the screen again.`,
  )
}
