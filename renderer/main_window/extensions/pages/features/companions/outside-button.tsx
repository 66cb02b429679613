import type { ReactNode } from 'react'
import { EasyButton } from '#renderer/design-system/buttons'
import { pageValues } from '#renderer/messaging'
import type { IconName } from '#shared/theme'
import type { FeaturePage } from '../catalogue.ts'

interface OutsideButtonProps {
  page: FeaturePage
  icon: IconName
  children: ReactNode
}

/** Opens a page of Norvanta's makers in the person's browser. */
export const OutsideButton = ({ page, icon, children }: OutsideButtonProps) => (
  <EasyButton startIcon={icon} href={pageValues().config[page]} target="_blank">
    {children}
  </EasyButton>
)
