export { isMsixPackage, type Runtime } from './msix.ts'
export { getProcessOS } from './process-os.ts'
export { userDataFolder } from './user-data.ts'
