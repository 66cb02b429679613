import { styled } from 'styled-components'
import { CardStyle } from '../cards/index.ts'
import { withAlpha } from '../theme/with-alpha.ts'
import { SubtitleText } from '../type/index.ts'

/*
 * Tables of two columns: what triggers something on the left, what follows on the right. Their rows are
 * grids, which would cost them their meaning for screen readers: each piece states its role.
 */

export const ListingCard = styled(CardStyle)`
  display: flex;
  flex-direction: column;
  align-items: center;
  width: calc(100% - 2rem);
  max-width: 50rem;
  margin-inline: 1rem;
  padding: 2.5rem;
  background: ${({ theme }) => theme.color.card};
`

export const Table = styled.table.attrs({ role: 'table' })`
  width: 100%;
  border-collapse: collapse;
`

export const ActionWrapper = styled.tr.attrs({ role: 'row' })`
  display: grid;
  grid-template-columns: auto auto;
  justify-content: space-between;
  gap: 1rem;
  width: 100%;
  padding-block: 1rem;

  &:not(:only-child, :last-child) {
    border-bottom: 1px solid ${({ theme }) => withAlpha(theme.color.text, 0x20 / 0xff)};
  }
`

export const Content = styled.td.attrs<{ as?: 'td' | 'th' }>(({ as }) => ({
  role: as === 'th' ? 'columnheader' : 'cell',
}))`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-width: 0;
  padding: 0;
  overflow-wrap: anywhere;

  &:nth-child(odd) {
    grid-column: 1;
    justify-content: flex-start;
    text-align: start;
  }

  &:nth-child(even) {
    grid-column: 2;
    justify-content: flex-end;
    text-align: end;
  }
`

export const TableHeading = styled(SubtitleText)`
  text-align: inherit;
`

/** Says that there is nothing, across both columns. */
export const EmptyContent = styled.p`
  grid-column: 1 / -1;
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-style: italic;
  font-weight: 300;
  text-align: center;
`

export const List = styled.ul`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
  margin: 0;
  padding: 0;
  list-style: none;
`

export const ColumnList = styled.ul`
  display: flex;
  flex-direction: column;
  margin: 0;
  padding: 0;
  list-style: none;
`

export const MacroWrap = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 1rem;
  width: calc(100% - 2rem);
  margin: 1rem;
`
