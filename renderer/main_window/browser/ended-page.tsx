import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import type { BrowserTabState } from '#shared/browser'

const Message = styled(EmptyState)`
  outline: none;
`

interface EndedPageProps {
  problem: NonNullable<BrowserTabState['problem']>
  onReload(): void
}

/** Says why a tab shows nothing of its page. */
export const EndedPage = ({ problem, onReload }: EndedPageProps) => {
  const { t } = useTranslation()
  const texts = 'common:workspace.browser.endedPage'
  const message = useRef<HTMLDivElement>(null)
  // Whoever was typing in the page presses no button by that, and has it one step away.
  useEffect(() => message.current?.focus(), [])
  return (
    <Message
      ref={message}
      tabIndex={-1}
      fullHeight
      icon="warning"
      iconSize={64}
      title={t(`${texts}.${problem}.title`)}
      description={t(`${texts}.${problem}.text`)}
    >
      <Button onClick={onReload}>{t(`${texts}.reload`)}</Button>
    </Message>
  )
}
