import { version } from '../../package.json'

/** The application's version, as people see it and as the cloud is told. */
export const LIB_VERSION: string = version
