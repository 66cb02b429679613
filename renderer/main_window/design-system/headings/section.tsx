import { type ComponentProps, type ReactNode, useId } from 'react'
import { styled } from 'styled-components'
import { BodySmall, TitleXSmall } from '../type/index.ts'

const Frame = styled.section`
  min-width: 0;
  margin-top: 1.75rem;

  &:first-child {
    margin-top: 0.5rem;
  }
`

const Header = styled.header`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem 1rem;
  margin-bottom: 0.75rem;
`

const Texts = styled.div`
  flex: 1 1 14rem;
  min-width: 0;
`

const Title = styled(TitleXSmall).attrs({ as: 'h2' })`
  margin: 0;
  font-size: 1rem;
`

const Description = styled(BodySmall)`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  text-wrap: pretty;
`

interface SectionProps extends Omit<ComponentProps<'section'>, 'title'> {
  title: string
  /** For a field that the title names, too. */
  titleId?: string
  /** One line below the title. */
  description?: ReactNode
  /** What can be done with the whole section, at the end of its heading. */
  end?: ReactNode
}

/** A part of a page: its heading, and what belongs to it. */
export const Section = ({ title, titleId, description, end, children, ...rest }: SectionProps) => {
  const ownId = useId()
  const id = titleId ?? ownId
  return (
    <Frame {...rest} aria-labelledby={id}>
      <Header>
        <Texts>
          <Title id={id}>{title}</Title>
          {description && <Description>{description}</Description>}
        </Texts>
        {end}
      </Header>
      {children}
    </Frame>
  )
}
