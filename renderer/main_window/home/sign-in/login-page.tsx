import type { MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { animateSlideUp } from '#renderer/design-system'
import { FullLogo, FullLogoDark } from '#renderer/design-system/brand'
import { Button } from '#renderer/design-system/buttons'
import { noteSignInOpened } from '#renderer/session'
import { typographyLineHeight, typographySize } from '#shared/theme'

const Card = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 2rem;
  width: 100%;
  max-width: 34rem;
  text-align: center;

  @media (prefers-reduced-motion: no-preference) {
    animation: ${animateSlideUp} 0.6s cubic-bezier(0.2, 0, 0, 1);
  }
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

const Description = styled.p`
  max-width: 32rem;
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: ${typographySize.font_lg};
  line-height: ${typographyLineHeight.font_lg};
  text-wrap: balance;
`

const Actions = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  min-height: 6rem;
  color: ${({ theme }) => theme.color.textBody};

  p {
    margin: 0;
  }
`

interface LoginPageProps {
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
      <Heading>
        <Logo role="img" aria-hidden={undefined} aria-label="Norvanta" />
      </Heading>
      <Description>{t('common:login.description')}</Description>
      {props.notice}
      <Actions aria-live="polite">
        {props.isLoading ? (
          <p>{t('common:login.loading')}</p>
        ) : (
          <>
            <Button href={props.signUpUrl} onClick={open} onAuxClick={open}>
              {t('common:login.create')}
            </Button>
            <p>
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
            </p>
          </>
        )}
      </Actions>
    </Card>
  )
}
