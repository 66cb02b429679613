import type { MacroEvent, MacroEventType } from '#shared/devices'

export const newStep = (): MacroEvent => ({ eventType: 'KeyPress', keys: [''], holdTimeMilliseconds: 0 })

const pressesKeys = (type: MacroEventType) =>
  type === 'KeyPress' || type === 'KeyRelease' || type === 'KeyToggle'

/** The step after somebody chose another kind for it. Only what both kinds have in common stays. */
export const stepOfKind = (eventType: MacroEventType, before: MacroEvent): MacroEvent => {
  const text = before.typedPhrase ?? before.outputSpeech ?? ''
  if (pressesKeys(eventType))
    return {
      eventType,
      keys: pressesKeys(before.eventType) && before.keys ? before.keys : [''],
      ...(eventType === 'KeyPress' && { holdTimeMilliseconds: 0 }),
    }
  if (eventType === 'Type') return { eventType, typedPhrase: text }
  if (eventType === 'PlayAudio') return { eventType, outputSpeech: text }
  if (eventType === 'Pause') return { eventType, holdTimeMilliseconds: 1000 }
  return { eventType }
}
