import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Section } from '#renderer/design-system/headings'
import { useDisclosure } from '#renderer/design-system/hooks'
import { TinyLabel } from '#renderer/design-system/tiny'
import {
  useEnabledMcpServers,
  useEnabledSkills,
  useMcpSync,
  useSkillsSync,
} from '#renderer/extensions/stores'
import { invokeFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'
import { extensionTitle } from '#shared/extensions'
import { i18n } from '#shared/localization'
import type { Project } from '#shared/projects'
import { Grow, Line, Path, Sheet } from '../parts.ts'

const Terms = styled(Sheet).attrs({ as: 'dl' })`
  margin: 0;

  & > div {
    display: grid;
    grid-template-columns: 9.5rem minmax(0, 1fr);
    gap: 0.25rem 1rem;
    padding: 0.875rem 1rem;
  }

  dt {
    color: ${({ theme }) => theme.color.textBody};
    font-size: 0.875rem;
    font-weight: 500;
  }

  dd {
    min-width: 0;
    margin: 0;
    font-size: 0.875rem;
    line-height: 1.55;
    overflow-wrap: anywhere;
  }

  @media (max-width: 600px) {
    & > div {
      grid-template-columns: minmax(0, 1fr);
    }
  }
`

const Written = styled.p`
  margin: 0;
  white-space: pre-line;
`

const Row = ({ title, children }: { title: string; children: ReactNode }) => (
  <div>
    <dt>{title}</dt>
    <dd>{children}</dd>
  </div>
)

const SHORT_LINES = 6

const Instructions = ({ text }: { text: string }) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure()
  const lines = text.split('\n')
  const isLong = lines.length > SHORT_LINES
  return (
    <>
      <Written id={id}>{isLong && !isOpen ? lines.slice(0, SHORT_LINES).join('\n') : text}</Written>
      {isLong && (
        <EasyButton $color="text" endIcon={caret} {...toggle}>
          {t(isOpen ? 'common:projects.detail.showLess' : 'common:projects.detail.showAll')}
        </EasyButton>
      )}
    </>
  )
}

interface ProjectSetupProps {
  project: Project
  missing: ReadonlySet<string>
}

const openFolder = async (folder: string): Promise<void> => {
  const isOpen = await invokeFromRenderer('projects-open-folder', folder).catch(() => false)
  if (!isOpen) publish('alertError', { message: i18n.t('common:projects.fields.files.missing') })
}

/** What each chat of the project begins with. */
export const ProjectSetup = ({ project, missing }: ProjectSetupProps) => {
  const { t } = useTranslation()
  useSkillsSync()
  useMcpSync()
  const skills = useEnabledSkills().filter(({ id }) => project.skillIds.includes(id))
  const connectors = useEnabledMcpServers().filter(({ id }) => project.mcpServerIds.includes(id))
  const { instructions, workingDirectory, restrictToWorkingDirectory, contextFiles } = project
  return (
    <Section title={t('common:projects.detail.setup')}>
      <Terms>
        <Row title={t('common:projects.fields.instructions.title')}>
          {instructions.trim() ? (
            <Instructions text={instructions} />
          ) : (
            t('common:projects.detail.instructionsEmpty')
          )}
        </Row>
        <Row title={t('common:projects.fields.folder.title')}>
          {workingDirectory ? (
            <Line>
              <Grow>
                <Path>{workingDirectory}</Path>{' '}
                {restrictToWorkingDirectory && (
                  <TinyLabel
                    title={t('common:projects.detail.restricted')}
                    icon="dataSecure"
                    variant="success"
                  />
                )}
                {missing.has(workingDirectory) && (
                  <TinyLabel title={t('common:projects.fields.files.missing')} variant="error" />
                )}
              </Grow>
              <EasyButton startIcon="folderOpen" onClick={() => void openFolder(workingDirectory)}>
                {t('common:projects.detail.openFolder')}
              </EasyButton>
            </Line>
          ) : (
            t('common:projects.wizard.review.noFolder')
          )}
        </Row>
        <Row title={t('common:projects.fields.files.title')}>
          {contextFiles.length > 0 ? (
            <Line>
              {contextFiles.map(({ path, name, kind }) => (
                <TinyLabel
                  key={path}
                  title={name}
                  tooltip={path}
                  icon={kind === 'folder' ? 'folder' : 'fileText'}
                  variant={missing.has(path) ? 'error' : 'primary'}
                />
              ))}
            </Line>
          ) : (
            t('common:projects.fields.files.empty')
          )}
        </Row>
        <Row title={t('common:projects.fields.capabilities.title')}>
          {skills.length + connectors.length > 0 ? (
            <Line>
              {skills.map((skill) => (
                <TinyLabel key={skill.id} title={extensionTitle(skill)} icon="idea" variant="primary" />
              ))}
              {connectors.map((server) => (
                <TinyLabel key={server.id} title={extensionTitle(server)} icon="mcp" variant="secondary" />
              ))}
            </Line>
          ) : (
            t('common:projects.detail.capabilitiesEmpty')
          )}
        </Row>
      </Terms>
    </Section>
  )
}
