import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import {
  LandingBase,
  LandingBodyLarge,
  LandingContentLayout,
  LandingOnboardingCard,
  LandingTextButton,
} from '../landing/index.ts'
import { PageFooter } from '../navigation/index.ts'
import { FlexToolbarPageContainer } from '../page/index.ts'
import { CenterDisplayMedium } from '../type/index.ts'

const Page = styled(LandingBase)`
  flex: 1;
  align-items: center;
  gap: 2rem;
`

/** Both looks stand in the middle of what the footer leaves. */
const Middle = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  width: 100%;
  padding: 2rem 1.5rem 0;
`

const Sliding = styled(LandingOnboardingCard)`
  flex: 0 1 auto;
`

const Description = styled(LandingBodyLarge)`
  top: 0;
  max-width: 40rem;
  margin-block: 1rem;
  text-wrap: pretty;
`

const Actions = styled.div`
  display: flex;
  justify-content: center;
  margin-top: 1rem;
`

interface ErrorLandingPageProps {
  testId?: string
  title: string
  description: string
  children?: ReactNode
  /** The default slides in; every other look is a plain panel. */
  variant?: string
}

/** In the place of the application while something has to be settled first. */
export const ErrorLandingPage = ({
  testId,
  title,
  description,
  children,
  variant = 'default',
}: ErrorLandingPageProps) => {
  const { t } = useTranslation()
  const Card = variant === 'default' ? Sliding : LandingContentLayout
  return (
    <FlexToolbarPageContainer data-testid={testId}>
      <Page>
        <Middle>
          <Card>
            <CenterDisplayMedium as="h1">{title}</CenterDisplayMedium>
            <Description>{description}</Description>
            {children}
            <Actions>
              <LandingTextButton startIcon="repeat" onClick={() => window.location.reload()}>
                {t('common:reload')}
              </LandingTextButton>
            </Actions>
          </Card>
        </Middle>
        <PageFooter variant="transparent" />
      </Page>
    </FlexToolbarPageContainer>
  )
}
