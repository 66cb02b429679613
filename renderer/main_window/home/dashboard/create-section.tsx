import { useTheme } from 'styled-components'
import { PromptSection } from './prompt-section.tsx'
import type { WorkspaceCard } from './workspace-card.ts'

const card = (id: string, icon: WorkspaceCard['icon'], mode: WorkspaceCard['mode']): WorkspaceCard => ({
  id,
  icon,
  mode,
  titleKey: `common:workspace.create.items.${id}`,
  // Somebody who translates only names the language.
  ...(mode !== 'translate' && { promptKey: `common:workspace.create.prompts.${id}` }),
})

const cards: readonly WorkspaceCard[] = [
  card('draftEmail', 'mail', 'generate'),
  card('writeDocument', 'notes', 'generate'),
  card('summarizeNotes', 'summarize', 'summarize'),
  card('polishWriting', 'edit', 'rewrite'),
  card('translateText', 'globe', 'translate'),
  card('socialPost', 'createOrder', 'generate'),
]

/** Texts that the model on this computer writes. */
export const CreateSection = () => (
  <PromptSection name="create" icon="sparkles" accent={useTheme().color.create} cards={cards} />
)
