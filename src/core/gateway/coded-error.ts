/**
 * Gives an Error a code for programs to check, which is also its message unless another is passed.
 */
export interface CodedError extends Error {
  code: string
}

export function codedError(code: string, message = code): CodedError {
  return Object.assign(new Error(message), { code })
}
