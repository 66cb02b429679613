export const borderRadius = {
  micro: '0.125rem',
  sm: '0.25rem',
  /** The corners of the panel that touch the edge of the screen. */
  panelEdge: '0.3125rem',
  /** Buttons and fields, and the small cards and banners that they stand in. */
  md: '0.375rem',
  /** Dialogs, menus, pictures. */
  frame: '0.5rem',
  card: '0.625rem',
  /** Large choices, and lists with a frame. */
  choice: '0.75rem',
  pill: '62.5rem',
  round: '50%',
  chat: '1rem',
} as const

/** How far the panel's shadow reaches, which its window has to leave room for. */
export const panelShadowRoom = '0.75rem'

export const boxShadow = {
  hover: '0 0.125rem 0.25rem rgba(10, 46, 69, 0.08), 0 0.5rem 1.5rem rgba(10, 46, 69, 0.12)',
  /** The panel, which may stand on any ground. */
  panel: `0 0 ${panelShadowRoom} rgba(5, 19, 33, 0.28)`,
  /** Dialogs and toasts, which stand above everything. */
  overlay: '0 0.25rem 0.5rem rgba(5, 19, 33, 0.1), 0 1.25rem 3.5rem rgba(5, 19, 33, 0.24)',
} as const

export const transition = {
  default: '160ms cubic-bezier(0.2, 0, 0, 1)',
} as const
