/** Keys of a window's web storage; session storage belongs to one window, local storage to all. */

/** The access token, in session storage: every call of the cloud reads it there. */
export const TAVICOR_ACCESS_TOKEN_STORE = 'TAVICOR_ACCESS_TOKEN'
/** The sealed refresh token, in local storage: while it is there, somebody is signed in. */
export const TAVICOR_REFRESH_TOKEN_STORE = 'TAVICOR_REFRESH_TOKEN'
/** When the access token expires, in local storage, as the cloud wrote it. */
export const TAVICOR_ACCESS_EXPIRATION = 'TAVICOR_ACCESS_EXPIRATION'
