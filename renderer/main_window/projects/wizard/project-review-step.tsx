import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Section } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { TinyLabel } from '#renderer/design-system/tiny'
import {
  useEnabledMcpServers,
  useEnabledSkills,
  useMcpSync,
  useSkillsSync,
} from '#renderer/extensions/stores'
import { extensionTitle } from '#shared/extensions'
import { Line, Path, Sheet } from '../parts.ts'
import type { ProjectDraft } from './draft.ts'
import { ProjectStartersField } from './project-starters-field.tsx'
import type { WizardStep } from './steps.ts'

const Row = styled.div`
  display: grid;
  grid-template-columns: minmax(0, 1fr) auto;
  gap: 0 1rem;
  padding: 0.5rem 0.5rem 0.875rem 1rem;
  font-size: 0.875rem;
  line-height: 1.5;
  white-space: pre-line;
  overflow-wrap: anywhere;

  h3 {
    align-self: center;
    margin: 0;
    color: ${({ theme }) => theme.color.textBody};
    font-size: 0.8125rem;
    font-weight: 500;
  }

  & > div {
    grid-column: 1 / -1;
  }
`

const SHOWN_LINES = 3

/** The first lines that say something. */
const shortened = (text: string): string => {
  const lines = text
    .trim()
    .split('\n')
    .filter((line) => line !== '')
  return [...lines.slice(0, SHOWN_LINES), ...(lines.length > SHOWN_LINES ? ['…'] : [])].join('\n')
}

interface ProjectReviewStepProps {
  draft: ProjectDraft
  steps: Readonly<Record<WizardStep, number>>
  onGoToStep(index: number): void
  onStartersChange(prompts: readonly string[]): void
}

/** Everything about the project at a glance, and the prompts that its page will offer. */
export const ProjectReviewStep = ({ draft, steps, onGoToStep, onStartersChange }: ProjectReviewStepProps) => {
  const { t } = useTranslation()
  useSkillsSync()
  useMcpSync()
  const skills = useEnabledSkills()
  const connectors = useEnabledMcpServers()
  const { name, description, instructions, workingDirectory, restrictToWorkingDirectory, contextFiles } =
    draft
  const review = (key: string, values: Record<string, unknown> = {}) =>
    t(`common:projects.wizard.review.${key}`, values)
  const row = (step: WizardStep, title: string, content: ReactNode) => (
    <Row>
      <h3>{title}</h3>
      <EasyButton
        $color="text"
        aria-label={`${review('change')}: ${title}`}
        onClick={() => onGoToStep(steps[step])}
      >
        {review('change')}
      </EasyButton>
      <div>{content}</div>
    </Row>
  )
  const chosen = [
    ...draft.skillIds.flatMap((id) => skills.find((skill) => skill.id === id) ?? []),
    ...draft.mcpServerIds.flatMap((id) => connectors.find((server) => server.id === id) ?? []),
  ]
  return (
    <>
      <Sheet>
        {row(
          'basics',
          review('nameAndPurpose'),
          <>
            <strong>{name}</strong>
            {description && `\n${description}`}
          </>,
        )}
        {row(
          'instructions',
          t('common:projects.wizard.steps.instructions.label'),
          shortened(instructions) || review('noInstructions'),
        )}
        {row(
          'files',
          t('common:projects.wizard.steps.files.label'),
          <Line>
            {workingDirectory ? (
              <>
                <Icon name="folderOpen" size={1.125} />
                <Path>{workingDirectory}</Path>
                {restrictToWorkingDirectory && (
                  <TinyLabel
                    title={t('common:projects.detail.restricted')}
                    icon="dataSecure"
                    variant="success"
                  />
                )}
              </>
            ) : (
              review('noFolder')
            )}
            {contextFiles.length > 0 ? (
              <TinyLabel
                title={review('files', { count: contextFiles.length })}
                icon="files"
                variant="primary"
              />
            ) : (
              ` ${review('noFiles')}`
            )}
          </Line>,
        )}
        {row(
          'tools',
          t('common:projects.wizard.steps.tools.label'),
          chosen.length > 0 ? (
            <Line>
              {chosen.map((one) => (
                <TinyLabel
                  key={one.id}
                  title={extensionTitle(one)}
                  icon={'skillMdPath' in one ? 'idea' : 'mcp'}
                  variant={'skillMdPath' in one ? 'primary' : 'secondary'}
                />
              ))}
            </Line>
          ) : (
            review('noTools')
          ),
        )}
      </Sheet>
      <Section title={review('startersTitle')} description={review('startersHelp')}>
        <ProjectStartersField prompts={draft.starterPrompts} onChange={onStartersChange} />
      </Section>
    </>
  )
}
