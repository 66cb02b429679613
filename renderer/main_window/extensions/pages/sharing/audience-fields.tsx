import { useTranslation } from 'react-i18next'
import { FieldName } from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { Note } from '#renderer/design-system/notices'
import type { ExtensionGovernance } from '#renderer/extensions/governance'
import { Choice } from '../field-parts.tsx'
import type { ShareForm } from './share-form.ts'

interface AudienceFieldsProps extends Pick<ExtensionGovernance, 'eligibleOrgs'> {
  allowPublic: boolean
  form: ShareForm
  onChange(change: Partial<ShareForm>): void
}

/** Lets the person choose who gets it, among those with whom they may share. */
export const AudienceFields = ({ eligibleOrgs, allowPublic, form, onChange }: AudienceFieldsProps) => {
  const { t } = useTranslation()
  const text = (key: string, values: Record<string, string> = {}) =>
    t(`common:extensions.publish.${key}`, values)
  const { target, organizationId } = form
  const org =
    eligibleOrgs.find((one) => one.organizationId === organizationId)?.name ?? text('yourOrganization')
  const targets = [
    { value: 'organization', isOffered: eligibleOrgs.length > 0 },
    { value: 'public', isOffered: allowPublic },
  ] as const
  return (
    <>
      <Choice
        label={text('shareWith')}
        options={targets
          .filter(({ isOffered }) => isOffered)
          .map(({ value }) => ({
            value,
            label: text(`target.${value}`),
            description: text(`audience.${value}`, { org }),
          }))}
        value={target}
        onChange={(value) => onChange({ target: value })}
      />
      {!allowPublic && <Note>{text('publicRestricted')}</Note>}
      {target === 'organization' && eligibleOrgs.length > 1 && (
        <div>
          <FieldName id="share-organization">{text('chooseOrganization')}</FieldName>
          <Select
            aria-labelledby="share-organization"
            options={eligibleOrgs.map(({ organizationId: value, name: label }) => ({ value, label }))}
            value={organizationId}
            onChange={(value) => onChange({ organizationId: value })}
          />
        </div>
      )}
    </>
  )
}
