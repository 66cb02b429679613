import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { CardLarge } from '#renderer/design-system/cards'
import { Switch } from '#renderer/design-system/fields'
import { LightSmall, TitleMedium } from '#renderer/design-system/type'
import { useNewProfile } from './use-new-profile.ts'

const Card = styled(CardLarge)`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.75rem;
  background: ${({ theme }) => theme.color.card};
`

const Choices = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

/** Starts app controls that follow no others. */
export const NewProfileCard = () => {
  const { t } = useTranslation()
  const { isDefaultBindingsIncluded } = useEditProfileStore()
  const { setIsDefaultBindingsIncluded } = useEditProfileStore.getState()
  const begin = useNewProfile()
  return (
    <Card>
      <TitleMedium as="h2">{t('common:publicProfiles.new.title')}</TitleMedium>
      <LightSmall>{t('common:profile.new.description')}</LightSmall>
      <Switch
        checked={isDefaultBindingsIncluded}
        onChange={({ target }) => setIsDefaultBindingsIncluded(target.checked)}
      >
        {t('common:publicProfiles.defaults')}
      </Switch>
      <Choices>
        <Button startIcon="sparkles" to="/public-profiles/generate">
          {t('common:wizard.try')}
        </Button>
        <Button $color="secondary" startIcon="plus" onClick={begin}>
          {t('common:profile.new.scratch')}
        </Button>
      </Choices>
    </Card>
  )
}
