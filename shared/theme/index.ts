export { color, translucentColor } from './colors.ts'
export { borderRadius, /** @public */ boxShadow, transition } from './shapes.ts'
export { typographyLineHeight, typographySize } from './typography.ts'
