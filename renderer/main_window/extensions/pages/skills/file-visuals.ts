/** How each kind of a skill's files looks. Scripts stand out: they are what can do something. */
export const fileVisuals = {
  script: { icon: 'code', variant: 'accent_2' },
  reference: { icon: 'fileText', variant: 'primary' },
  asset: { icon: 'files', variant: 'primary' },
} as const
