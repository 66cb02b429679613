/** Every text look by name, as a component and as a fragment for use inside other styles. */
export * from './looks.ts'
export * from './text-sizes.ts'
export * from './texts.ts'
export { VisuallyHidden } from './visually-hidden.ts'
