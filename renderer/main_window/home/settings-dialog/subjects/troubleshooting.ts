import { ClearAiHistory, ClearModelCache, TerminateTextGeneration } from '#renderer/text-generation'
import type { SettingDefinition, SettingsSubject } from '../registry.ts'

const action = (id: string, texts: string): SettingDefinition => ({
  id,
  section: 'troubleshooting',
  store: 'local',
  path: '',
  labelKey: `common:${texts}.title`,
  descriptionKey: `common:${texts}.description`,
})

/** What helps when a model misbehaves or takes too much room. */
export const troubleshooting: SettingsSubject = {
  settings: [
    action('terminateTextGeneration', 'textGeneration.edit.terminate'),
    action('clearModelCache', 'textGeneration.edit.clearModelCache'),
    action('clearAiHistory', 'aiHistory.clear'),
  ],
  widgets: {
    terminateTextGeneration: TerminateTextGeneration,
    clearModelCache: ClearModelCache,
    clearAiHistory: ClearAiHistory,
  },
}
