import { styled } from 'styled-components'
import { borderRadius, color } from '#shared/theme'
import { withAlpha } from '../theme/with-alpha.ts'

const Dots = styled.span`
  display: flex;
  justify-content: center;
  gap: 0.5rem;
`

const Dot = styled.span<{ $current: boolean }>`
  width: 0.5rem;
  height: 0.5rem;
  border-radius: ${borderRadius.round};
  background: ${({ $current }) => ($current ? color.tertiary : withAlpha(color.tertiary, 0x80 / 0xff))};

  @media (prefers-reduced-motion: no-preference) {
    transition: background-color 0.2s ease-in-out;
  }
`

interface StepDotsProps {
  /** One dot for each. */
  options: readonly unknown[]
  activeIndex: number
}

/** Shows how far somebody has come; the step itself says which one it is. */
export const StepDots = ({ options, activeIndex }: StepDotsProps) => (
  <Dots aria-hidden="true">
    {options.map((_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
      <Dot key={index} $current={index === activeIndex} />
    ))}
  </Dots>
)
