/** Whether nobody on the line can put something else in the place of what comes from this address. */
export const arrivesUntouched = (address: string): boolean => {
  const { protocol, hostname } = new URL(address)
  return (
    protocol === 'https:' || (protocol === 'http:' && ['127.0.0.1', 'localhost', '[::1]'].includes(hostname))
  )
}
