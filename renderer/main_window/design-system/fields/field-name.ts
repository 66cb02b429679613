import { styled } from 'styled-components'

/** What a field is called, above it. */
export const FieldName = styled.label`
  display: block;
  width: fit-content;
  margin-bottom: 0.375rem;
  padding: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: ${({ theme }) => theme.component.inputLabel.fontSize};
  font-weight: ${({ theme }) => theme.component.inputLabel.fontWeight};
`
