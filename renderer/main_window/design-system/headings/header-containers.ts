import { Link } from 'react-router'
import { styled } from 'styled-components'
import { MixinFocusVisible } from '../base/mixins.ts'
import { LightSmall } from '../type/index.ts'

/** The texts of a header; they keep most of the row. */
export const HeaderTextWrap = styled.div`
  display: flex;
  flex: 1 1 60%;
  flex-direction: column;
  align-self: flex-end;
  min-width: 60%;
  overflow-wrap: break-word;
`

/** What can be done, at the end of a header. */
export const HeaderChildWrap = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

export const HeadingDescription = styled(LightSmall)`
  max-width: 50rem;
`

export const HeaderContainer = styled.header`
  display: flex;
  align-items: center;
  justify-content: space-between;
  width: 100%;
  border-bottom: 1px solid ${({ theme }) => theme.color.sidebarDivider};
`

export const HomeLink = styled(Link)`
  display: inline-flex;
  align-items: center;
  height: 2.625rem;
  color: ${({ theme }) => theme.color.text};
  ${MixinFocusVisible}
`

export const ButtonContainer = styled.div`
  display: flex;
  align-items: center;
  gap: 1rem;
`

/** An entry with its icon and name at one end, and its actions at the other. */
export const HeaderWrap = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem;
`

/** One of the two ends of a header. */
export const HeaderSectionWrap = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-width: 0;
  overflow-wrap: anywhere;
`
