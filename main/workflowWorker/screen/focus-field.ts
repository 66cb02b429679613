import type { ScreenRef } from '#shared/screen-summary'
import { failed, type ToolContext, type ToolFailure } from '../tools/index.ts'
import { refFromAnotherApp, refToElement, screenRefsOf } from './screen-refs.ts'

/** The field that the model names, as far as it was on the last outline. */
export const findField = (context: ToolContext, ref: string | undefined): ScreenRef | undefined =>
  ref?.trim() ? screenRefsOf(context).find(ref) : undefined

/** Puts the cursor into a field of the last outline. Gives what went wrong, or null. */
export const focusField = async (context: ToolContext, ref: string): Promise<ToolFailure | null> => {
  const field = findField(context, ref)
  if (!field)
    return failed(
      `Error: There is no field ${ref} on the last screen outline. Call get_all_interactive_elements to see the screen again.`,
    )
  const other = refFromAnotherApp(context, field)
  if (other) return other
  const { callHost, agreedApp, signal } = context
  const isFocused = await callHost('focus-element', refToElement(field), agreedApp).catch(() => false)
  signal.throwIfAborted()
  const name = field.name && ` "${field.name}"`
  return isFocused
    ? null
    : failed(`Error: Could not put the cursor in ${ref}${name}. Click it with click_element, then type.`)
}
