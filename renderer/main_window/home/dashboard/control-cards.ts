import type { WorkspaceCard } from './workspace-card.ts'

/** The cards of the Control section, in their order. A subsystem joins with its own when it can be used. */
export const controlCards: readonly WorkspaceCard[] = [
  {
    id: 'quickActions',
    icon: 'lightning',
    mode: 'control',
    titleKey: 'common:workspace.control.quickActions.title',
    descriptionKey: 'common:workspace.control.quickActions.description',
  },
]
