import type { ComponentProps, ReactNode } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon, type IconName } from '../icons/index.ts'

type Tone = 'calm' | 'warning' | 'error'

const roles = { calm: 'accent', warning: 'warning', error: 'error' } as const

const Box = styled.div<{ $tone: Tone }>`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem 0.75rem;
  padding: 0.625rem 0.75rem;
  border-radius: ${borderRadius.card};
  ${({ theme, $tone }) => {
    const role = theme.banner[roles[$tone]]
    return css`
      border: 1px solid ${role.border};
      background: ${role.background};
      color: ${role.text};
    `
  }}
  font-size: 0.8125rem;
  line-height: 1.45;
`

const Line = styled.div<{ $tone: Tone }>`
  display: flex;
  flex: 1 1 14rem;
  gap: 0.625rem;
  min-width: 0;
  overflow-wrap: break-word;
  text-wrap: pretty;

  & > :first-child {
    flex-shrink: 0;
    margin-block-start: 0.0625rem;
    color: ${({ theme, $tone }) => theme.banner[roles[$tone]].icon};
  }
`

const Title = styled.strong`
  display: block;
  font-weight: 600;
`

interface NoteProps extends Omit<ComponentProps<'div'>, 'title'> {
  icon?: IconName
  tone?: Tone
  title?: string
  /** A control that does something about it. */
  end?: ReactNode
}

/** A sentence that should be seen, with what can be done about it. */
export const Note = ({
  icon = 'warningTriangle',
  tone = 'calm',
  title,
  end,
  children,
  ...rest
}: NoteProps) => (
  <Box role="status" {...rest} $tone={tone}>
    <Line $tone={tone}>
      <Icon name={icon} size={1.0625} />
      <div>
        {title && <Title>{title}</Title>}
        {children}
      </div>
    </Line>
    {end}
  </Box>
)
