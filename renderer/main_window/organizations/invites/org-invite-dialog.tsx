import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { onEnter } from '#renderer/design-system/composer'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { StyledTextField } from '#renderer/design-system/fields'
import { Section } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { useOrganizationStore } from '#renderer/session'
import { type OrganizationInviteRequest, type OrganizationMembership, roleWithAll } from '#shared/cloud'
import { OrgRoleSwitches } from '../roles/org-role-switches.tsx'

const emptyForm: OrganizationInviteRequest = { email: '', ...roleWithAll(false) }

const Fault = styled.span`
  display: flex;
  align-items: center;
  gap: 0.25rem;
`

interface OrgInviteDialogProps {
  open: boolean
  onClose(): void
  /** Of whoever invites. */
  myRole: OrganizationMembership
}

/** Invites somebody by e-mail. What was written stays until it is sent, also when the dialog is closed. */
export const OrgInviteDialog = ({ open, onClose, myRole }: OrgInviteDialogProps) => {
  const { t } = useTranslation()
  const { showSuccess, showError } = useAlertsStore()
  const { findAddress, createOrganizationInvite } = useOrganizationStore()
  const [form, setForm] = useState(emptyForm)
  const [fault, setFault] = useState<string | null>(null)
  const [isSending, setIsSending] = useState(false)
  const addressField = useRef<HTMLInputElement>(null)
  const { organizationId } = myRole
  const { email } = form

  const faultOf = async (): Promise<string | null> => {
    if (!email) return 'common:organization.invite.emailRequired'
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) return 'common:organization.invite.emailInvalid'
    const found = await findAddress(organizationId, email)
    if (found === 'invited') return 'common:organization.invite.emailExists'
    return found === 'member' ? 'common:organization.member.emailExists' : null
  }
  const send = async () => {
    setIsSending(true)
    const found = await faultOf()
    setFault(found)
    // The field can be far above the button that was pressed.
    if (found) addressField.current?.focus()
    else {
      const { resultType } = await createOrganizationInvite(organizationId, form)
      if (resultType === 'Ok') {
        showSuccess(t('common:organization.invite.send.success', { value: email }))
        setForm(emptyForm)
        onClose()
      } else showError(t('common:organization.invite.send.error', { value: email }))
    }
    setIsSending(false)
  }
  const change = (changes: Partial<OrganizationInviteRequest>) => {
    setForm({ ...form, ...changes })
    setFault(null)
  }
  return (
    <ConfirmDialog
      open={open}
      fullWidth
      maxWidth="md"
      title={t('common:organization.invite.edit')}
      description={t('common:organization.invite.editDescription')}
      confirmButtonText={t('common:organization.invite.send.title')}
      disabled={isSending}
      onConfirm={() => void send()}
      onCancel={onClose}
      onClose={onClose}
    >
      <StyledTextField
        ref={addressField}
        autoFocus
        fullWidth
        type="email"
        label={t('common:organization.invite.email')}
        placeholder="name@example.com"
        value={email}
        error={fault !== null}
        helperText={
          fault && (
            <Fault role="alert">
              <Icon name="warningTriangle" size={0.875} />
              {t(fault)}
            </Fault>
          )
        }
        onChange={({ target }) => change({ email: target.value })}
        onKeyDown={onEnter(() => !isSending && send())}
      />
      <Section title={t('common:organization.role.title')}>
        <OrgRoleSwitches myRole={myRole} role={form} onChange={change} />
      </Section>
    </ConfirmDialog>
  )
}
