import { useTheme } from 'styled-components'
import { PromptSection } from './prompt-section.tsx'
import type { WorkspaceCard } from './workspace-card.ts'

const card = (id: string, icon: WorkspaceCard['icon']): WorkspaceCard => ({
  id,
  icon,
  mode: 'automate',
  titleKey: `common:workspace.automate.items.${id}`,
  promptKey: `common:workspace.automate.prompts.${id}`,
})

/** Examples that need no more than the assistant can do. */
const cards: readonly WorkspaceCard[] = [
  card('summarizeSend', 'send'),
  card('researchDoc', 'search'),
  card('organizeFiles', 'folderOpen'),
  card('cleanUp', 'delete'),
  card('mo_meetingActions', 'listChecks'),
  card('wordDoc', 'fileText'),
]

/** Work that the assistant on this computer carries out. */
export const AutomateSection = () => (
  <PromptSection name="automate" icon="ai" accent={useTheme().color.automate} cards={cards} />
)
