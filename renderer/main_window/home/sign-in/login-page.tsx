import type { MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { FullLogo, FullLogoDark } from '#renderer/design-system/brand'
import { Button } from '#renderer/design-system/buttons'
import { ContentTag } from '#renderer/design-system/content'
import {
  InlineBodyMedium,
  LandingBodyLarge,
  LandingButton,
  LandingOnboardingCard,
} from '#renderer/design-system/landing'
import { noteSignInOpened } from '#renderer/session'

/** Its buttons are what people come for, so they stand still soon. */
const Card = styled(LandingOnboardingCard)`
  flex: 0 1 auto;
  gap: 2rem;
  max-width: 34rem;
  animation-duration: 0.6s;
`

const Heading = styled.h1`
  margin: 0;
  line-height: 0;

  svg {
    width: 350px;
    max-width: 100%;
    height: auto;
  }
`

const Description = styled(LandingBodyLarge)`
  top: 0;
  text-wrap: balance;
`

const Actions = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  min-height: 7rem;
`

interface LoginPageProps {
  isExperimentalDevice?: boolean
  signInUrl: string
  signUpUrl: string
  notice?: ReactNode
  isLoading: boolean
  showLoading(): void
  onExternalNavigation(): void
}

/** With another button or a modifier key a link opens beside this window, which then stays. */
const leavesWindow = ({ button, metaKey, ctrlKey, shiftKey, altKey }: MouseEvent) =>
  button === 0 && !metaKey && !ctrlKey && !shiftKey && !altKey

export const LoginPage = (props: LoginPageProps) => {
  const { t } = useTranslation()
  const Logo = useTheme().mode === 'light' ? FullLogo : FullLogoDark
  const open = (event: MouseEvent) => {
    noteSignInOpened()
    if (leavesWindow(event)) props.onExternalNavigation()
  }

  return (
    <Card>
      {props.isExperimentalDevice && <ContentTag>{t('common:beta')}</ContentTag>}
      <Heading>
        <Logo role="img" aria-hidden={undefined} aria-label="Norvanta" />
      </Heading>
      <Description>{t('common:login.description')}</Description>
      {props.notice}
      <Actions aria-live="polite">
        {props.isLoading ? (
          <InlineBodyMedium>{t('common:login.loading')}</InlineBodyMedium>
        ) : (
          <>
            <LandingButton href={props.signUpUrl} onClick={open} onAuxClick={open}>
              {t('common:login.create')}
            </LandingButton>
            <InlineBodyMedium>
              {t('common:login.existingAccount')}{' '}
              <Button
                $color="text"
                href={props.signInUrl}
                onAuxClick={open}
                onClick={(event) => {
                  open(event)
                  props.showLoading()
                }}
              >
                {t('common:login.signIn')}
              </Button>
            </InlineBodyMedium>
          </>
        )}
      </Actions>
    </Card>
  )
}
