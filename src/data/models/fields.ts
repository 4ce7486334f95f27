// Does nothing in this app: see BaseModel.ts.
/** Marks of an earlier release's model classes. They say what a property stands for, and change nothing about it. */
const mark: PropertyDecorator = () => {};

export const field = (_column: string) => mark;
export const date = (_column: string) => mark;
export const json = (_column: string, _sanitizer: (value: unknown) => unknown) => mark;
export const children = (_table: string) => mark;
export const relation = (_table: string, _column: string) => mark;
export const lazy = mark;
export const action = mark;
export const readonly = mark;

export const sanitizeJson = <T>(value: T): T => value;
