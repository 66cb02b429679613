/** A file as a data address, put in its place by the build. */
declare module '*.woff2?inline' {
  const address: string
  export default address
}
