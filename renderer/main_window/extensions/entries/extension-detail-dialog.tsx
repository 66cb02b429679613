import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { RichDialog } from '#renderer/design-system/dialogs'
import { Icon } from '#renderer/design-system/icons'
import { type ExtensionType, ExtensionTypeBadge, extensionTypeVisuals } from './extension-type-badge.tsx'

const Tags = styled.span`
  display: inline-flex;
  flex-wrap: wrap;
  gap: 0.25rem;
`

const Body = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
`

const Part = styled.section`
  min-width: 0;
`

const PartHeader = styled.header`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem 1rem;
  margin-bottom: 0.5rem;
`

const PartTitle = styled.h3`
  margin: 0;
  font-size: 0.9375rem;
  font-weight: 600;
`

interface DetailSectionProps {
  title: string
  /** What can be done with it, at the end of its heading. */
  end?: ReactNode
  children: ReactNode
}

/** A titled part of the dialog. */
export const DetailSection = ({ title, end, children }: DetailSectionProps) => {
  const id = useId()
  return (
    <Part aria-labelledby={id}>
      <PartHeader>
        <PartTitle id={id}>{title}</PartTitle>
        {end}
      </PartHeader>
      {children}
    </Part>
  )
}

interface ExtensionDetailDialogProps {
  type: ExtensionType
  title: string
  /** Beside the one that names the type. */
  tags?: ReactNode
  /** Short facts in one line, such as who it comes from. */
  facts: readonly string[]
  description?: string
  headerActions: ReactNode
  headerActionsLabel: string
  children: ReactNode
  onClose(): void
}

/** One skill or connector, with everything about it. */
export const ExtensionDetailDialog = ({
  type,
  tags,
  facts,
  children,
  onClose,
  ...rest
}: ExtensionDetailDialogProps) => {
  const { t } = useTranslation()
  return (
    <RichDialog
      {...rest}
      open
      fullWidth
      maxWidth="md"
      image={<Icon name={extensionTypeVisuals[type].icon} size={30} />}
      titleAdornment={
        <Tags>
          <ExtensionTypeBadge type={type} />
          {tags}
        </Tags>
      }
      subtitle={facts.join(' · ')}
      confirmButtonText={t('common:close')}
      onConfirm={onClose}
      onClose={onClose}
    >
      <Body>{children}</Body>
    </RichDialog>
  )
}
