import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { editorRoute, useEditProfileStore } from '#renderer/controls/profile-editor'
import { EasyButton } from '#renderer/design-system/buttons'
import { Menu, MenuItem, MenuPopover } from '#renderer/design-system/kit'
import { CopyProfileDialog } from './copy-profile-dialog.tsx'
import { DeleteProfileDialog } from './delete-profile-dialog.tsx'

type Dialog = 'copy' | 'delete'

interface ProfileOptionsPopoverProps {
  /** The profile can only be looked at. */
  disabled?: boolean
}

/** Opens what there is for a saved profile beside its controls. */
export const ProfileOptionsPopover = ({ disabled = false }: ProfileOptionsPopoverProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const id = useEditProfileStore((state) => state.id)
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [dialog, setDialog] = useState<Dialog | null>(null)
  const text = (name: string) => t(`common:profileOptions.${name}`)
  const go = (page: string) => () => void navigate(`${editorRoute(id)}/advanced${page}`)
  // The dialog gives the focus back to where it was when it opened.
  const ask = (next: Dialog) => () => {
    button.current?.focus()
    setDialog(next)
  }
  return (
    <>
      <EasyButton
        ref={button}
        endIcon="expandArrow"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {text('title')}
      </EasyButton>
      <MenuPopover triggerRef={button} isOpen={isOpen} onOpenChange={setIsOpen} placement="bottom end">
        <Menu aria-label={text('title')} autoFocus="first" onClose={() => setIsOpen(false)}>
          <MenuItem onAction={go('')}>{t('common:profileEditor.advanced.view')}</MenuItem>
          <MenuItem onAction={go('/summary')} isDisabled={disabled}>
            {text('summary')}
          </MenuItem>
          <MenuItem onAction={ask('copy')} isDisabled={disabled}>
            {text('copy.action')}
          </MenuItem>
          <MenuItem onAction={go('/share')} isDisabled={disabled}>
            {t('common:profileSharing.title')}
          </MenuItem>
          <MenuItem onAction={ask('delete')} isDisabled={disabled}>
            {text('delete.action')}
          </MenuItem>
        </Menu>
      </MenuPopover>
      <CopyProfileDialog isOpen={dialog === 'copy'} onClose={() => setDialog(null)} />
      <DeleteProfileDialog isOpen={dialog === 'delete'} onClose={() => setDialog(null)} />
    </>
  )
}
