import { styled } from 'styled-components'
import { DisplaySmall } from '../type/index.ts'

/** Around one labelled input. */
export const InputContainer = styled.div`
  padding: 16px;
`

export const InlineInputRow = styled.div`
  display: flex;
  align-items: flex-end;
  gap: 0.25rem;
  margin-block: 1rem;

  & > :not(button) {
    flex: 1;
    min-width: 0;
  }
`

export const FormGroup = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

/** The value of a slider, large above it. */
export const SliderPercentage = styled(DisplaySmall)`
  margin-bottom: 16px;
  text-align: center;
`

export const Align = styled.div`
  width: 100%;
  margin-block: 1rem;
`

export const Center = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.5rem;

  label {
    align-self: flex-start;
  }
`
