import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { SplashScreen } from '#renderer/design-system'
import { SettingsGroup } from '#renderer/design-system/settings'
import { BodySmall, LightSmall, TitleXSmall } from '#renderer/design-system/type'
import { useCurrentUserStore } from '#renderer/session'
import { ChangePasswordSetting } from './change-password-setting.tsx'
import { DeleteAccountSetting } from './delete-account-setting.tsx'
import { EmailPreferencesSetting } from './email-preferences-setting.tsx'
import { UserPreferencesSettings } from './user-preferences-settings.tsx'

const Blocks = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
`

const Block = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

const Identity = styled.dl`
  display: grid;
  grid-template-columns: auto minmax(0, 1fr);
  gap: 0.25rem 0.75rem;
  margin: 0;
  padding: 0.75rem;
`

const Fact = styled(BodySmall)`
  margin: 0;
  font-weight: 500;
  overflow-wrap: anywhere;
`

/** Who is signed in, what they chose for their account, and the way to delete it. */
export const AccountPage = () => {
  const { t } = useTranslation()
  const user = useCurrentUserStore((state) => state.currentUser)
  // Another device may have changed it.
  const [isFresh, setIsFresh] = useState(false)
  useEffect(() => {
    const show = () => setIsFresh(true)
    useCurrentUserStore.getState().loadCurrentUser().then(show, show)
  }, [])
  if (!isFresh) return <SplashScreen />

  return (
    <Blocks>
      <SettingsGroup>
        <Identity>
          <LightSmall as="dt">{t('common:account.usernameLabel')}</LightSmall>
          <Fact as="dd">{user?.username}</Fact>
          <LightSmall as="dt">{t('common:account.emailLabel')}</LightSmall>
          <Fact as="dd">{user?.email}</Fact>
        </Identity>
        <ChangePasswordSetting />
        <EmailPreferencesSetting />
      </SettingsGroup>
      <Block>
        <div>
          <TitleXSmall as="h3">{t('common:account.userPreferences.title')}</TitleXSmall>
          <LightSmall>{t('common:account.userPreferences.description')}</LightSmall>
        </div>
        <UserPreferencesSettings />
      </Block>
      <Block>
        <TitleXSmall as="h3">{t('common:dangerZone')}</TitleXSmall>
        <DeleteAccountSetting />
      </Block>
    </Blocks>
  )
}
