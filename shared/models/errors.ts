/** Whether an error says that a server, or the network, can't be reached. */
export const isNetworkError = (message: string): boolean =>
  /net::|ECONNREFUSED|ETIMEDOUT|ENOTFOUND|ENETUNREACH|ERR_NETWORK|ERR_CONNECTION|ERR_INTERNET|fetch failed|ERR_SSL_PROTOCOL_ERROR/i.test(
    message,
  )
