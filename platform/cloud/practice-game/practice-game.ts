import type { CustomControl, DeviceType, ThrottleAction } from '#shared/devices'
import type { DisplayLocale } from '#shared/localization'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

type Texts = typeof en
type ControlId = keyof Texts['controls']

export const practiceGameTexts: Readonly<Record<DisplayLocale, Texts>> = {
  en,
  es,
  fr,
  it,
  de,
  ja,
  'zh-hans': zhHans,
}

const action = (deviceTypeCustomActionId: ControlId): ThrottleAction => ({
  eventType: 'DeviceTypeCustomAction',
  deviceTypeCustomActionId,
})

/** Takes commands as games do: not too many, and only what a player could do. */
export const practiceGameType: DeviceType = {
  id: '8f5d2c9e-6b1a-4f0e-9a37-2d41c7e0b65f',
  isPrivate: false,
  supportsGenericControllerOutput: true,
  supportsAIWorkflows: false,
  commandThrottleRules: {
    maximumMacroLength: 5,
    incompatibleActionGroups: [{ actions: [action('practice-game-jump'), action('practice-game-duck')] }],
    requiredPauseBetweenRules: [
      {
        actionA: action('practice-game-jump'),
        actionB: action('practice-game-jump'),
        minimumPauseMilliseconds: 500,
      },
    ],
    maximumCommandsPerSecond: 3,
    maximumCommandsPerMinute: 60,
  },
}

/** What every practice game can do, by voice and as a step of people's own controls. */
export const practiceGameControls = (locale: DisplayLocale): CustomControl[] =>
  Object.entries(practiceGameTexts[locale].controls).map(([id, { name, description, commands }]) => ({
    id,
    name,
    description,
    commands,
    defaultCommands: commands,
    isPrefixVoiceCommand: id === ('practice-game-shout' satisfies ControlId),
    isProfileControl: true,
  }))
