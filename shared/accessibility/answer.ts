import { messageOf } from '#shared/lib'
import { type NativeResult, ResultType } from './native-module.ts'

/** Why the system or a program tells nothing. */
export class Refusal extends Error {
  readonly resultType: ResultType

  constructor(resultType: ResultType, message: string) {
    super(message)
    this.resultType = resultType
  }
}

export const unlessRefused = <Result>(work: () => Result): Result | null => {
  try {
    return work()
  } catch (error) {
    if (error instanceof Refusal) return null
    throw error
  }
}

/** What fails or finds nothing is told, never thrown: callers may sit in another program's code. */
export const answer = async <Data>(
  work: () => Data | null | Promise<Data | null>,
): Promise<NativeResult<Data>> => {
  try {
    const data = await work()
    return data === null ? { resultType: ResultType.NotFound } : { resultType: ResultType.Ok, data }
  } catch (error) {
    const resultType = error instanceof Refusal ? error.resultType : ResultType.InternalError
    return { resultType, errors: [messageOf(error)] }
  }
}
