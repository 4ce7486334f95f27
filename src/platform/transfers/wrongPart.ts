const NAME = 'WrongPartError';

/** The service has answered with another part of the file than the one asked for. */
export const wrongPart = (message: string): Error => Object.assign(new Error(message), { name: NAME });

/** By its name: the browser's transfers fail in a worker, which hands over no classes. */
export const isWrongPart = (error: unknown): boolean => error instanceof Error && error.name === NAME;
