/** The fixture application is a package of its own, in which the names of this one's rooms mean nothing. */
export { removeFolder } from '#shared/lib/testing'
