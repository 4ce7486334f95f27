import type { Catalogue } from '../catalogue/types';
import { type Accounts, createAccounts } from './accounts';
import { createFormTokens, type FormTokens } from './formTokens';
import { createLiveCatalogue, type LiveCatalogue } from './liveCatalogue';

/** Everything the services remember. Each server has its own; a reset makes a new one. */
export interface World {
  readonly catalogue: LiveCatalogue;
  readonly accounts: Accounts;
  readonly formTokens: FormTokens;
  /** Profile variables of the marketing service, by e-mail address. */
  readonly marketing: Map<string, Readonly<Record<string, unknown>>>;
  /** Help-desk tickets, by id. */
  readonly tickets: Map<string, Readonly<Record<string, unknown>>>;
}

export function createWorld(catalogue: Catalogue): World {
  const accounts = createAccounts(catalogue.tables.videos);
  return {
    catalogue: createLiveCatalogue(catalogue),
    accounts,
    formTokens: createFormTokens(),
    marketing: new Map(accounts.all().map((account) => [account.email, account.marketing])),
    tickets: new Map(),
  };
}
