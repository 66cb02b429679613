import type { RefObject } from 'react'
import { type ChosenMentions, useContextMention } from '#renderer/extensions/mentions'
import { useDesktopPanelStore } from '../store/index.ts'

const choose = ({ skill: selectedSkillIds = [], tool: selectedMcpServerIds = [] }: ChosenMentions) => {
  const { composerDraft, setComposerDraft } = useDesktopPanelStore.getState()
  setComposerDraft({ ...composerDraft, selectedSkillIds, selectedMcpServerIds })
}

interface MentionsOptions {
  readonly field: RefObject<HTMLTextAreaElement | null>
  readonly value: string
  setValue(text: string): void
  readonly enabled: boolean
}

/** The skills and connectors that go with the next text. They wait in the store, as the text does. */
export const useMentions = (options: MentionsOptions) => {
  const { selectedSkillIds, selectedMcpServerIds } = useDesktopPanelStore((state) => state.composerDraft)
  const chosen = { skill: selectedSkillIds, tool: selectedMcpServerIds }
  const mention = useContextMention({ ...options, chosen, setChosen: choose })
  return { mention, clear: () => choose({}) }
}
