import { localComputer } from '#main/node'
import { foldersOf } from '#main/workflow'
import type { LocalePreferences } from '#shared/localization'
import { PathScope } from '#shared/path-scope'
import type { LocalAppSettings } from '#shared/settings'
import type { AutomatePreferences } from '../server/index.ts'

/** The settings as other programs see them, in their own names and grouped by what they are about. */
export const viewSettings = (
  settings: LocalAppSettings,
  { defaultThinkingLevel, toolPolicy }: AutomatePreferences,
  { defaultLocale, defaultVoiceLocale }: LocalePreferences,
) => ({
  files: {
    workspaceFolder: settings.aiWorkspaceFolder,
    restrictToWorkspaceFolder: settings.restrictAiToFolder,
    newFilesFolder: settings.aiNewFilesFolder,
    effectiveNewFilesFolder: new PathScope(localComputer()).getDefaultNewFileDir(foldersOf(settings)),
    documentTemplates: settings.documentTemplates,
  },
  agent: {
    allowSkillScripts: !settings.disableSkillScripts,
    dynamicMcpTools: !settings.disableDynamicMcpTools,
    showBrowserDuringAutomation: settings.preferBrowserVisibleForAutomation,
    allowRemoteWorkflows: !settings.disableRemoteWorkflows,
    historyRetentionLimit: settings.historyRetentionLimit,
    longTasks: settings.workflowLongTasks,
  },
  appearance: { theme: settings.uiThemeType, launchAtStartup: settings.autoStartOnStartup },
  audio: { inputDeviceId: settings.preferredAudioInputDeviceId },
  language: { displayLocale: defaultLocale, voiceLocale: defaultVoiceLocale },
  automate: { defaultThinkingLevel: defaultThinkingLevel ?? null, toolPolicy: toolPolicy ?? null },
})
