import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useRouteError } from 'react-router'
import { styled } from 'styled-components'
import { Button } from '../buttons/index.ts'
import { BodyMedium, DisplayLarge } from '../type/index.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 1rem;
  min-height: 100vh;
  padding: 2rem;
  background: ${({ theme }) => theme.color.background};
  text-align: center;
`

/** The window can still be moved, whatever failed. The small ones above everything have no such edge. */
const UpperEdge = styled.div`
  position: fixed;
  inset: 0 0 auto;
  height: 32px;
  background: ${({ theme }) => theme.titleBar.background};
  app-region: drag;

  [data-desktop-window-kind='overlay'] & {
    display: none;
  }
`

const Text = styled(BodyMedium)`
  max-width: 32rem;
  color: ${({ theme }) => theme.color.textBody};
  text-wrap: pretty;
`

const Actions = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: 0.75rem;
`

/** Stands in for a route that failed, so that the window stays usable. */
export const RouteErrorBoundary = ({ onError }: { onError?: (error: unknown) => void }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const error = useRouteError()

  // biome-ignore lint/correctness/useExhaustiveDependencies: one failure is told once, whoever listens.
  useEffect(() => {
    console.error('Route error boundary caught an error:', error)
    onError?.(error)
  }, [error])

  return (
    <main>
      <UpperEdge />
      <Column role="alert">
        <DisplayLarge as="h1">{t('error:appError.title')}</DisplayLarge>
        <Text>{t('error:appError.description')}</Text>
        <Actions>
          <Button onClick={() => window.location.reload()}>{t('common:reload')}</Button>
          <Button $color="secondary" onClick={() => navigate('/')}>
            {t('error:appError.home')}
          </Button>
        </Actions>
      </Column>
    </main>
  )
}
