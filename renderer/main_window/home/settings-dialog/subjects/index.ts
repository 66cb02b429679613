import type { SectionPart, SettingsSubject } from '../registry.ts'
import { account } from './account.ts'
import { appearance } from './appearance.ts'
import { camera } from './camera.ts'
import { cameraSensitivity } from './camera-sensitivity.tsx'
import { commandFeed } from './command-feed.tsx'
import { currentProfile } from './current-profile.tsx'
import { customControls } from './custom-controls.tsx'
import { device } from './device.tsx'
import { deviceChoice } from './device-choice.tsx'
import { deviceControl } from './device-control.tsx'
import { deviceName } from './device-name.tsx'
import { deviceUpdates } from './device-updates.tsx'
import { dictation } from './dictation.tsx'
import { headMouse } from './head-mouse.tsx'
import { languages } from './languages.tsx'
import { shortcuts } from './shortcuts.tsx'
import { sounds } from './sounds.tsx'
import { speech } from './speech.tsx'
import { textGeneration } from './text-generation.ts'
import { troubleshooting } from './troubleshooting.ts'
import { unlinking } from './unlinking.tsx'
import { whisper } from './whisper.ts'
import { workflows } from './workflows.ts'

/** Everything that can be set, in the order in which it is shown. A subsystem joins with one line. */
const subjects: readonly SettingsSubject[] = [
  appearance,
  commandFeed,
  sounds,
  deviceName,
  device,
  speech,
  dictation,
  whisper,
  textGeneration,
  workflows,
  deviceUpdates,
  customControls,
  unlinking,
  camera,
  cameraSensitivity,
  headMouse,
  shortcuts,
  troubleshooting,
]

/** What stands in the sections besides, ahead of their settings. */
export const sectionParts: readonly SectionPart[] = [
  languages,
  deviceChoice,
  deviceControl,
  currentProfile,
  account,
]

export const settingsRegistry = subjects.flatMap(({ settings }) => settings)
export const settingWidgetMap = Object.assign(
  {},
  ...subjects.map(({ widgets }) => widgets),
) as SettingsSubject['widgets']
export const subSectionRegistry = Object.assign(
  {},
  ...subjects.map(({ subSections }) => subSections),
) as NonNullable<SettingsSubject['subSections']>
