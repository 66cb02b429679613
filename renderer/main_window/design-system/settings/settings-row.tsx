import type { ComponentProps, ReactNode } from 'react'
import { css, styled } from 'styled-components'
import { RowChildrenContainer, RowWrapper } from '../rows/index.ts'
import { LabelSmall, LightSmall, LightXSmall } from '../type/index.ts'

const Row = styled(RowWrapper)<{ $thin: boolean }>`
  flex-wrap: wrap;
  gap: 0.5rem 1rem;
  align-items: var(--settings-row-align, stretch);
  padding: 0.75rem;
  ${({ $thin }) =>
    $thin &&
    css`
      align-items: center;
      padding-block: 0;
    `}
`

const Texts = styled.div`
  display: flex;
  flex: 1 1 10rem;
  flex-direction: column;
  justify-content: space-between;
  gap: 0.125rem;
  min-width: 0;
  overflow-wrap: break-word;
`

const Title = styled(LabelSmall)`
  color: ${({ theme }) => theme.color.text};
`

const Description = styled(LightXSmall)`
  margin-top: 0.125rem;
  font-size: 0.8125rem;
  text-wrap: pretty;
`

const Control = styled(RowChildrenContainer)`
  flex-shrink: 0;
  max-width: 100%;
  margin-top: 0;
`

export interface SettingsRowProps extends Omit<ComponentProps<'div'>, 'title'> {
  title: ReactNode
  /** What the control names as its label. */
  titleId?: string
  /** Right after the title, such as the current value. */
  titleSubtext?: ReactNode
  description?: ReactNode
  prefixComponent?: ReactNode
  /** Under the description. */
  suffixComponent?: ReactNode
  /** The control. */
  children?: ReactNode
  /** Under the row, outside its frame. */
  secondaryComponent?: ReactNode
  /** The control takes half of the row, or a row of its own when there is little room. */
  wrap?: boolean
  /** Low, for rows that stand close together. */
  thin?: boolean
}

/** One line of a settings page: what it is about, and the control for it. */
export const SettingsRow = ({
  title,
  titleId,
  titleSubtext,
  description,
  prefixComponent,
  suffixComponent,
  children,
  secondaryComponent,
  wrap = false,
  thin = false,
  ...rest
}: SettingsRowProps) => (
  <>
    <Row {...rest} borderless $thin={thin}>
      {prefixComponent}
      <Texts>
        <div>
          <Title id={titleId}>{title}</Title>
          {titleSubtext && <LightSmall as="span"> {titleSubtext}</LightSmall>}
          {description && <Description>{description}</Description>}
        </div>
        {suffixComponent}
      </Texts>
      {children && <Control $wrap={wrap}>{children}</Control>}
    </Row>
    {secondaryComponent}
  </>
)
