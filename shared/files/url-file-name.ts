/**
 * The name that a file gets from its address; empty when it has none that can stand alone, so that no
 * address leads out of the folder which the file is put into.
 */
export const getUrlFileName = (url: string): string => {
  const [path = ''] = url.split(/[?#]/)
  const name = path.slice(path.lastIndexOf('/') + 1)
  const decoded = decode(name)
  return isPlainFileName(decoded) ? decoded : ''
}

const decode = (text: string): string => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** False for what names no file, or one in another folder. */
export const isPlainFileName = (name: string): boolean =>
  name !== '' && name !== '.' && name !== '..' && !/[\\/\0]/.test(name)
