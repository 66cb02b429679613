/** What the assistant can do on this computer. */
export * from './built-in-tools.ts'
