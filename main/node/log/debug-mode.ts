/** Fixed when the process loads: true while the desktop framework's own logging is switched on. */
export const IsDebugMode = process.env.ELECTRON_ENABLE_LOGGING === 'true'
