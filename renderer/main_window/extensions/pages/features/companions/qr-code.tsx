import { styled } from 'styled-components'
import { encode } from 'uqr'
import { borderRadius } from '#shared/theme'

/** Dark on light in every theme: many phones read nothing else. */
const Picture = styled.svg`
  width: 10rem;
  height: 10rem;
  border-radius: ${borderRadius.sm};
  background: #ffffff;
  forced-color-adjust: none;
`

/** The white edge that readers need, in squares. */
const EDGE = 4

/** An address as a picture that phones open. */
export const QrCode = ({ address, label }: { address: string; label: string }) => {
  const { data, size } = encode(address, { border: EDGE })
  const squares = data.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : [])))
  return (
    <Picture viewBox={`0 0 ${size} ${size}`} role="img" aria-label={label} shapeRendering="crispEdges">
      <path d={squares.join('')} fill="#000000" />
    </Picture>
  )
}
