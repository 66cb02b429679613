import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { DescriptionField, StyledTextField } from '#renderer/design-system/fields'
import { Section } from '#renderer/design-system/headings'
import { UnsavedChangesDialog } from '#renderer/design-system/screens'
import { SettingsGroup } from '#renderer/design-system/settings'
import { useCurrentOrganization } from '#renderer/session'
import { MAX_ORGANIZATION_NAME_LENGTH, type OrganizationMembership } from '#shared/cloud'
import { FirstSection } from '../frame/first-section.ts'
import { OrgPage } from '../frame/org-page.tsx'
import { OrgMemberDetails } from '../members/org-member-details.tsx'
import { OrgResourcesEditor } from './org-resources-editor.tsx'
import { OrgServiceManagedSettings } from './org-service-managed-settings.tsx'
import { useOrgDetailsEditor } from './use-org-details-editor.ts'

const Fields = styled.div`
  display: grid;
  gap: 1rem;
`

const Me = styled(SettingsGroup)`
  padding: 0.875rem 1rem 1rem;
`

const OrgSettingsForm = ({ membership }: { membership: OrganizationMembership }) => {
  const { t } = useTranslation()
  const { organization, isAdmin } = membership
  const { edited, isNameMissing, change, discard, save, ...editor } = useOrgDetailsEditor(organization)
  // Whoever stops being an admin in the middle of it can't save any more, and needn't be asked.
  const hasChanges = isAdmin && editor.hasChanges
  return (
    <OrgPage
      title={t('common:organization.settings.title')}
      stickyFooter={{
        hasChanges: hasChanges && !isNameMissing,
        onSave: () => void save().catch(console.error),
        buttonText: t('common:save'),
      }}
    >
      {isAdmin && (
        <>
          <FirstSection title={t('common:organization.settings.general.title')}>
            <Fields>
              <StyledTextField
                fullWidth
                label={t('common:organization.orgName')}
                placeholder="-"
                maxLength={MAX_ORGANIZATION_NAME_LENGTH}
                value={edited.name}
                error={isNameMissing}
                helperText={isNameMissing && t('common:organization.settings.general.nameMissing')}
                onChange={({ target }) => change({ name: target.value })}
              />
              <DescriptionField
                value={edited.description ?? ''}
                onUpdate={(_, description) => change({ description })}
              />
            </Fields>
          </FirstSection>
          <Section
            title={t('common:organization.settings.resources.edit')}
            description={t('common:organization.settings.resources.description')}
          >
            <OrgResourcesEditor
              value={edited.customResourcesMarkdown ?? ''}
              onUpdate={(customResourcesMarkdown) => change({ customResourcesMarkdown })}
            />
          </Section>
        </>
      )}
      <Section title={t('common:organization.member.aboutMe')}>
        <Me>
          <OrgMemberDetails member={membership} />
        </Me>
      </Section>
      {isAdmin && <OrgServiceManagedSettings organization={organization} />}
      <UnsavedChangesDialog hasChanges={hasChanges} setHasChanges={discard} onSave={save} />
    </OrgPage>
  )
}

/** What an organization is called and says of itself; for most members only what they may do. */
export const OrgSettingsPage = () => {
  const { membership } = useCurrentOrganization()
  return membership && <OrgSettingsForm key={membership.id} membership={membership} />
}
