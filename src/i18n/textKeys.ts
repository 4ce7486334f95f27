import type en from './catalogues/en.json';

type Category = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other';
type IsText<Node> = Node extends string ? true : [Exclude<keyof Node, Category>] extends [never] ? true : false;

/** A name that itself holds a dot is no path: `t` never finds it. */
type KeysOf<Group, Path extends string = ''> = {
  [Name in keyof Group & string]: Name extends `${string}.${string}`
    ? never
    : IsText<Group[Name]> extends true
      ? `${Path}${Name}`
      : KeysOf<Group[Name], `${Path}${Name}.`>;
}[keyof Group & string];

/** These are put together while the app runs, from codes that the device or a service gives. */
type KeyOfLanguage = `appLanguage.${string}` | `vocari.sheet.languageNames.${string}`;

/** Every text of the app by its path in the English catalogue; a group of plural forms is one text. */
export type TextKey = KeysOf<typeof en> | KeyOfLanguage;
