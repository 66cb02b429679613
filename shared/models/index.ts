/** Language models that run on this computer, as people see and choose them. */
export * from './models.ts'
