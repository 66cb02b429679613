import { styled } from 'styled-components'
import { MixinTypographyBodySmall } from '../type/index.ts'
import { type FieldSize, fieldFrame } from './field-look.ts'
import { floatingItem, floatingSurface } from './floating.ts'

/**
 * The system's own select, whose list belongs to it: for popovers, which need no second layer above them,
 * and for windows that let the pointer through beside their content.
 */
export const PlainSelect = styled.select<{ $size?: FieldSize }>`
  ${fieldFrame}
  width: 100%;
  font: inherit;
  ${MixinTypographyBodySmall}
  outline: none;
  cursor: pointer;

  &,
  &::picker(select) {
    appearance: base-select;
  }

  &::picker(select) {
    ${floatingSurface}
    margin-block: 0.25rem;
  }

  /* It keeps its shape beside the long names that some devices have. */
  &::picker-icon {
    flex-shrink: 0;
    width: 0.5rem;
    height: 0.5rem;
    margin: 0 0.25rem 0.25rem auto;
    border: solid currentColor;
    border-width: 0 1.5px 1.5px 0;
    content: '';
    transform: rotate(45deg);
  }

  option {
    ${floatingItem}
  }

  option::checkmark {
    order: 1;
    margin-inline-start: auto;
  }

  option:is(:hover, :focus) {
    background: ${({ theme }) => theme.color.cardHover};
  }
`
