import type { Macro } from '#shared/devices'
import { useGlobalCustomControlsStore } from './custom-controls-store.ts'

interface NamedControl {
  readonly id: string
  /** The words behind its phrase; empty without any. */
  readonly told: string
  readonly macro: Macro
}

/** The control that a text names by one of its phrases; null when it names none. */
export const controlIn = (text: string): NamedControl | null => {
  const macro = useGlobalCustomControlsStore.getState().getFinalControlMacro(text)
  const [event] = macro?.events ?? []
  const id = event?.deviceTypeCustomActionId
  return macro && id ? { id, told: event.additionalInputContent ?? '', macro } : null
}
