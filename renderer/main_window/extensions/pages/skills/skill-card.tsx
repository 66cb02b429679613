import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useTheme } from 'styled-components'
import { TinyLabel } from '#renderer/design-system/tiny'
import { EntryCard, provenanceLabel, publishedIconUrl } from '#renderer/extensions/entries'
import { useAgentSkillsRemoteStore, useSkillPublication } from '#renderer/extensions/registry'
import { skillModeFor, skillModeOptions, skillModeTagVariant } from '#renderer/extensions/stores'
import { classifyExtensionProvenance, type SkillSummary } from '#shared/extensions'
import { PublicationState } from '../sharing/publication-state.tsx'
import { skillPath } from './paths.ts'
import { SkillRowActions } from './skill-row-actions.tsx'

/** One skill of the person. It opens wherever it is pressed. */
export const SkillCard = ({ skill }: { skill: SkillSummary }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const mode = skillModeFor(skill)
  const theme = useTheme()
  const publication = useSkillPublication(skill)
  const label = skillModeOptions(t).find(({ value }) => value === mode)?.label ?? ''
  return (
    <EntryCard
      type="skill"
      title={skill.name}
      src={publishedIconUrl(publication.entry, theme.mode)}
      description={skill.description}
      descriptionPrefix={provenanceLabel(classifyExtensionProvenance(skill), t)}
      tags={<TinyLabel title={label} variant={skillModeTagVariant(mode)} />}
      actions={<SkillRowActions skill={skill} />}
      onClick={() => void navigate(skillPath(skill.id))}
    >
      <PublicationState
        publication={publication}
        sync={() => useAgentSkillsRemoteStore.getState().syncSkill(skill)}
      />
    </EntryCard>
  )
}
