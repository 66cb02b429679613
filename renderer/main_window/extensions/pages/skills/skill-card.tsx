import { useAgentSkillsRemoteStore } from '#renderer/extensions/registry'
import type { SkillSummary } from '#shared/extensions'
import { OwnCard } from '../own/own-card.tsx'
import { SkillRowActions } from './skill-row-actions.tsx'

/** One skill of the person. */
export const SkillCard = ({ skill }: { skill: SkillSummary }) => (
  <OwnCard
    kind="skill"
    item={skill}
    actions={<SkillRowActions skill={skill} />}
    sync={() => useAgentSkillsRemoteStore.getState().syncSkill(skill)}
  />
)
