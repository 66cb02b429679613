import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { TinyLabel } from '#renderer/design-system/tiny'
import { EntryCard, provenanceLabel } from '#renderer/extensions/entries'
import { skillModeFor, skillModeOptions, skillModeTagVariant } from '#renderer/extensions/stores'
import { classifyExtensionProvenance, type SkillSummary } from '#shared/extensions'
import { skillPath } from './paths.ts'
import { SkillRowActions } from './skill-row-actions.tsx'

/** One skill of the person. It opens wherever it is pressed. */
export const SkillCard = ({ skill }: { skill: SkillSummary }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const mode = skillModeFor(skill)
  const label = skillModeOptions(t).find(({ value }) => value === mode)?.label ?? ''
  return (
    <EntryCard
      type="skill"
      title={skill.name}
      description={skill.description}
      descriptionPrefix={provenanceLabel(classifyExtensionProvenance(skill), t)}
      tags={<TinyLabel title={label} variant={skillModeTagVariant(mode)} />}
      actions={<SkillRowActions skill={skill} />}
      onClick={() => void navigate(skillPath(skill.id))}
    />
  )
}
