import { lettersOf } from '#shared/lib'
import { failed, type ToolContext, type ToolFailure } from '../tools/index.ts'

/**
 * Whether the person keeps this button from the assistant. They may have given only a part of its name, and
 * programs find "delete all" also when somebody asks for "Delete-All".
 */
export const isDisabledButton = (name: string, disabled: readonly string[] = []): boolean =>
  disabled.some((entry) => {
    const part = lettersOf(entry)
    // Some buttons are called by a sign alone.
    return part ? lettersOf(name).includes(part) : entry.trim() !== '' && name.includes(entry.trim())
  })

/** Refuses a field that a program or a skill keeps from the run; null for any other. */
export const guardTypingTarget = async ({
  settings: { blockedControls = [] },
  callHost,
}: ToolContext): Promise<ToolFailure | null> => {
  if (blockedControls.length === 0) return null
  const inFront = await callHost('get-app-in-front').catch(() => null)
  const { field = '' } = inFront ?? {}
  return isDisabledButton(field, blockedControls)
    ? failed(`Error: Typing into "${field}" isn't allowed in this run. Leave this field to the user.`)
    : null
}
