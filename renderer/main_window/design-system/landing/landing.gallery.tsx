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
import { useSampleTexts } from '#renderer/testing'

export const Page = () => {
  const { action, title, name, sentence } = useSampleTexts()
  return (
    <LandingBase style={{ transform: 'scale(1)', overflow: 'hidden' }}>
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
  )
}
