/**
 * Answers that can't be used, told apart by their names: the browser's transfers fail in a worker, which hands over no
 * classes.
 */
const NAMES = { wrongPart: 'WrongPartError', otherFile: 'OtherFileError' } as const;

export const answerError = (kind: keyof typeof NAMES, message: string): Error =>
  Object.assign(new Error(message), { name: NAMES[kind] });

const isNamed = (name: string) => (error: unknown) => error instanceof Error && error.name === name;

/** The service has answered with another part of the file than the one asked for. */
export const isWrongPart = isNamed(NAMES.wrongPart);

/** A page or other facts came in the file's place. */
export const isOtherFile = isNamed(NAMES.otherFile);
