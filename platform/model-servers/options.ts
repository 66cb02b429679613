export type Options<Name extends string, Switch extends string> = Readonly<Partial<Record<Name, string>>> & {
  readonly switches: ReadonlySet<Switch>
}

/**
 * Reads a program's options. Some have a value, and `valued` says what that is called. With one that it doesn't know
 * the program ends.
 */
export const readOptions = <Name extends string, Switch extends string>(
  args: readonly string[],
  valued: Readonly<Record<string, Name>>,
  switches: readonly Switch[],
): Options<Name, Switch> => {
  const fail = (message: string): never => {
    process.stderr.write(`error: ${message}\n`)
    process.exit(1)
  }
  const values: Partial<Record<Name, string>> = {}
  const found = new Set<Switch>()
  for (let index = 0; index < args.length; index++) {
    const argument = args[index] ?? ''
    const known = switches.find((name) => name === argument)
    const name = Object.hasOwn(valued, argument) ? valued[argument] : undefined
    if (known) found.add(known)
    else if (name) values[name] = args[++index] ?? fail(`expected value for argument: ${argument}`)
    else fail(`invalid argument: ${argument}`)
  }
  return { ...values, switches: found }
}
