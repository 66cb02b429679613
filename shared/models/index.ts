/** Language models that run on this computer: what people see of them, and what every process agrees on. */
export * from './downloads.ts'
export * from './errors.ts'
export * from './llama.ts'
export * from './model-types.ts'
export * from './models.ts'
export * from './runtime.ts'
