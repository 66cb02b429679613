import { styled } from 'styled-components'
import { MixinFocusVisible } from '../base/mixins.ts'

/** A button without a frame around an icon or other small content. */
export const PlainIconButton = styled.button.attrs(({ type = 'button' }) => ({ type }))`
  display: inline-flex;
  align-items: center;
  justify-content: center;
  min-width: 24px;
  min-height: 24px;
  padding: 0;
  border: 0;
  background: none;
  color: inherit;
  cursor: pointer;
  ${MixinFocusVisible}

  &:hover {
    opacity: 0.8;
  }
`
