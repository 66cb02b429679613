import { styled } from 'styled-components'

const Row = styled.span`
  display: inline-flex;
  align-items: center;
  gap: 0.0625rem;
  color: ${({ theme }) => theme.color.warning};

  svg {
    width: 0.875rem;
    height: 0.875rem;
  }
`

const star = 'M8 1.2l2.1 4.3 4.7.7-3.4 3.3.8 4.7L8 12l-4.2 2.2.8-4.7L1.2 6.2l4.7-.7z'
const halfWidth = { clipPath: 'inset(0 50% 0 0)' }

/** Five stars, filled in half steps. Whoever can't see them needs the number beside them. */
export const Stars = ({ value }: { value: number }) => (
  <Row aria-hidden>
    {[0, 1, 2, 3, 4].map((index) => {
      const filled = Math.round((value - index) * 2) / 2
      return (
        <svg key={index} viewBox="0 0 16 16" aria-hidden="true">
          <path d={star} fill="none" stroke="currentColor" strokeWidth="1.2" />
          {filled > 0 && <path d={star} fill="currentColor" style={filled < 1 ? halfWidth : undefined} />}
        </svg>
      )
    })}
  </Row>
)
