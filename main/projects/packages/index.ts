/** Projects that travel between computers and people, as one file. */
export { toPackageName } from './manifest.ts'
export { ProjectPackageIo } from './project-package-io.ts'
