import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FieldName } from '#renderer/design-system/fields'
import { Icon } from '#renderer/design-system/icons'
import type { InterestId } from '#shared/devices'
import { borderRadius } from '#shared/theme'
import { INTERESTS } from './interests.ts'

const Group = styled.div.attrs({ role: 'group' })``

const Choices = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const Toggle = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  min-height: 2.5rem;
  padding: 0.25rem 0.875rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.875rem;
  text-align: start;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }

  &[aria-pressed='true'] {
    border-color: ${({ theme }) => theme.color.accent};
    background: ${({ theme }) => theme.color.accentCard};
    color: ${({ theme }) => theme.color.text};
    font-weight: 500;
  }
`

interface InterestsFilterProps {
  selectedInterestType: InterestId | null
  /** Gets null when the chosen one is pressed again. */
  handleInterestChange(interest: InterestId | null): void
}

/** Shows only what serves one interest. */
export const InterestsFilter = ({ selectedInterestType, handleInterestChange }: InterestsFilterProps) => {
  const { t } = useTranslation()
  const id = useId()
  return (
    <Group aria-labelledby={id}>
      <FieldName as="span" id={id}>
        {t('usecases:interests.filter')}
      </FieldName>
      <Choices>
        {INTERESTS.map((interest) => {
          const isChosen = interest.id === selectedInterestType
          return (
            <Toggle
              key={interest.id}
              type="button"
              aria-pressed={isChosen}
              onClick={() => handleInterestChange(isChosen ? null : interest.id)}
            >
              {isChosen && <Icon name="check" size={1} />}
              {t(interest.labelKey)}
            </Toggle>
          )
        })}
      </Choices>
    </Group>
  )
}
