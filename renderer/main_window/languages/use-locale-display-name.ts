import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'

/** Gives the name of a language in the words of the interface's own; the code of one that has no name. */
export const useLocaleDisplayName = (): ((locale: string) => string) => {
  const { t } = useTranslation()
  return useCallback((locale) => t(`common:localization.locales.${locale}`, locale), [t])
}
