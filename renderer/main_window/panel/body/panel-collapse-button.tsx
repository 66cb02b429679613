import type { Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { collapsePanel } from '../focus/index.ts'

/** Folds the panel up to its button. */
export const PanelCollapseButton = ({ ref }: { ref: Ref<HTMLButtonElement> }) => {
  const { t } = useTranslation()
  return (
    <TinyIconButton
      ref={ref}
      icon="compress"
      label={t('common:collapse')}
      tooltip={t('common:collapse')}
      onClick={collapsePanel}
    />
  )
}
