import { useTranslation } from 'react-i18next'
import { SettingsCard } from '#renderer/design-system/cards'
import type { IconName } from '#shared/theme'
import { LocaleSelect, type LocaleSelectProps } from './locale-select.tsx'

type Variant = 'display' | 'voice'

const icons: Record<Variant, IconName> = { display: 'globe', voice: 'microphone' }

/** One language of the user: what it is for, and the choice. */
export const LanguageSection = <Kind extends Variant>(
  props: Pick<LocaleSelectProps<Kind>, 'variant' | 'value' | 'onChange'>,
) => {
  const { t } = useTranslation()
  const texts: string = `common:localization.${props.variant}`
  return (
    <SettingsCard
      name={icons[props.variant]}
      size={32}
      title={t(`${texts}.title`)}
      description={t(`${texts}.description`)}
    >
      <LocaleSelect {...props} hideLabel />
    </SettingsCard>
  )
}
