import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { CardGrid, MixinCardButton } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'
import { TinyLabel, TinyValue } from '#renderer/design-system/tiny'
import { MixinLines } from '#renderer/design-system/type'
import { folderName, projectIcon, type SampleProject } from '#renderer/projects/store'
import type { ProjectChatStats } from '#shared/ai-history'
import { formatDate } from '#shared/lib'
import type { Project } from '#shared/projects'
import type { IconName } from '#shared/theme'
import { Muted } from '../parts.ts'

/** All of one height. */
export const ProjectGrid = styled(CardGrid)`
  grid-auto-rows: 1fr;
  gap: 0.75rem;
`

/** One large button: it opens wherever it is pressed. */
const Card = styled.button`
  ${MixinCardButton}
  flex-direction: column;
  align-items: stretch;
  gap: 0.5rem;
  padding: 1rem;
  overflow-wrap: anywhere;
`

const Head = styled.span`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  min-width: 0;
  font-size: 0.9375rem;
  font-weight: 600;
  line-height: 1.35;

  & > :first-child {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }
`

const TwoLines = styled(Muted).attrs({ as: 'span' })`
  ${MixinLines(2)}
`

const Rest = styled.span`
  display: flex;
  flex: 1;
  flex-direction: column;
  gap: 0.5rem;
`

const Facts = styled.span`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.625rem;
  margin-top: auto;
  padding-top: 0.25rem;
`

interface LargeButtonProps {
  icon: IconName
  title: string
  /** Below the title. */
  description: ReactNode
  onClick(): void
  children: ReactNode
}

/** Its title is its name, which people can say; all else describes it. */
const LargeButton = ({ icon, title, description, onClick, children }: LargeButtonProps) => {
  const id = useId()
  return (
    <Card type="button" aria-labelledby={`title-${id}`} aria-describedby={`facts-${id}`} onClick={onClick}>
      <Head>
        <Icon name={icon} size={1.5} />
        <span id={`title-${id}`}>{title}</span>
      </Head>
      <Rest id={`facts-${id}`}>
        {description}
        <Facts>{children}</Facts>
      </Rest>
    </Card>
  )
}

interface ProjectCardProps {
  project: Project
  /** Missing as long as it has no chats. */
  stats: ProjectChatStats | undefined
  onOpen(): void
}

/** A project, with what needs attention in it. */
export const ProjectCard = ({ project, stats, onOpen }: ProjectCardProps) => {
  const { t, i18n } = useTranslation()
  const { name, description, workingDirectory } = project
  const { chatCount = 0, unreadCount = 0, lastChatAt } = stats ?? {}
  return (
    <LargeButton
      icon={projectIcon(project)}
      title={name}
      description={description && <TwoLines>{description}</TwoLines>}
      onClick={onOpen}
    >
      {/* The card is one button, in which nothing else can have the focus: these hints are the pointer's. */}
      {unreadCount > 0 && (
        <span title={t('common:projects.unread.tooltip')}>
          <TinyLabel
            title={t('common:projects.unread.count', { count: unreadCount })}
            icon="notification"
            iconSize={12}
            variant="accent"
          />
        </span>
      )}
      {workingDirectory && (
        <span title={workingDirectory}>
          <TinyValue
            title={t('common:projects.list.folder')}
            hideLabel
            value={folderName(workingDirectory)}
            icon="folder"
          />
        </span>
      )}
      <Muted as="span">
        {chatCount > 0
          ? t('common:projects.list.chats', { count: chatCount })
          : t('common:projects.list.noChats')}
      </Muted>
      {lastChatAt && (
        <Muted as="span">
          {t('common:projects.list.lastActive', { date: formatDate(lastChatAt, i18n.language) })}
        </Muted>
      )}
    </LargeButton>
  )
}

interface SampleProjectCardProps {
  sample: SampleProject
  onUse(): void
}

/** A project to begin with. */
export const SampleProjectCard = ({ sample, onUse }: SampleProjectCardProps) => {
  const { t } = useTranslation()
  return (
    <LargeButton
      icon={sample.icon}
      title={t(sample.nameKey)}
      description={<Muted as="span">{t(sample.descriptionKey)}</Muted>}
      onClick={onUse}
    >
      <TinyLabel title={t('common:projects.samples.use')} icon="plus" variant="primary" />
    </LargeButton>
  )
}
