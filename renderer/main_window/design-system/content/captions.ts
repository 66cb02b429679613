import { styled } from 'styled-components'
import { BodySmall, MixinTypographyLabelMedium, MixinTypographyTitleXSmall } from '../type/index.ts'

/** The caption of one field. */
export const FieldLabel = styled.label`
  display: block;
  margin: 16px 0 4px;
  ${MixinTypographyTitleXSmall}
  text-align: start;
`

/** The caption of a group of fields. */
export const FieldSetLabel = styled.legend`
  margin: 1rem 0 4px;
  padding: 0;
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyLabelMedium}
  text-align: start;
`

export const ErrorText = styled(BodySmall)`
  color: ${({ theme }) => theme.color.error};
  text-align: center;
`
