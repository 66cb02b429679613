export { isMsixPackage, type Runtime } from './msix.ts'
export { loadNativeAccessibility } from './native-accessibility.ts'
export { getProcessOS } from './process-os.ts'
export { userDataFolder } from './user-data.ts'
