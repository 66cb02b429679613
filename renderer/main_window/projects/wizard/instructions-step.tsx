import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { StyledTextField } from '#renderer/design-system/fields'
import { Line, Muted } from '../parts.ts'
import { areTooLong, countOf, type StepProps } from './draft.ts'

const Count = styled(Muted)<{ $isTooLong: boolean }>`
  ${({ theme, $isTooLong }) => $isTooLong && `color: ${theme.color.error}; font-weight: 600;`}
`

/** What the assistant keeps to in every chat of the project. */
export const InstructionsStep = ({ draft, onChange }: StepProps) => {
  const { t } = useTranslation()
  const countId = useId()
  const { instructions } = draft
  // Cut off, the end of a long text that was pasted would be lost before anybody saw it.
  const isTooLong = areTooLong(instructions)
  // What people wrote stays.
  const insertTemplate = () =>
    onChange({
      instructions: [instructions.trimEnd(), t('common:projects.fields.instructions.template')]
        .filter(Boolean)
        .join('\n'),
    })
  return (
    <div>
      <StyledTextField
        fullWidth
        multiline
        minRows={7}
        label={t('common:projects.fields.instructions.title')}
        placeholder={t('common:projects.fields.instructions.placeholder')}
        error={isTooLong}
        aria-describedby={countId}
        value={instructions}
        onChange={({ target }) => onChange({ instructions: target.value })}
      />
      <Line style={{ justifyContent: 'space-between', marginTop: '0.25rem' }}>
        <EasyButton startIcon="plus" onClick={insertTemplate}>
          {t('common:projects.fields.instructions.insertTemplate')}
        </EasyButton>
        <Count as="span" id={countId} $isTooLong={isTooLong}>
          {countOf(t, instructions)}
        </Count>
      </Line>
    </div>
  )
}
