import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { TinyValue } from '../tiny/index.ts'
import { BodyMedium, BodySmall, TextSize90 } from '../type/index.ts'
import { BeginAtTitle } from './begin-at-title.tsx'
import { CloseCross } from './close-cross.tsx'
import type { ConfirmDialogProps } from './confirm-dialog.tsx'
import { DialogActions } from './dialog-actions.tsx'
import {
  DialogTitleRow,
  DialogTitleWrap,
  DisplayDialogTitle,
  StyledDialogContent,
  StyledDialogTag,
  ThemedDialog,
} from './dialog-styles.ts'

const Picture = styled.div`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 3rem;
  height: 3rem;
  border-radius: ${borderRadius.frame};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.accent};
  overflow: hidden;

  img,
  svg {
    width: 100%;
    height: 100%;
    object-fit: cover;
  }
`

const Texts = styled.div`
  display: grid;
  flex: 1 1 0;
  gap: 0.125rem;
  min-width: 0;
`

const Subtitle = styled(BodyMedium)`
  color: ${({ theme }) => theme.color.textBody};
  ${TextSize90}
`

/** The cross stays in the corner; what stands beside it may remove something, and keeps away. */
const TitleWrap = styled(DialogTitleWrap)`
  flex-wrap: wrap;
`

const HeaderActions = styled.div`
  display: flex;
  flex-shrink: 0;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem;
  max-width: 100%;
  margin-inline-end: 0.75rem;

  @media (max-width: 600px) {
    flex-basis: 100%;
    order: 1;
  }
`

const Notice = styled.div`
  margin-bottom: 1rem;
`

const Description = styled(BodySmall)`
  color: ${({ theme }) => theme.color.textBody};
  font-weight: 300;
  white-space: pre-line;

  &:not(:last-child) {
    margin-bottom: 1rem;
  }
`

interface RichDialogProps extends Omit<ConfirmDialogProps, 'disabled'> {
  /** After the title, in the same row. */
  titleAdornment?: ReactNode
  subtitle?: ReactNode
  image?: ReactNode
  /** Before the close button. */
  headerActions?: ReactNode
  headerActionsLabel?: string
  /** Above the description. */
  notice?: ReactNode
  confirmDisabled?: boolean
  /** In the place of the confirm button's icon. */
  confirmStartComponent?: ReactNode
  /** Shown beside the buttons, and only with them. */
  error?: string
}

/** A dialog about one thing of a catalogue or account: its picture, name and actions on top. */
export const RichDialog = ({
  title,
  titleAdornment,
  subtitle,
  image,
  headerActions,
  headerActionsLabel,
  notice,
  description,
  children,
  onClose,
  dialogTag,
  confirmDisabled,
  confirmStartComponent,
  error,
  onConfirm,
  confirmButtonText,
  confirmIcon,
  onCancel,
  cancelButtonText,
  cancelIcon,
  cancelDisabled,
  isDestructive,
  ...rest
}: RichDialogProps) => {
  const { t } = useTranslation()
  const id = useId()
  const titleId = `dialog-title-${id}`
  const subtitleId = `dialog-subtitle-${id}`
  const descriptionId = `dialog-description-${id}`
  const describedBy = [subtitle && subtitleId, description && descriptionId].filter(Boolean).join(' ')
  return (
    <ThemedDialog
      aria-labelledby={titleId}
      aria-describedby={describedBy || undefined}
      {...rest}
      onClose={onClose}
    >
      <TitleWrap>
        {image && <Picture>{image}</Picture>}
        <Texts>
          <DialogTitleRow>
            {dialogTag && <StyledDialogTag label={dialogTag} />}
            <DisplayDialogTitle id={titleId}>{title}</DisplayDialogTitle>
            {titleAdornment}
          </DialogTitleRow>
          {subtitle && <Subtitle id={subtitleId}>{subtitle}</Subtitle>}
        </Texts>
        {headerActions && (
          <HeaderActions {...(headerActionsLabel && { role: 'group', 'aria-label': headerActionsLabel })}>
            {headerActions}
          </HeaderActions>
        )}
        {onClose && (
          <CloseCross
            choices={{ onConfirm, confirmButtonText, onCancel, cancelButtonText }}
            variant="text"
            tooltip={t('common:close')}
            tooltipPlacement="bottom"
            onClose={onClose}
          />
        )}
      </TitleWrap>
      {(notice || description || children) && (
        <StyledDialogContent>
          {notice && <Notice>{notice}</Notice>}
          {description && <Description id={descriptionId}>{description}</Description>}
          {children}
        </StyledDialogContent>
      )}
      {(onConfirm || onCancel) && (
        <DialogActions
          onConfirm={onConfirm}
          confirmButtonText={confirmButtonText}
          confirmIcon={confirmIcon}
          confirmDisabled={confirmDisabled}
          confirmStartComponent={confirmStartComponent}
          onCancel={onCancel}
          cancelButtonText={cancelButtonText}
          cancelIcon={cancelIcon}
          cancelDisabled={cancelDisabled}
          isDestructive={isDestructive}
        >
          {error && <TinyValue title={error} variant="error" role="alert" />}
        </DialogActions>
      )}
      <BeginAtTitle titleId={titleId} />
    </ThemedDialog>
  )
}
