import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { focusRing } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'

const Row = styled.div`
  display: flex;
  justify-content: center;
  gap: 0.25rem;
  padding-block: 0.75rem;
`

/** Large enough to be hit with head or eyes. */
const Star = styled.label`
  position: relative;
  display: grid;
  flex: 0 1 3.25rem;
  place-items: center;
  height: 3.25rem;
  border-radius: ${borderRadius.md};
  color: ${({ theme }) => theme.color.warning};
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:has(:focus-visible) {
    ${focusRing}
  }

  &:has(:disabled) {
    opacity: 0.55;
    cursor: default;
  }

  input {
    position: absolute;
    inset: 0;
    width: 100%;
    height: 100%;
    margin: 0;
    opacity: 0;
    cursor: inherit;
  }
`

interface RatingInputProps {
  /** From 1 to 5; 0 as long as none are chosen. */
  rating: number
  disabled?: boolean
  onRatingChange(rating: number): void
}

/** Stars to choose from. Choosing the same again takes the choice back. */
export const RatingInput = ({ rating, disabled = false, onRatingChange }: RatingInputProps) => {
  const { t } = useTranslation()
  const name = useId()
  return (
    <Row role="radiogroup" aria-label={t('common:rating.review.yourRating')}>
      {[1, 2, 3, 4, 5].map((value) => (
        <Star key={value}>
          <input
            type="radio"
            name={name}
            aria-label={t('common:rating.review.stars', { count: value })}
            checked={value === rating}
            disabled={disabled}
            onChange={() => onRatingChange(value)}
            onClick={() => value === rating && onRatingChange(0)}
          />
          <Icon name="star" size={2} weight={value <= rating ? 'fill' : 'regular'} />
        </Star>
      ))}
    </Row>
  )
}
