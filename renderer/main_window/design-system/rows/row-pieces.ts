import { Link } from 'react-router'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'

/** What all rows are made of; the ready-made ones are beside it. */

interface RowWrapperProps {
  /** No line below. */
  borderless?: boolean
}

export const RowWrapper = styled.div.withConfig({
  shouldForwardProp: (name) => name !== 'borderless',
})<RowWrapperProps>`
  display: flex;
  width: 100%;
  ${({ borderless, theme }) => !borderless && `border-bottom: 1px solid ${theme.color.border};`}
`

export const RowWrapperNoBorder = styled.div``

/** Rows that belong together, on one ground with corners; lines part them. */
export const groupFrame = css`
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};

  & > * + * {
    border-top: 1px solid ${({ theme }) => theme.color.border};
  }
`

/** The frame around rows that are entries of a list. */
export const RowList = styled.ul`
  ${groupFrame}
  margin: 0;
  padding: 0;
  list-style: none;
`

/** A list of rows with a frame around it. Two of them under one another are two kinds of things. */
export const RowSheet = styled.div`
  ${groupFrame}

  ${RowWrapper} {
    border-bottom: 0;
  }

  :is(a, button) {
    padding: 0.75rem 1rem;
    background: none;
  }

  /* A ring around the row would lie over its neighbours. */
  :is(a, button):focus-visible {
    outline-offset: -4px !important;
  }
`

export const RowGroupWrapper = styled.div`
  display: flex;
  flex-direction: column;
  padding-inline: 1rem;
`

/** Title, description and whatever belongs to them, one under the other. */
export const RowContent = styled.span`
  display: flex;
  flex: 1;
  flex-direction: column;
  justify-content: center;
  min-width: 0;
  overflow-wrap: anywhere;
`

export const RowChildrenContainer = styled.div<{ $wrap?: boolean }>`
  margin-top: 0.25rem;
  ${({ $wrap }) => $wrap && 'flex-grow: 1;'}
`

export const RowStartIcon = styled(Icon)`
  align-self: center;
  margin-inline-end: 0.4rem;
`

export const RowEndIcon = styled(Icon)`
  display: flex;
  align-items: center;
  align-self: stretch;
  color: ${({ theme }) => theme.color.textBodyLight};
`

const actionRow = css`
  display: flex;
  flex: 1;
  gap: 0.25rem;
  min-width: 0;
  min-height: 2.5rem;
  padding: 0.5rem;
  border: 0;
  background: ${({ theme }) => theme.color.background};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  text-decoration: none;
  ${MixinFocusVisible}

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:is([disabled], [aria-disabled='true']) {
    opacity: 0.6;

    &:hover {
      background: transparent;
    }
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      background-color 0.2s ease-in-out,
      border-color 0.2s ease-in-out;
  }
`

const pressable = css`
  cursor: pointer;

  &:hover {
    color: ${({ theme }) => theme.color.link};
  }

  &:is([disabled], [aria-disabled='true']) {
    cursor: default;

    &:hover {
      color: ${({ theme }) => theme.color.textBody};
    }
  }
`

export const ActionRowBase = styled.div`
  ${actionRow}
`

export const LinkRow = styled.a`
  ${actionRow}
  ${pressable}
`

export const ButtonRow = styled.button.attrs(({ type = 'button' }) => ({ type }))`
  ${actionRow}
  ${pressable}
`

/** Leads to a page of the application, and looks like a card of its own. */
export const InternalLinkRow = styled(Link).attrs({ viewTransition: true })`
  ${actionRow}
  margin-top: 0.5rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.cardHover};

  &:hover {
    background: ${({ theme }) => theme.color.card};
  }
`

export const ButtonRowFlex = styled.div`
  display: flex;
  gap: 0.5rem;
  width: 100%;

  & > * {
    flex: 1 1 0;
  }
`
