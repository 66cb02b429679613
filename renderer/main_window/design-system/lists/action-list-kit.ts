import { css, type DefaultTheme, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Checkbox } from '../fields/index.ts'
import { Icon } from '../icons/index.ts'
import { withAlpha } from '../theme/with-alpha.ts'
import { MixinTruncate } from '../type/index.ts'
import { keepFocusBeside } from './keep-focus.ts'

/** The card of a list, its rows, and what stands in them. */

export const MixinRowTruncate = MixinTruncate

const dividerOf = (theme: DefaultTheme) => `1px solid ${withAlpha(theme.color.border, 0x60 / 0xff)}`

/** A line between rows that follow each other. */
export const MixinAdjacentRowDivider = (theme: DefaultTheme) => css`
  & + & {
    border-top: ${dividerOf(theme)};
  }
`

/** The same line, above every row but the first among its siblings. */
export const MixinPositionalRowDivider = (theme: DefaultTheme) => css`
  &:not(:first-of-type) {
    border-top: ${dividerOf(theme)};
  }
`

export const ActionListCard = styled.div.attrs({ onClickCapture: keepFocusBeside })`
  display: flex;
  flex-direction: column;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.choice};
  background: ${({ theme }) => theme.color.background};
  overflow: hidden;
`

export const ActionListRow = styled.div`
  display: flex;
  align-items: center;
  gap: 0.625rem;
  padding: 0.5rem 0.75rem;
`

/** For rows with a second line. */
export const ActionListRowBody = styled(ActionListRow)`
  align-items: flex-start;
  padding-block: 0.625rem;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  @media (prefers-reduced-motion: no-preference) {
    transition: background-color 0.15s;
  }
`

export const RowCheckbox = styled(Checkbox)`
  width: 1.125rem;
  height: 1.125rem;
`

export const RowMain = styled.div`
  display: flex;
  flex: 1;
  align-items: flex-start;
  gap: 0.625rem;
  min-width: 0;
  cursor: pointer;
`

/** Stands on the line of the title. */
export const RowIcon = styled(Icon)`
  margin-top: 0.0625rem;
`

export const RowText = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  gap: 0.2rem;
  min-width: 0;
`

export const RowTitleLine = styled.div`
  display: flex;
  align-items: center;
  gap: 0.4rem;
  min-width: 0;
`

export const RowTitle = styled.span`
  color: ${({ theme }) => theme.color.text};
  font-size: 0.8125rem;
  font-weight: 600;
  line-height: 1.4;
  ${MixinRowTruncate}
`

export const RowMetaLine = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.25rem 0.75rem;
`

export const RowActions = styled.div`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  gap: 0.125rem;
`
