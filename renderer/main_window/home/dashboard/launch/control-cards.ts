import type { WorkspaceCard } from './workspace-card.ts'

const card = (
  id: string,
  icon: WorkspaceCard['icon'],
  launch: Omit<WorkspaceCard, 'id' | 'icon' | 'titleKey' | 'descriptionKey'>,
): WorkspaceCard => ({
  id,
  icon,
  titleKey: `common:workspace.control.${id}.title`,
  descriptionKey: `common:workspace.control.${id}.description`,
  ...launch,
})

const everywhere = [
  card('voice', 'voiceControl', { mode: 'control', startVoice: true }),
  card('dictation', 'dictationOn', { mode: 'control', startVoice: true, dictation: true }),
  card('camera', 'camera', { mode: 'control', startCamera: true }),
  card('quickActions', 'lightning', { mode: 'control' }),
]
const withAssistant = [...everywhere, card('computerUse', 'cursorClick', { mode: 'automate' })]

/** The ways to work without hands, with the easiest one first. The assistant only works on this computer. */
export const getControlCards = (isRemote: boolean): readonly WorkspaceCard[] =>
  isRemote ? everywhere : withAssistant
