import { type DialogAction, openDialog } from './openDialog';

/** Who can come in through Google or Apple here; any other address would do as well. */
const ACCOUNTS = [
  { name: 'Mara Lindqvist', email: 'mara@vyk.example' },
  { name: 'Noor Haddad', email: 'noor@vyk.example' },
  { name: 'Ilya', email: 'ilya@vyk.example' },
  { name: 'June Okafor', email: 'june@vyk.example' },
  { name: 'Someone new', email: 'someone.new@vyk.example' },
] as const;

interface Options {
  readonly testID: string;
  readonly title: string;
  /** What can go wrong on a phone, by the `code` of its error. */
  readonly failures: Readonly<Record<string, string>>;
}

/** A sheet in the manner of the phone's own. Null when it was closed; rejects with the failure that was chosen. */
export function chooseAccount({ testID, title, failures }: Options): Promise<string | null> {
  return new Promise((resolve, reject) => {
    const accounts = ACCOUNTS.map(
      ({ name, email }): DialogAction => ({
        text: name,
        detail: email,
        testID: `${testID}_${email}`,
        look: 'row',
        onPress: () => resolve(email),
      }),
    );
    const faults = Object.entries(failures).map(
      ([code, text]): DialogAction => ({
        text,
        testID: `${testID}_${code}`,
        look: 'quiet',
        onPress: () => reject(Object.assign(new Error(text), { code })),
      }),
    );
    const onDismiss = () => resolve(null);
    const cancel: DialogAction = { text: 'Cancel', testID: `${testID}_Cancel`, onPress: onDismiss };
    openDialog({ testID, title, isSheet: true, actions: [...accounts, ...faults, cancel], onDismiss });
  });
}
