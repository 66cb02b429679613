import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Switch } from '#renderer/design-system/fields'
import { Note } from '#renderer/design-system/notices'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { hasRight, type MemberRight, type MemberRole, roleWithAll } from '#shared/cloud'
import { shownRights } from './shown-rights.ts'

interface OrgRoleSwitchesProps {
  /** Of whoever changes the role: nobody gives others more than they have. */
  myRole: MemberRole
  role: MemberRole
  onChange(role: MemberRole): void
}

export const OrgRoleSwitches = ({ myRole, role, onChange }: OrgRoleSwitchesProps) => {
  const { t } = useTranslation()
  const id = useId()
  if (role.isAdmin && !myRole.isAdmin) return <Note>{t('common:organization.isAdmin.conflict')}</Note>
  const change = (right: MemberRight, isGranted: boolean) =>
    onChange(right === 'isAdmin' && isGranted ? roleWithAll(true) : { ...role, [right]: isGranted })
  const offered = shownRights.filter((right) => hasRight(myRole, right))
  return (
    offered.length > 0 && (
      <SettingsGroup>
        {offered.map((right) => (
          <SettingsRow
            key={right}
            titleId={`${id}-${right}`}
            title={t(`common:organization.${right}.title`)}
            description={t(`common:organization.${right}.description`)}
          >
            <Switch
              aria-labelledby={`${id}-${right}`}
              checked={role[right]}
              disabled={role.isAdmin && right !== 'isAdmin'}
              onChange={({ target }) => change(right, target.checked)}
            />
          </SettingsRow>
        ))}
      </SettingsGroup>
    )
  )
}
