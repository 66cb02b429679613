export { isMsixPackage, type Runtime } from './msix.ts'
export { loadNativeAccessibility } from './native-accessibility.ts'
export { getMacOSMajorVersion, getProcessOS } from './process-os.ts'
export { userDataFolder } from './user-data.ts'
