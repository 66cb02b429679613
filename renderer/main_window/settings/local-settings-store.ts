import { create } from 'zustand'
import type { ThemeContextValue } from '#renderer/design-system'
import { sendFromRenderer } from '#renderer/messaging'
import { setNestedValue } from '#shared/lib'
import type { LocalAppSettings } from '#shared/settings'
import { withPaths } from './drafts.ts'
import { keepLocalAppSettings, readLocalAppSettings } from './stored-settings.ts'

interface LocalSettingsState {
  /** The settings of this computer as a screen shows them, with what was changed there. */
  draft: LocalAppSettings
  hasChanges: boolean
  /** In the order in which they were first changed. */
  changedPaths: readonly string[]

  /** The path names a setting, or a part of one: "globalShortcuts.togglePanel". */
  updateDraft(path: string, value: unknown): void
  /** The stored settings with this draft's changes and no others. */
  settingsToSave(): LocalAppSettings
  commitDraft(theme: Pick<ThemeContextValue, 'setScaleSize' | 'setPanelButtonScaleSize'>): void
  discardDraft(): void
  /** Takes up settings that were changed elsewhere; what is being edited here stays. */
  syncExternalDraft(settings: LocalAppSettings): void
}

export const useLocalSettingsStore = create<LocalSettingsState>()((set, get) => ({
  draft: readLocalAppSettings(),
  hasChanges: false,
  changedPaths: [],

  updateDraft(path, value) {
    const { changedPaths } = get()
    const draft = structuredClone(get().draft)
    setNestedValue(draft, path.split('.'), value)
    set({ draft, hasChanges: true, changedPaths: [...new Set([...changedPaths, path])] })
  },

  settingsToSave: () => withPaths(readLocalAppSettings(), get().draft, get().changedPaths),

  commitDraft({ setScaleSize, setPanelButtonScaleSize }) {
    if (!get().hasChanges) return
    const settings = get().settingsToSave()
    keepLocalAppSettings(settings)
    set({ draft: settings, hasChanges: false, changedPaths: [] })

    sendFromRenderer('settings-updated', settings)
    sendFromRenderer('workflow-folders-updated', {
      workspaceFolderPath: settings.aiWorkspaceFolder ?? null,
      restrictToFolder: settings.restrictAiToFolder ?? false,
      newFileFolderPath: settings.aiNewFilesFolder ?? null,
    })
    sendFromRenderer('workflow-templates-updated', settings.documentTemplates ?? {})

    if (settings.uiScaleSize != null) setScaleSize(settings.uiScaleSize)
    if (settings.panelButtonScaleSize != null) setPanelButtonScaleSize(settings.panelButtonScaleSize)
  },

  discardDraft: () => set({ draft: readLocalAppSettings(), hasChanges: false, changedPaths: [] }),

  syncExternalDraft(settings) {
    // Also while something is being edited: the next save would bring the old values back otherwise.
    keepLocalAppSettings(settings)
    set({ draft: withPaths(settings, get().draft, get().changedPaths) })
  },
}))
