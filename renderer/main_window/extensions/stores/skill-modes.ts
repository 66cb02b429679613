import type { TFunction } from 'i18next'
import type { SkillSummary, SkillUpdate } from '#shared/extensions'

/** When a skill or a connector is used: never, whenever it fits, or only when the person chose it. */
export type SkillMode = 'off' | 'auto' | 'manual'

export const skillModeFor = ({
  enabled,
  activation,
}: Pick<SkillSummary, 'enabled' | 'activation'>): SkillMode => (enabled ? activation : 'off')

/** A skill that is switched off keeps how it was used before. */
export const skillModeUpdate = (id: string, mode: SkillMode): SkillUpdate =>
  mode === 'off' ? { id, enabled: false } : { id, enabled: true, activation: mode }

export const skillModeOptions = (
  t: TFunction,
): { value: SkillMode; label: string; description: string }[] => [
  { value: 'off', label: t('common:skills.mode.off'), description: t('common:skills.mode.offTooltip') },
  {
    value: 'auto',
    label: t('common:skills.activation.autoShort'),
    description: t('common:skills.activation.autoDescription'),
  },
  {
    value: 'manual',
    label: t('common:skills.activation.manualShort'),
    description: t('common:skills.activation.manualDescription'),
  },
]

export const skillModeTagVariant = (mode: SkillMode) =>
  (({ off: 'diminished', auto: 'success', manual: 'accent' }) as const)[mode]
