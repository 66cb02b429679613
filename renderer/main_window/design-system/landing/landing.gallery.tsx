import { useTheme } from 'styled-components'
import { FullLogo, FullLogoDark } from '#renderer/design-system/brand'
import {
  InlineBodyMedium,
  LandingBase,
  LandingBodyLarge,
  LandingButton,
  LandingContentLayout,
  LandingOnboardingCard,
  LandingTextButton,
} from '#renderer/design-system/landing'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

export const Page = () => {
  const { action, title, name, sentence } = useSampleTexts()
  return (
    <SmallWindow $fitsContent>
      <LandingBase style={{ padding: '2rem' }}>
        <LandingOnboardingCard>
          {useTheme().mode === 'light' ? <FullLogo /> : <FullLogoDark />}
          <LandingContentLayout>
            <LandingBodyLarge>{title}</LandingBodyLarge>
            <LandingButton $size="large">{action}</LandingButton>
            <InlineBodyMedium>
              {sentence} <LandingTextButton href="#">{name}</LandingTextButton>
            </InlineBodyMedium>
          </LandingContentLayout>
        </LandingOnboardingCard>
      </LandingBase>
    </SmallWindow>
  )
}
