import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { StyledTextField } from '#renderer/design-system/fields'
import { useCopyText } from '#renderer/design-system/hooks'

const Link = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: flex-end;
  gap: 0.75rem;
  width: 100%;

  & > :first-child {
    flex: 1 1 20rem;
  }
`

/** A link that was just made. It is on the clipboard already. */
export const CreatedLink = ({ link }: { link: string }) => {
  const { t } = useTranslation()
  const field = useRef<HTMLInputElement>(null)
  const [isCopied, copy] = useCopyText(t('common:profileSharing.copyFailed'))
  useEffect(() => {
    // The button that had the focus is gone.
    field.current?.focus()
    void copy(link)
  }, [copy, link])
  return (
    <Link>
      <StyledTextField
        ref={field}
        label={t('common:profileSharing.link')}
        value={link}
        readOnly
        fullWidth
        onClick={() => void copy(link)}
      />
      <Button startIcon={isCopied ? 'check' : 'duplicate'} onClick={() => void copy(link)}>
        {t('common:profileSharing.copyLink')}
      </Button>
    </Link>
  )
}
