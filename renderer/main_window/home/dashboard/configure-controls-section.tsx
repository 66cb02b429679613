import { useTranslation } from 'react-i18next'
import { useNewProfile } from '#renderer/controls/public-profiles'
import { EasyButton } from '#renderer/design-system/buttons'
import { ButtonWrap, CardSmallGrid, IconCard } from '#renderer/design-system/cards'
import { Section } from '#renderer/design-system/headings'

/** The ways to more app controls: those of others, an empty page, and the generator. */
export const ConfigureControlsSection = () => {
  const { t } = useTranslation()
  const beginFromScratch = useNewProfile()
  return (
    <Section title={t('common:home.manage')}>
      <CardSmallGrid $minWidth="18rem">
        <IconCard
          name="purchaseOrder"
          title={t('common:profile.titlePlural')}
          description={t('common:profile.descriptionShort')}
        >
          <ButtonWrap>
            <EasyButton to="/public-profiles">{t('common:publicProfiles.title')}</EasyButton>
            <EasyButton onClick={beginFromScratch}>{t('common:profile.new.scratch')}</EasyButton>
          </ButtonWrap>
        </IconCard>
        <IconCard
          name="sparkles"
          title={t('common:wizard.generate')}
          description={t('common:profile.new.description')}
        >
          <ButtonWrap>
            <EasyButton to="/public-profiles/generate">{t('common:wizard.try')}</EasyButton>
          </ButtonWrap>
        </IconCard>
      </CardSmallGrid>
    </Section>
  )
}
