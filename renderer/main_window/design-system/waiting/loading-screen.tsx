import { useTranslation } from 'react-i18next'
import { Button } from '../buttons/index.ts'
import { CenteredScreen, LateWayOut, SpacedProgress } from './centered-screen.ts'

const reload = () => window.location.reload()

/** In the place of a page whose data is on its way. */
export const LoadingScreen = () => {
  const { t } = useTranslation()
  return (
    <CenteredScreen>
      <SpacedProgress label={t('common:loading')} />
      <LateWayOut>
        <Button $color="quick" $size="small" onClick={reload}>
          {t('common:reload')}
        </Button>
      </LateWayOut>
    </CenteredScreen>
  )
}
