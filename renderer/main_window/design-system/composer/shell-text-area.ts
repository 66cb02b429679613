import { styled } from 'styled-components'

/** What is written in a composer. The frame around it shows the focus for all of it. It grows with its text. */
export const ShellTextArea = styled.textarea`
  width: 100%;
  min-height: 2.5rem;
  max-height: 7.75rem;
  field-sizing: content;
  padding: 0.125rem 0.25rem;
  border: 0;
  outline: none;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 1rem;
  line-height: 1.5;
  resize: none;

  &::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    font-size: 0.75rem;
    font-weight: 400;
    line-height: 1.25rem;
    opacity: 1;
  }
`
