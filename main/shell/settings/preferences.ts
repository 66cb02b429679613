import {
  defaultHoldToDictateSettings,
  HOLD_TO_DICTATE_MAX_MS,
  HOLD_TO_DICTATE_MIN_MS,
  type HoldToDictateSettings,
  type LocalAppSettings,
  type ModifierKey,
  type SoundFeedbackCategory,
  type SoundFeedbackPreferences,
  soundFeedbackCategories,
} from '#shared/settings'

const modifierKeys: readonly unknown[] = ['ctrl', 'alt', 'shift', 'meta'] satisfies ModifierKey[]
const isModifierKey = (key: unknown): key is ModifierKey => modifierKeys.includes(key)

/** The stored choice with everything unusable replaced: a wrong key would leave the user without dictation. */
export const resolveHoldToDictateSettings = (settings?: Partial<LocalAppSettings>): HoldToDictateSettings => {
  const stored: { [Field in keyof HoldToDictateSettings]?: unknown } = settings?.holdToDictate ?? {}
  const keys = Array.isArray(stored.keys) ? [...new Set(stored.keys.filter(isModifierKey))] : []
  const { enabled, holdMs } = defaultHoldToDictateSettings
  return {
    enabled: typeof stored.enabled === 'boolean' ? stored.enabled : enabled,
    keys: keys.length > 0 ? keys : [...defaultHoldToDictateSettings.keys],
    holdMs:
      typeof stored.holdMs === 'number' && Number.isFinite(stored.holdMs)
        ? Math.min(Math.max(stored.holdMs, HOLD_TO_DICTATE_MIN_MS), HOLD_TO_DICTATE_MAX_MS)
        : holdMs,
  }
}

/** Sounds are on unless somebody switched them off. */
export const resolveSoundFeedbackPreferences = (
  settings: Partial<LocalAppSettings>,
): SoundFeedbackPreferences => ({
  enabled: settings.soundFeedbackEnabled !== false,
  events: Object.fromEntries(
    soundFeedbackCategories.map((category) => [category, settings.soundFeedbackEvents?.[category] !== false]),
  ) as Record<SoundFeedbackCategory, boolean>,
})
