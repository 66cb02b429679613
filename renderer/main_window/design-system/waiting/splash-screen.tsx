import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { NorvantaIcon } from '../brand/index.ts'
import { Button } from '../buttons/index.ts'
import { CircularProgress } from '../kit/circular-progress.tsx'
import { LabelXLarge } from '../type/index.ts'
import { CenteredScreen, LateWayOut } from './centered-screen.ts'

const Mark = styled(NorvantaIcon)`
  width: 8rem;
  height: 8rem;
`

const Text = styled(LabelXLarge)`
  color: ${({ theme }) => theme.color.text};
`

interface SplashScreenProps {
  text?: string
  className?: string
  children?: ReactNode
  /** The way out for those who think that it hangs. */
  refreshButton?: boolean
  onSignOut?(): void
}

/** Holds the window while nothing else can be shown. */
export const SplashScreen = ({
  text,
  className,
  children,
  refreshButton = false,
  onSignOut,
}: SplashScreenProps) => {
  const { t } = useTranslation()
  return (
    <CenteredScreen className={className} role="status">
      <Mark />
      <CircularProgress />
      {text && <Text>{text}</Text>}
      {children}
      {refreshButton && (
        <LateWayOut>
          <Button $color="secondary" onClick={() => window.location.reload()}>
            {t('common:reload')}
          </Button>
        </LateWayOut>
      )}
      {onSignOut && (
        <Button $color="simple" onClick={onSignOut}>
          {t('common:account.signout.title')}
        </Button>
      )}
    </CenteredScreen>
  )
}
