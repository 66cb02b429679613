export const borderRadius = {
  micro: '0.125rem',
  sm: '0.25rem',
  md: '0.5rem',
  card: '0.625rem',
  pill: '62.5rem',
  round: '50%',
  chat: '1rem',
} as const

/** @public */
export const boxShadow = {
  hover: '0 0.125rem 0.25rem rgba(10, 46, 69, 0.08), 0 0.5rem 1.5rem rgba(10, 46, 69, 0.12)',
} as const

export const transition = {
  default: '160ms cubic-bezier(0.2, 0, 0, 1)',
} as const
