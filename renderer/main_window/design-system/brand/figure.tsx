/** A voice that rises into a person: the wave is an N, the dot above it a head. Drawn on 500 x 500. */
export const Figure = ({ fill }: { fill: string }) => (
  <>
    <path
      d="M124 402V250C124 118 250 130 250 250S376 382 376 250V214"
      fill="none"
      stroke={fill}
      strokeWidth="82"
      strokeLinecap="round"
    />
    <circle cx="376" cy="92" r="50" fill={fill} />
  </>
)
