import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { LanguageDialog, useLocaleDisplayName } from '#renderer/languages'
import { useCurrentUserStore } from '#renderer/session'
import { defaultLocalePreferences } from '#shared/localization'
import type { SectionPart } from '../registry.ts'

/** What the person reads and speaks, with the way to change it. */
const Languages = () => {
  const { t } = useTranslation()
  const nameOf = useLocaleDisplayName()
  const { defaultLocale, defaultVoiceLocale } =
    useCurrentUserStore((state) => state.userLocalePreferences) ?? defaultLocalePreferences
  const [isChoosing, setIsChoosing] = useState(false)
  return (
    <SettingsGroup>
      <SettingsRow
        title={t('common:localization.titleShort')}
        description={[...new Set([defaultLocale, defaultVoiceLocale].map(nameOf))].join(' · ')}
      >
        <EasyButton startIcon="globe" onClick={() => setIsChoosing(true)}>
          {t('common:localization.title')}
        </EasyButton>
      </SettingsRow>
      <LanguageDialog open={isChoosing} onClose={() => setIsChoosing(false)} />
    </SettingsGroup>
  )
}

export const languages: SectionPart = {
  section: 'appearance',
  searchKeys: [
    'common:localization.title',
    'common:localization.display.title',
    'common:localization.voice.title',
  ],
  Component: Languages,
}
