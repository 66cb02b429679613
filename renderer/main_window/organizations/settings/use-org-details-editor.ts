import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useOrganizationStore } from '#renderer/session'
import type { Organization } from '#shared/cloud'

type Edits = Partial<Pick<Organization, 'name' | 'description' | 'customResourcesMarkdown'>>

/** Changes an organization's details. What others change meanwhile stays, unless it is edited here. */
export const useOrgDetailsEditor = (organization: Organization) => {
  const { t } = useTranslation()
  const { showSuccess, showError } = useAlertsStore()
  const updateOrganization = useOrganizationStore((state) => state.updateOrganization)
  const [edits, setEdits] = useState<Edits>({})
  const edited = { ...organization, ...edits }
  const isNameMissing = edited.name.trim() === ''
  const refuse = (why: string): never => {
    showError(why)
    throw new Error(why)
  }
  /** Fails when nothing is saved, once the person knows why. */
  const save = async () => {
    if (isNameMissing) refuse(t('common:organization.settings.general.nameMissing'))
    const { resultType } = await updateOrganization(organization.id, edited)
    if (resultType !== 'Ok') refuse(t('common:saveError'))
    // What was written since isn't saved yet.
    setEdits((now) => (now === edits ? {} : now))
    showSuccess(t('common:saved'))
  }
  return {
    edited,
    isNameMissing,
    hasChanges: Object.keys(edits).length > 0,
    change: (changes: Edits) => setEdits((before) => ({ ...before, ...changes })),
    discard: () => setEdits({}),
    save,
  }
}
