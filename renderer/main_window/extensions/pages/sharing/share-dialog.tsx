import { isEqual } from 'es-toolkit'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useBegunForm } from '#renderer/begun'
import { RichDialog } from '#renderer/design-system/dialogs'
import { StyledTextField } from '#renderer/design-system/fields'
import { Icon } from '#renderer/design-system/icons'
import { Note } from '#renderer/design-system/notices'
import { UnsavedChangesDialog } from '#renderer/design-system/screens'
import { EXTENSION_TYPE_VISUALS, extensionKinds } from '#renderer/extensions/entries'
import type { ExtensionGovernance } from '#renderer/extensions/governance'
import { type ShareMetadata, titleOf } from '#renderer/extensions/registry'
import { type ExtensionKind, type ExtensionRegistration, registryLimits } from '#shared/cloud'
import { Two } from '../field-parts.tsx'
import { AudienceFields } from './audience-fields.tsx'
import { metadataOf, type ShareForm } from './share-form.ts'
import { InReview, Refused, SharedNow } from './share-notices.tsx'

const Fields = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.25rem;
`

interface ExtensionShareDialogProps
  extends Pick<ExtensionRegistration, 'publicationStatus' | 'lastReviewNotes'>,
    Pick<ExtensionGovernance, 'eligibleOrgs'> {
  kind: ExtensionKind
  extensionName: string
  /** As it was shared before, or as it describes itself. */
  initialMetadata: Partial<ShareMetadata>
  allowPublic: boolean
  /** Others find it now. */
  isShared: boolean
  busy: boolean
  error: string | null
  /** Fails when it could not be shared, which `error` tells then. */
  onPublish(metadata: ShareMetadata): Promise<void>
  onWithdraw(): void
  onClose(): void
}

/** Shares something with an organization, or offers it to everybody. Nobody leaves it with texts that they only wrote. */
export const ExtensionShareDialog = ({
  kind,
  extensionName,
  initialMetadata,
  eligibleOrgs,
  allowPublic,
  isShared,
  busy,
  error,
  publicationStatus,
  lastReviewNotes,
  onPublish,
  onWithdraw,
  onClose,
}: ExtensionShareDialogProps) => {
  const { t } = useTranslation()
  const text = (key: string) => t(`common:extensions.publish.${key}`)
  const isInReview = publicationStatus === 'PendingReview'
  const wasRefused = publicationStatus === 'Rejected' || publicationStatus === 'Removed'
  const [first] = useState<ShareForm>(() => {
    const former = eligibleOrgs.find((one) => one.organizationId === initialMetadata.organizationId)
    const wasForAll = wasRefused || publicationStatus === 'Published'
    const isForAll = eligibleOrgs.length === 0 || (allowPublic && wasForAll)
    return {
      target: isForAll ? 'public' : 'organization',
      organizationId: (former ?? eligibleOrgs[0])?.organizationId ?? '',
      displayName: initialMetadata.displayName || titleOf(extensionName),
      description: initialMetadata.description ?? '',
      shortDescription: initialMetadata.shortDescription ?? '',
      iconUrl: initialMetadata.iconUrl ?? '',
      darkModeIconUrl: initialMetadata.darkModeIconUrl ?? '',
      categories: initialMetadata.categories?.join(', ') ?? '',
      notes: '',
    }
  })
  const [form, setForm] = useBegunForm(`share ${kind} ${extensionName}`, first)
  const isDone = useRef(false)
  const send = async () => {
    await onPublish(metadataOf(form))
    isDone.current = true
  }
  const isPublic = form.target === 'public'
  const sendText = text(isPublic ? (wasRefused ? 'resubmitConfirm' : 'submitConfirm') : 'confirm')
  const change = (part: Partial<ShareForm>) => setForm((now) => ({ ...now, ...part }))
  const field = (name: Exclude<keyof ShareForm, 'target'>, maxLength: number) => ({
    fullWidth: true,
    maxLength,
    value: form[name],
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  })
  const long = { multiline: true, minRows: 2, maxRows: 6 } as const
  const { category, categories, ...limits } = registryLimits

  return (
    <>
      <RichDialog
        open
        fullWidth
        maxWidth="md"
        title={text(`title.${kind}`)}
        subtitle={extensionName}
        image={<Icon name={EXTENSION_TYPE_VISUALS[extensionKinds[kind].type].icon} size={30} />}
        {...(!isInReview && {
          confirmButtonText: sendText,
          confirmDisabled: busy,
          onConfirm: () => void send().then(onClose, (error: unknown) => console.error(error)),
        })}
        cancelButtonText={t(isInReview ? 'common:close' : 'common:cancel')}
        onCancel={onClose}
        onClose={onClose}
      >
        <Fields>
          {wasRefused && <Refused lastReviewNotes={lastReviewNotes} />}
          {isInReview && <InReview busy={busy} onWithdraw={onWithdraw} />}
          {isShared && !isInReview && <SharedNow busy={busy} onWithdraw={onWithdraw} />}
          {!isInReview && (
            <>
              <AudienceFields
                eligibleOrgs={eligibleOrgs}
                allowPublic={allowPublic}
                form={form}
                onChange={change}
              />
              <Two>
                <StyledTextField label={text('displayName')} {...field('displayName', limits.displayName)} />
                <StyledTextField
                  label={t('common:extensions.detail.categories')}
                  helperText={text('categoriesHelp')}
                  {...field('categories', category * categories)}
                />
              </Two>
              <StyledTextField
                label={text('shortDescription')}
                helperText={text('shortDescriptionHelp')}
                {...field('shortDescription', limits.shortDescription)}
              />
              <StyledTextField
                {...long}
                label={t('common:description')}
                {...field('description', limits.description)}
              />
              <Two>
                <StyledTextField
                  label={text('iconUrl')}
                  helperText={text('iconHelp')}
                  {...field('iconUrl', limits.iconUrl)}
                />
                <StyledTextField
                  label={text('darkModeIconUrl')}
                  {...field('darkModeIconUrl', limits.iconUrl)}
                />
              </Two>
              {isPublic && (
                <>
                  <StyledTextField
                    {...long}
                    label={text('notes')}
                    helperText={text('notesHelp')}
                    {...field('notes', limits.notes)}
                  />
                  <Note icon="mail">{text('reviewNote')}</Note>
                </>
              )}
              <Note icon="dataSecure">{text(`secretNote.${kind}`)}</Note>
            </>
          )}
          {error && (
            <Note role="alert" tone="error">
              {error}
            </Note>
          )}
        </Fields>
      </RichDialog>
      <UnsavedChangesDialog
        hasChanges={!isInReview && !isEqual(form, first)}
        setHasChanges={() => {}}
        mayPass={() => isDone.current}
        confirmButtonText={sendText}
        onSave={send}
      />
    </>
  )
}
