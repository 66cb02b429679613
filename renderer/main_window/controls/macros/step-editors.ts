import type { EditedMacro } from '#renderer/controls/profile-editor'
import type { MacroEvent } from '#shared/devices'

/** What the editor of one kind of step gets. It hands back the whole macro, as whoever removes or moves a step does. */
export interface StepEditorProps {
  macro: EditedMacro
  event: MacroEvent
  eventIndex: number
  /** Shown read-only. */
  isPreview?: boolean
  onChange(macro: EditedMacro): void
}

export const withStep = (macro: EditedMacro, index: number, changes: Partial<MacroEvent>): EditedMacro => ({
  ...macro,
  events: macro.events.map((event, other) => (other === index ? { ...event, ...changes } : event)),
})
