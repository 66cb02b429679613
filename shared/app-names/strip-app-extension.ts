/** "Safari.app" and "notepad.exe" are known as "Safari" and "notepad". */
export const stripAppExtension = (name: string): string => name.trim().replace(/\.(?:app|exe)$/i, '')
