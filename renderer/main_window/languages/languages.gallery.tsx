import { useState } from 'react'
import { Button } from '#renderer/design-system/buttons'
import {
  LanguageSection,
  LocaleSelect,
  LocalizationEditDialog,
  VoiceModelFallbackDialog,
} from '#renderer/languages'
import { useSampleTexts } from '#renderer/testing'
import type { DisplayLocale, VoiceLocale } from '#shared/localization'

export const Section = () => {
  const [locale, setLocale] = useState<VoiceLocale>('de')
  return <LanguageSection variant="voice" value={locale} onChange={setLocale} />
}

export const Choice = () => {
  const [locale, setLocale] = useState<DisplayLocale>('zh-hans')
  return <LocaleSelect variant="display" value={locale} onChange={setLocale} />
}

export const LanguageDialog = () => {
  const { action } = useSampleTexts()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button aria-haspopup="dialog" onClick={() => setIsOpen(true)}>
        {action}
      </Button>
      <LocalizationEditDialog open={isOpen} onClose={() => setIsOpen(false)} />
    </>
  )
}

export const VoiceModelMissing = () => <VoiceModelFallbackDialog variant="content" onConfirm={() => {}} />
