import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { styled } from 'styled-components'
import { StarToggleButton } from '#renderer/design-system/actions'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import {
  ActionListRowBody,
  MixinAdjacentRowDivider,
  RowActions,
  RowCheckbox,
  RowMain,
  RowMetaLine,
  RowText,
  RowTitle,
  RowTitleLine,
} from '#renderer/design-system/lists'
import { TinyLabel } from '#renderer/design-system/tiny'
import { splitStoredGoalForDisplay } from '#renderer/workflow/run-data'
import type { AiHistorySessionSummary } from '#shared/ai-history'
import { formatDate } from '#shared/lib'
import type { ScheduledSessionLink } from '#shared/schedule'
import { kindOf } from './kinds.ts'
import { ScheduledBadge } from './scheduled-badge.tsx'

const Row = styled(ActionListRowBody)<{ $isSelected: boolean }>`
  align-items: center;
  gap: 0.875rem;
  padding: 0.75rem 0.5rem 0.75rem 1rem;
  ${({ theme }) => MixinAdjacentRowDivider(theme)}
  ${({ theme, $isSelected }) => $isSelected && `background: ${theme.color.cardHover};`}

  ${RowTitle} {
    font-size: 0.9375rem;
  }

  ${RowActions} button {
    width: 2.5rem;
    height: 2.5rem;
  }
`

/** The whole of the texts opens the session. */
const Opener = styled(RowMain).attrs({ as: Link })<{ to: string }>`
  border-radius: 4px;
  color: inherit;
  text-decoration: none;

  ${MixinFocusVisible}
`

/** Together they can describe the session, whatever stands between them. */
const Labels = styled.span`
  display: contents;
`

interface AiHistorySessionCardProps {
  session: AiHistorySessionSummary
  /** Its page, where that isn't the history's own. */
  to?: string
  /** Its run still goes on. */
  isLive?: boolean
  isSelected?: boolean
  /** The scheduled task that has started it. */
  task?: ScheduledSessionLink
  /** The name of the project in which it began. */
  projectName?: string | undefined
  /** With it the card can be chosen. */
  onSelect?(): void
  /** With it the card can be marked. */
  onFavorite?(): void
}

/** A session as one row of an `ActionListCard`. */
export const AiHistorySessionCard = ({
  session,
  to = `/ai-history/${encodeURIComponent(session.id)}`,
  isLive = false,
  isSelected = false,
  task,
  projectName,
  onSelect,
  onFavorite,
}: AiHistorySessionCardProps) => {
  const { t, i18n } = useTranslation()
  const textId = useId()
  const [titleId, labelsId, detailsId] = ['title', 'labels', 'details'].map((part) => `${textId}-${part}`)
  const { title, hasPlan, unread, isComplete, favorite, updatedAt, messageCount } = session
  return (
    <Row role="listitem" $isSelected={isSelected}>
      {onSelect && (
        <RowCheckbox
          checked={isSelected}
          aria-label={`${t('common:aiHistory.select.selectOne')}: ${title}`}
          onChange={onSelect}
        />
      )}
      <Opener to={to} aria-labelledby={titleId} aria-describedby={`${labelsId} ${detailsId}`}>
        <RowText>
          <RowTitleLine>
            <RowTitle id={titleId}>
              {splitStoredGoalForDisplay(title).prompt || t('common:aiHistory.title')}
            </RowTitle>
            <Labels id={labelsId}>
              {hasPlan && <TinyLabel title={t('common:aiHistory.workflow.plan')} />}
              {isLive && (
                <TinyLabel
                  title={t('common:aiHistory.live')}
                  icon="circleFilled"
                  iconSize={8}
                  variant="accent"
                />
              )}
              {unread && !isLive && (
                <TinyLabel
                  title={t('common:projects.unread.new')}
                  tooltip={t('common:projects.unread.chatTooltip')}
                  icon="notification"
                  iconSize={12}
                  variant="accent"
                  // Keys reach the session as a whole.
                  tabIndex={-1}
                />
              )}
              {!isComplete && !isLive && (
                <TinyLabel title={t('common:interrupted')} variant="diminished_error" />
              )}
            </Labels>
          </RowTitleLine>
          <RowMetaLine id={detailsId}>
            <TinyLabel {...kindOf(session, t)} />
            {task && <ScheduledBadge task={task} />}
            {projectName && <TinyLabel title={projectName} icon="folder" />}
            <TinyLabel title={formatDate(updatedAt, i18n.language)} />
            {messageCount > 0 && (
              <TinyLabel title={t('common:aiHistory.session.messages', { count: messageCount })} />
            )}
          </RowMetaLine>
        </RowText>
      </Opener>
      {onFavorite && (
        <RowActions>
          <StarToggleButton
            isFavorite={favorite}
            onToggle={onFavorite}
            addLabel={t('common:aiHistory.favorites.add')}
            removeLabel={t('common:aiHistory.favorites.remove')}
          />
        </RowActions>
      )}
    </Row>
  )
}
