/**
 * The address with which the browser opens a new window; it tells the windows apart. No answer ever comes from
 * there, so the first page that the application loads is the first in the window's history.
 */
export const placeholderHost = 'norvanta-window.localhost'

export const placeholderAddress = (number: number): string => `http://${placeholderHost}/${number}`
export const isPlaceholder = (address: string): boolean => address.startsWith(`http://${placeholderHost}/`)
