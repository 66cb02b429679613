/** What the assistant can do on this computer, what organizations forbid it, and what other programs may ask of it. */
export * from './block-rules.ts'
export * from './built-in-tools.ts'
export * from './model-selector.ts'
export * from './run-request.ts'
export * from './server-state.ts'
export * from './speech.ts'
export * from './tool-policy.ts'
