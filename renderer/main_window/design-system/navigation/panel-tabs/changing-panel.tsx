import { type ComponentProps, type ReactNode, useState } from 'react'
import { css, keyframes, styled } from 'styled-components'
import { useReducedMotion } from '../../hooks/index.ts'

const comeIn = keyframes`
  from {
    opacity: 0;
    transform: translateY(0.5rem);
  }
`
const goAway = keyframes`
  to {
    opacity: 0;
    transform: translateY(0.5rem);
  }
`

export const Panel = styled.div`
  position: relative;
  overflow: clip;
  /* Room for the focus rings of what stands at the edge. */
  overflow-clip-margin: 0.375rem;

  &:not(:empty) {
    margin-top: 0.75rem;
  }
`

const Content = styled.div<{ $motion: 'none' | 'in' | 'out' }>`
  @media (prefers-reduced-motion: no-preference) {
    animation: 0.2s cubic-bezier(0.4, 0, 0.2, 1) both;
    animation-name: ${({ $motion }) => ({ none: 'none', in: comeIn, out: goAway })[$motion]};
  }

  ${({ $motion }) =>
    $motion === 'out' &&
    css`
      position: absolute;
      inset: 0 0 auto;
      pointer-events: none;
    `}
`

interface ChangingPanelProps extends Omit<ComponentProps<'div'>, 'children'> {
  contents: Readonly<Record<string, ReactNode>>
  /** The one that is shown, if any. */
  current: string | false
}

/** Shows one of several contents; another one comes in while the last goes away. */
export const ChangingPanel = ({ contents, current, ...rest }: ChangingPanelProps) => {
  const isReduced = useReducedMotion()
  const [{ shown, leaving, hasChanged }, setChange] = useState<{
    shown: string | false
    leaving: string | false
    hasChanged: boolean
  }>({ shown: current, leaving: false, hasChanged: false })
  if (shown !== current) setChange({ shown: current, leaving: shown, hasChanged: true })

  const content = (id: string | false, motion: 'none' | 'in' | 'out') =>
    id !== false && (
      <Content
        key={id}
        $motion={motion}
        inert={motion === 'out'}
        onAnimationEnd={({ target, currentTarget }) => {
          if (motion === 'out' && target === currentTarget)
            setChange((change) => ({ ...change, leaving: false }))
        }}
      >
        {contents[id]}
      </Content>
    )
  return (
    <Panel {...rest}>
      {leaving !== current && !isReduced && content(leaving, 'out')}
      {content(current, hasChanged ? 'in' : 'none')}
    </Panel>
  )
}
