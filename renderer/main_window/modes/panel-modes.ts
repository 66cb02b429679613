import type { TextTaskType } from '#shared/text-tasks'
import type { IconName } from '#shared/theme'
import { CREATE_TASKS, createModes } from './create-tasks.ts'

export type PanelMode = 'auto' | 'control' | TextTaskType | 'automate'

/** One way in which the composer takes a text. */
interface PanelModeDescription {
  readonly id: PanelMode
  readonly labelKey: string
  readonly placeholderKey: string
  /** The number key that chooses it. */
  readonly shortcut: number
  readonly showContextSelector: boolean
  /** Without a context there is nothing to work on. */
  readonly requiresContext: boolean
  readonly supportsFileContext?: boolean
  readonly icon?: IconName
}

const modes: readonly Omit<PanelModeDescription, 'shortcut'>[] = [
  {
    id: 'auto',
    labelKey: 'common:panel.modes.auto.label',
    placeholderKey: 'common:panel.modes.auto.placeholder',
    showContextSelector: true,
    requiresContext: false,
    supportsFileContext: true,
  },
  {
    id: 'control',
    labelKey: 'common:panel.modes.control.label',
    placeholderKey: 'common:panel.modes.control.placeholder',
    showContextSelector: false,
    requiresContext: false,
    icon: 'command',
  },
  ...createModes.map((id) => {
    const { labelKey, placeholderKey, needsText } = CREATE_TASKS[id]
    return {
      id,
      labelKey,
      placeholderKey,
      showContextSelector: needsText,
      requiresContext: needsText,
      icon: 'sparkles',
    } as const
  }),
  {
    id: 'automate',
    labelKey: 'common:panel.modes.automate.label',
    placeholderKey: 'common:panel.modes.automate.placeholder',
    showContextSelector: true,
    requiresContext: false,
    supportsFileContext: true,
    icon: 'ai',
  },
]

/** In the order in which they are offered. */
export const PANEL_MODES: readonly PanelModeDescription[] = modes.map((mode, index) => ({
  ...mode,
  shortcut: index + 1,
}))

export const DEFAULT_PANEL_MODE: PanelMode = 'auto'

/** Finds the modes that the composer offers; a device that isn't this computer takes commands alone. */
export const offeredModes = (isControlOnly: boolean): readonly PanelModeDescription[] =>
  PANEL_MODES.filter(({ id }) => !isControlOnly || id === 'control')

export const isCreateMode = (mode: PanelMode): mode is TextTaskType => Object.hasOwn(CREATE_TASKS, mode)

export const taskLabelKey = (mode: PanelMode): string =>
  CREATE_TASKS[isCreateMode(mode) ? mode : 'generate'].labelKey

/** Whether a text goes the way of spoken commands. */
export const isControlLikeMode = (mode: PanelMode): boolean => mode === 'control' || mode === 'auto'
