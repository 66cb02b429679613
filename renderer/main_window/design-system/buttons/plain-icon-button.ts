import { styled } from 'styled-components'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'

/** A button without a frame around an icon or other small content. It fills the height of a title bar. */
export const PlainIconButton = styled.button.attrs(({ type = 'button' }) => ({ type }))`
  display: inline-flex;
  align-items: center;
  justify-content: center;
  min-width: 40px;
  min-height: 32px;
  padding: 0;
  border: 0;
  background: none;
  color: inherit;
  cursor: pointer;
  ${MixinFocusVisible}
  ${MixinLargeTarget}

  &:hover {
    opacity: 0.8;
  }
`
