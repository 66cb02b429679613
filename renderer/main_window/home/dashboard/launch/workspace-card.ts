import type { PanelLaunch } from '#shared/ipc'
import type { IconName } from '#shared/theme'

/** One way into the panel: what it opens with, and how the home page offers it. Texts are translation keys. */
export interface WorkspaceCard
  extends Pick<PanelLaunch, 'mode' | 'startVoice' | 'dictation' | 'startCamera'> {
  /** Unique within its list. */
  readonly id: string
  readonly icon: IconName
  readonly titleKey: string
  readonly descriptionKey?: string
  /** The text that the panel's composer begins with. */
  readonly promptKey?: string
}
