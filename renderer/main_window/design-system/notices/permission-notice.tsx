import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import type { IconName } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { LightSubtitle, TitleXXSmall } from '../type/index.ts'
import { PermissionChip, PermissionWrap } from './notification-styles.ts'

/** May hold buttons and lists, which a paragraph can't. */
const Help = styled(LightSubtitle).attrs({ as: 'div' })`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.75rem;
  text-wrap: pretty;

  p {
    margin: 0;
  }
`

interface PermissionNoticeProps {
  icon?: IconName
  /** What went wrong, in a few words. */
  errorAlert?: ReactNode
  errorTitle?: string
  /** How to grant the permission. */
  children?: ReactNode
}

/** Stands where the computer's camera, microphone or the like would be seen, had it been allowed. */
export const PermissionNotice = ({
  icon = 'tools',
  errorAlert,
  errorTitle,
  children,
}: PermissionNoticeProps) => {
  const { t } = useTranslation()
  const { color } = useTheme()
  return (
    <PermissionWrap>
      <PermissionChip>
        <Icon name={icon} size={1.25} color={color.error} />
        {errorAlert}
      </PermissionChip>
      <TitleXXSmall>{errorTitle ?? t('common:peripherals.error')}</TitleXXSmall>
      <Help>{children}</Help>
    </PermissionWrap>
  )
}
