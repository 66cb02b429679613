import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { HeaderSectionWrap, HeaderWrap } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { LabelMedium } from '#renderer/design-system/type'
import type { IconName } from '#shared/theme'

const Row = styled.li`
  display: grid;
  gap: 0.625rem;
  padding: 0.875rem 0.75rem 1rem 1rem;
`

const Header = styled(HeaderWrap)`
  min-height: 2.5rem;
`

const Who = styled(HeaderSectionWrap)`
  flex: 1 1 12rem;

  & > svg {
    flex-shrink: 0;
  }
`

const Actions = styled(HeaderSectionWrap)`
  flex-wrap: wrap;
`

const Address = styled(LabelMedium)`
  margin: 0;
  font-size: 0.9375rem;
  font-weight: 600;
`

interface PersonRowProps {
  icon: IconName
  email: string
  /** What can be done with the person, at the end of the first line. */
  actions: ReactNode
  children: ReactNode
}

/** Somebody in a list, with what they may do below. */
export const PersonRow = ({ icon, email, actions, children }: PersonRowProps) => (
  <Row>
    <Header>
      <Who>
        <Icon name={icon} size={1.375} />
        <Address as="h3">{email}</Address>
      </Who>
      <Actions>{actions}</Actions>
    </Header>
    {children}
  </Row>
)
