import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { typographyLineHeight, typographySize } from '#shared/theme'
import { MixinAnimationFadeFast } from '../base/mixins.ts'
import { NorvantaIcon } from '../brand/logos.tsx'
import { Button } from '../buttons/index.ts'
import { CircularProgress } from '../kit/circular-progress.tsx'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 16px;
  min-height: 90vh;
  ${MixinAnimationFadeFast}
`

const Mark = styled(NorvantaIcon)`
  width: 128px;
  height: 128px;
`

const Text = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.text};
  font-size: ${typographySize.font_lg};
  line-height: ${typographyLineHeight.font_lg};
`

interface SplashScreenProps {
  text: string
  refreshButton?: boolean
}

/** Holds the window while nothing else can be shown; the reload is the way out should it hang. */
export const SplashScreen = ({ text, refreshButton = false }: SplashScreenProps) => {
  const { t } = useTranslation()
  return (
    <Column role="status">
      <Mark />
      <CircularProgress />
      <Text>{text}</Text>
      {refreshButton && (
        <Button $color="secondary" onClick={() => window.location.reload()}>
          {t('common:reload')}
        </Button>
      )}
    </Column>
  )
}
