/** The documents' process within a test: carries out its jobs without another process. */
export { carryOut } from '../jobs.ts'
