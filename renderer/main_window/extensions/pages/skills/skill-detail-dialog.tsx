import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { TinyLabel } from '#renderer/design-system/tiny'
import { DetailSection, ExtensionDetailDialog } from '#renderer/extensions/entries'
import { Governed, useSkillGovernanceGate } from '#renderer/extensions/governance'
import { usePublication } from '#renderer/extensions/registry'
import { useSkillsStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import { useLocalSettingsStore } from '#renderer/settings'
import { CollapsibleBox, WorkflowMarkdownView } from '#renderer/workflow/view'
import { classifyExtensionProvenance, extensionTitle, type SkillSummary } from '#shared/extensions'
import { borderRadius } from '#shared/theme'
import { ModeSection } from '../own/mode-section.tsx'
import { ReviewSection } from '../sharing/review-section.tsx'
import { usePublicationDetails, versionFacts } from '../sharing/use-publication-details.ts'
import { tellFailure } from '../tell-failure.ts'
import { capabilityOf } from './capability.ts'
import { fileVisuals } from './file-visuals.ts'
import { SkillRowActions } from './skill-row-actions.tsx'
import { useSkillContents } from './use-skill-contents.ts'

const Instructions = styled(CollapsibleBox)`
  padding: 0.25rem 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  font-size: 0.875rem;
`

const Files = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.375rem;
`

const Nothing = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.875rem;
  font-style: italic;
`

const SkillDetailDialog = ({ skill }: { skill: SkillSummary }) => {
  const { t } = useTranslation()
  const areScriptsDisabled = useLocalSettingsStore((state) => state.draft.disableSkillScripts)
  const contents = useSkillContents(skill.id)
  const gate = useSkillGovernanceGate()
  const publication = usePublication('skill', skill)
  const details = usePublicationDetails('skill', publication)
  const close = useWayUp('..')
  return (
    <ExtensionDetailDialog
      {...details}
      type="skill"
      title={extensionTitle(skill)}
      tags={<TinyLabel variant="primary" {...capabilityOf(skill, areScriptsDisabled, t)} />}
      provenance={classifyExtensionProvenance(skill)}
      facts={[...versionFacts(t, skill), ...(skill.keywords ?? []).map((value) => ({ value }))]}
      description={skill.description}
      headerActions={<SkillRowActions skill={skill} onDeleted={close} />}
      headerActionsLabel={t('common:skills.actions')}
      onClose={close}
    >
      <ReviewSection publication={publication} />
      <ModeSection kind="skill" item={skill} gate={gate} />
      {contents && (
        <>
          <DetailSection title={t('common:skills.body.label')}>
            {contents.body.trim() ? (
              <Instructions collapsedMaxHeight={220}>
                <WorkflowMarkdownView content={contents.body} />
              </Instructions>
            ) : (
              <Nothing>{t('common:skills.body.empty')}</Nothing>
            )}
          </DetailSection>
          <DetailSection
            title={t('common:skills.files.label')}
            end={
              <EasyButton
                $color="text"
                onClick={() => void useSkillsStore.getState().revealSkill(skill.id).catch(tellFailure)}
              >
                {t('common:skills.openFolder')}
              </EasyButton>
            }
          >
            {contents.files.length > 0 ? (
              <Files>
                {contents.files.map(({ relPath, name, kind }) => (
                  <TinyLabel key={relPath} title={name} tooltip={relPath} {...fileVisuals[kind]} />
                ))}
              </Files>
            ) : (
              <Nothing>{t('common:skills.files.empty')}</Nothing>
            )}
          </DetailSection>
        </>
      )}
    </ExtensionDetailDialog>
  )
}

/** The skill that the route names, above the page on which it was opened. */
export const OpenSkill = () => {
  const { skillId } = useParams()
  const skill = useSkillsStore((state) => state.skills.find(({ id }) => id === skillId))
  const isLoaded = useSkillsStore((state) => state.isLoaded)
  const close = useWayUp('..')
  if (skill)
    return (
      <Governed key={skill.id} extensionType="skill" item={skill} onClose={close}>
        <SkillDetailDialog skill={skill} />
      </Governed>
    )
  return isLoaded && <Navigate replace to=".." />
}
