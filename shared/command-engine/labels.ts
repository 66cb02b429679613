import type { Macro, MacroEvent, MacroEventType } from '#shared/devices'

const namesOf = ({ keys }: MacroEvent): string => (keys ?? []).join(' · ')

const labels: Partial<Record<MacroEventType, (event: MacroEvent) => string>> = {
  KeyPress: (event) => `Pressing Key(s): ${namesOf(event)}`,
  KeyRelease: (event) => `Releasing Key(s): ${namesOf(event)}`,
  KeyToggle: (event) => `Toggling Key(s): ${namesOf(event)}`,
  MouseMove: () => 'Moving the mouse',
  Type: ({ typedPhrase }) => `Typing: ${typedPhrase ?? ''}`,
  StopOutputs: () => 'Stopping all outputs',
  DeviceTypeCustomAction: () => 'Custom Device Control',
  JoysticksMove: () => 'Moving joysticks',
}

/** What the command feed says of a step. */
export const getSingleEventLabel = (event: MacroEvent): string => labels[event.eventType]?.(event) ?? '-'

const stepsLabel = (count: number): string => `Running macro with ${count} steps`

/** What the command feed says of a macro: its name, or else what it does. */
export const getMacroLabel = ({ name, events }: Pick<Macro, 'name' | 'events'>): string => {
  if (name) return name
  const [only] = events
  if (!only) return '-'
  return events.length === 1 ? getSingleEventLabel(only) : stepsLabel(events.length)
}

/** As above, for inputs other than speech: they tell a macro without a name from one with an empty name. */
export const getInputMacroLabel = ({ name, events }: Pick<Macro, 'name' | 'events'>): string => {
  if (name) return name
  if (name !== '') return '-'
  const [only] = events
  if (events.length > 1) return stepsLabel(events.length)
  if (!only?.keys) return ''
  return labels[only.eventType] ? getSingleEventLabel(only) : only.eventType
}

export const keyLabel = (key: string): string => `Pressing key: ${key}`
export const speechLabel = (text: string): string => `Saying: ${text}`
