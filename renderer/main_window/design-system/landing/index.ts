/** The look of the pages that people see before they are signed in, or when nothing else can be shown. */
export * from './landing.ts'
