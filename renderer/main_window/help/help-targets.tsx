import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { useTeaching } from '#renderer/extensions/teaching'
import { useIsRouteRegistered } from '#renderer/navigation'
import { getTourStepsForKey, useTourStore } from '#renderer/tour'
import type { HelpArticleSummary } from '#shared/help-articles'
import {
  allHelpTargets,
  HELP_ACTION_LABEL_KEYS,
  type HelpActionId,
  type HelpTarget,
  isHelpActionId,
  primaryHelpTargets,
} from '#shared/help-links'
import type { IconName } from '#shared/theme'
import { actionRoutes, runHelpTarget } from './help-actions.ts'

const HELP_ACTION_ICONS: Readonly<Record<HelpActionId, IconName>> = {
  'start-voice': 'microphone',
  'start-dictation': 'dictationOn',
  'record-task': 'recordWorkflow',
  'open-panel': 'sidebar',
  'open-workspace': 'home',
  'open-settings': 'settings',
  'open-extensions': 'virtualApps',
  'open-skills': 'idea',
  'open-projects': 'folder',
  'open-scheduled-tasks': 'calendar',
  'open-ai-history': 'history',
  'open-use-cases': 'lightning',
}

type Look = Pick<ComponentProps<typeof EasyButton>, 'startIcon' | '$color' | 'children'>

/** How the button looks; nothing for what can't be done here. */
const useLook = ({ kind, id }: HelpTarget): Look | undefined => {
  const { t } = useTranslation()
  const isRegistered = useIsRouteRegistered()
  const mayTeach = useExtensionGovernance('skill').allowsPersonal
  const isPanel = useTourStore(({ source }) => source === 'panel')
  if (kind === 'article')
    return { startIcon: 'fileText', $color: 'text', children: t('common:knowledge.answer.readMore') }
  if (kind === 'tour') {
    const tour = getTourStepsForKey(id)
    return tour && { startIcon: 'play', children: t('common:knowledge.tours.named', { name: t(tour.label) }) }
  }
  if (!isHelpActionId(id) || !isRegistered(actionRoutes[id] ?? '/')) return undefined
  if ((id === 'open-panel' && isPanel) || (id === 'record-task' && !mayTeach)) return undefined
  return { startIcon: HELP_ACTION_ICONS[id], children: t(HELP_ACTION_LABEL_KEYS[id]) }
}

/** One thing that help offers to do. */
export const HelpTargetButton = ({ target }: { target: HelpTarget }) => {
  const look = useLook(target)
  const { teach, question } = useTeaching()
  return (
    look && (
      <>
        <EasyButton {...look} iconSize={1} onClick={() => runHelpTarget(target, teach)} />
        {question}
      </>
    )
  )
}

const Targets = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

interface HelpTargetListProps {
  article: HelpArticleSummary
  /** Below an answer only what matters most is offered, and the whole article. */
  isAnswer?: boolean
}

/** Everything that an article offers to do. */
export const HelpTargetList = ({ article, isAnswer = false }: HelpTargetListProps) => {
  const targets: readonly HelpTarget[] = isAnswer
    ? [...primaryHelpTargets(article), { kind: 'article', id: article.id }]
    : allHelpTargets(article)
  if (targets.length === 0) return null
  return (
    <Targets>
      {targets.map((target) => (
        <HelpTargetButton key={`${target.kind}/${target.id}`} target={target} />
      ))}
    </Targets>
  )
}
