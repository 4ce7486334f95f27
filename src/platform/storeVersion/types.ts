export interface StoreVersion {
  /** Whether the store offers a newer version of the app than this one. */
  isUpdateNeeded(applicationId: string): Promise<boolean>;
  /** The app's page in the store. */
  pageAddress(applicationId: string): string;
}
