import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { NorvantaIcon } from '#renderer/design-system/brand'
import { Button } from '#renderer/design-system/buttons'
import { useSignout } from '#renderer/session'
import { typographyLineHeight, typographySize } from '#shared/theme'

const Page = styled.main`
  display: flex;
  flex: 1;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  padding: 2rem;
  text-align: center;
`

const Mark = styled(NorvantaIcon)`
  width: 6rem;
  height: 6rem;
`

const Title = styled.h1`
  margin: 0;
  font-size: ${typographySize.font_3xlg};
  font-weight: 600;
  line-height: ${typographyLineHeight.font_3xlg};
  letter-spacing: -0.02em;
  text-wrap: balance;
`

const Text = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: ${typographySize.font_lg};
  line-height: ${typographyLineHeight.font_lg};
`

const SignOut = styled(Button)`
  margin-top: 1.5rem;
`

export const HomePage = () => {
  const { t } = useTranslation()
  const { signout } = useSignout()
  return (
    <Page>
      <Mark />
      <Title>{t('common:home.greeting')}</Title>
      <Text>{t('common:home.signedIn')}</Text>
      <SignOut $color="secondary" onClick={signout}>
        {t('common:account.signout.title')}
      </SignOut>
    </Page>
  )
}
