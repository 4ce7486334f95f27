/** What is known of the build and the device when the app loads; none of it changes while it runs. */
export interface Facts {
  /** For example "1.0.0". */
  readonly version: string;
  readonly buildNumber: string;
  readonly applicationId: string;
  readonly isProduction: boolean;
  readonly isStaging: boolean;
  readonly isEndToEndTest: boolean;
  readonly isTablet: boolean;
  /** The browser stands in for an Android phone and says so. */
  readonly os: 'android' | 'ios';
  /** Android's API level; 0 elsewhere. */
  readonly apiLevel: number;
  readonly osVersion: string;
  /** For example "Android". */
  readonly osName: string;
  readonly model: string;
  readonly manufacturer: string;
  /** What is written on the device; often the manufacturer. */
  readonly brand: string;
}

export interface FactsFacility {
  readonly facts: Facts;
  /** An identifier of this installation, the same over restarts. */
  uniqueId(): Promise<string>;
  /** What its owner calls the device; empty where it does not tell. May reject, like the next. */
  deviceName(): Promise<string>;
  /** Within the local network; empty without one, as on a cellular connection. */
  ipAddress(): Promise<string>;
}
