import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { styled } from 'styled-components'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import {
  ActionListRowBody,
  MixinAdjacentRowDivider,
  RowIcon,
  RowMetaLine,
  RowText,
  RowTitle,
  RowTitleLine,
} from '#renderer/design-system/lists'
import { TinyLabel, TinyValue } from '#renderer/design-system/tiny'
import { projectIcon, projectPath } from '#renderer/projects/store'
import type { ProjectChatStats } from '#shared/ai-history'
import { formatDate } from '#shared/lib'
import type { Project } from '#shared/projects'

const Row = styled.div`
  ${({ theme }) => MixinAdjacentRowDivider(theme)}
`

const Opener = styled(ActionListRowBody).attrs({ as: Link })<{ to: string }>`
  gap: 0.75rem;
  min-height: 3.5rem;
  padding-inline: 1rem;
  color: inherit;
  text-decoration: none;

  ${MixinFocusVisible}

  &:focus-visible {
    outline-offset: -4px !important;
  }

  ${RowTitle} {
    font-size: 0.9375rem;
  }
`

const Picture = styled(RowIcon)`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
`

interface ProjectRowProps {
  project: Project
  /** Missing as long as it has no chats. */
  stats: ProjectChatStats | undefined
}

/** A project in a list of others, with what is new in it. */
export const ProjectRow = ({ project, stats }: ProjectRowProps) => {
  const { t, i18n } = useTranslation()
  const id = useId()
  const { chatCount = 0, unreadCount = 0, lastChatAt } = stats ?? {}
  return (
    <Row role="listitem">
      <Opener
        to={projectPath(project.id)}
        aria-labelledby={`${id}-name`}
        aria-describedby={`${id}-news ${id}-facts`}
      >
        <Picture name={projectIcon(project)} size={1.25} />
        <RowText>
          <RowTitleLine>
            <RowTitle id={`${id}-name`}>{project.name}</RowTitle>
            {unreadCount > 0 && (
              <span id={`${id}-news`} title={t('common:projects.unread.tooltip')}>
                <TinyLabel
                  title={t('common:projects.unread.count', { count: unreadCount })}
                  icon="notification"
                  iconSize={12}
                  variant="accent"
                />
              </span>
            )}
          </RowTitleLine>
          <RowMetaLine id={`${id}-facts`}>
            <TinyValue
              title={
                chatCount > 0
                  ? t('common:projects.list.chats', { count: chatCount })
                  : t('common:projects.list.noChats')
              }
            />
            {lastChatAt && (
              <TinyValue
                title={t('common:projects.list.lastActive', { date: formatDate(lastChatAt, i18n.language) })}
              />
            )}
          </RowMetaLine>
        </RowText>
      </Opener>
    </Row>
  )
}
