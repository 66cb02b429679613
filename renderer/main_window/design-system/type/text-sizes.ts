import { css } from 'styled-components'

/** Steps that set the text size alone, for parts that keep the rest of their look. */
export const TextSize70 = css`
  font-size: 0.7rem;
`
export const TextSize80 = css`
  font-size: 0.8rem;
`
export const TextSize85 = css`
  font-size: 0.85rem;
`
export const TextSize90 = css`
  font-size: 0.9rem;
`
export const TextSize100 = css`
  font-size: 1rem;
`
export const TextSize200 = css`
  font-size: 1.125rem;
`
export const TextSize300 = css`
  font-size: 1.25rem;
`
export const TextSize400 = css`
  font-size: 1.5rem;
`
