import type { IconName } from '#shared/theme'

/** One way in which the composer takes a text. */
interface PanelModeDescription {
  readonly id: string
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

/** In the order in which they are offered. */
export const PANEL_MODES = [
  {
    id: 'auto',
    labelKey: 'common:panel.modes.auto.label',
    placeholderKey: 'common:panel.modes.auto.placeholder',
    shortcut: 1,
    showContextSelector: true,
    requiresContext: false,
    supportsFileContext: true,
  },
  {
    id: 'control',
    labelKey: 'common:panel.modes.control.label',
    placeholderKey: 'common:panel.modes.control.placeholder',
    shortcut: 2,
    showContextSelector: false,
    requiresContext: false,
    icon: 'command',
  },
  {
    id: 'generate',
    labelKey: 'common:panel.modes.generate.label',
    placeholderKey: 'common:panel.modes.generate.placeholder',
    shortcut: 3,
    showContextSelector: false,
    requiresContext: false,
    icon: 'sparkles',
  },
  {
    id: 'summarize',
    labelKey: 'common:panel.modes.summarize.label',
    placeholderKey: 'common:panel.modes.summarize.placeholder',
    shortcut: 4,
    showContextSelector: true,
    requiresContext: true,
    icon: 'sparkles',
  },
  {
    id: 'rewrite',
    labelKey: 'common:panel.modes.rewrite.label',
    placeholderKey: 'common:panel.modes.rewrite.placeholder',
    shortcut: 5,
    showContextSelector: true,
    requiresContext: true,
    icon: 'sparkles',
  },
  {
    id: 'translate',
    labelKey: 'common:panel.modes.translate.label',
    placeholderKey: 'common:panel.modes.translate.placeholder',
    shortcut: 6,
    showContextSelector: true,
    requiresContext: true,
    icon: 'sparkles',
  },
  {
    id: 'automate',
    labelKey: 'common:panel.modes.automate.label',
    placeholderKey: 'common:panel.modes.automate.placeholder',
    shortcut: 7,
    showContextSelector: true,
    requiresContext: false,
    supportsFileContext: true,
    icon: 'ai',
  },
] as const satisfies readonly PanelModeDescription[]

export type PanelMode = (typeof PANEL_MODES)[number]['id']

export const DEFAULT_PANEL_MODE: PanelMode = 'auto'

/** Modes that write a text. */
export const createModes = [
  'generate',
  'summarize',
  'rewrite',
  'translate',
] as const satisfies readonly PanelMode[]

/** Finds the modes that the composer offers; a device that isn't this computer takes commands alone. */
export const offeredModes = (
  isControlOnly: boolean,
): readonly (PanelModeDescription & { readonly id: PanelMode })[] =>
  PANEL_MODES.filter(({ id }) => !isControlOnly || id === 'control')

export type CreateMode = (typeof createModes)[number]

export const isCreateMode = (mode: PanelMode): mode is CreateMode =>
  (createModes as readonly PanelMode[]).includes(mode)

export const taskLabelKey = (mode: PanelMode): string =>
  `common:panel.modes.${isCreateMode(mode) ? mode : 'generate'}.label`

/** Whether a text goes the way of spoken commands. */
export const isControlLikeMode = (mode: PanelMode): boolean => mode === 'control' || mode === 'auto'
