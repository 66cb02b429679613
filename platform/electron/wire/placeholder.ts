/** The empty page that a new window of the browser starts with; its address tells the windows apart. */
const start = 'data:text/html,norvanta-'

export const placeholderAddress = (number: number): string => `${start}${number}`
export const isPlaceholder = (address: string): boolean => address.startsWith(start)
