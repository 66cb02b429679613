/** What the assistant can do on this computer, and what other programs may ask of it. */
export * from './built-in-tools.ts'
export * from './model-selector.ts'
export * from './run-request.ts'
export * from './server-state.ts'
export * from './tool-policy.ts'
