import { useTranslation } from 'react-i18next'
import { ToolButton } from '#renderer/design-system/tiny'
import { inOneLine } from '#shared/lib'
import { goToEnd, writeOver } from '../focus/index.ts'
import { type BegunRequest, takeUpRequest, useDesktopPanelStore } from '../store/index.ts'
import { BackToText } from './back-to-text.tsx'

const textOf = ({ composerText, panelContext }: BegunRequest): string =>
  composerText || (panelContext?.customText ?? '')

const goBackTo = (request: BegunRequest) => {
  takeUpRequest(request)
  writeOver(request.composerText)
  goToEnd()
}

const useIsPassedOver = (request: BegunRequest | undefined): boolean =>
  useDesktopPanelStore((state) => state.passedOver === request)

/** Leads back to what somebody was writing in the field before something else took its place, or Norvanta ended. */
export const WaitingRequest = ({ id }: { id: string }) => {
  const request = useDesktopPanelStore(({ waitingRequests }) => waitingRequests[0])
  const isPassedOver = useIsPassedOver(request)
  if (!request || isPassedOver) return null
  const remove = () =>
    useDesktopPanelStore.setState(({ waitingRequests }) => ({ waitingRequests: waitingRequests.slice(1) }))
  return <BackToText id={id} text={textOf(request)} onClick={() => goBackTo(request)} onRemove={remove} />
}

/** The same in little room, for whoever has sent something else since they were told of it. */
export const EarlierRequest = () => {
  const { t } = useTranslation()
  const request = useDesktopPanelStore(({ waitingRequests }) => waitingRequests[0])
  const isPassedOver = useIsPassedOver(request)
  if (!request || !isPassedOver) return null
  const name = t('common:smartTasks.aiWorkflows.continue.goBack')
  return (
    <ToolButton
      icon="history"
      label={name}
      tooltip={`${name} ${inOneLine(textOf(request))}`}
      variant="diminished"
      onClick={() => goBackTo(request)}
    />
  )
}
