/** The letter to support that the mail app opens with: what the user wrote, and what support always has to ask for. */

/** Read by the people who look after the app on phones. */
const RECIPIENT = 'device-feedback@vyk.example';

export interface Diagnostics {
  readonly nowMs: number;
  readonly packageName: string;
  readonly appVersion: string;
  readonly buildNumber: string;
  readonly deviceName: string;
  readonly model: string;
  readonly osName: string;
  readonly osVersion: string;
  readonly brand: string;
  readonly networkType: string;
  readonly ipAddress: string;
  readonly currentLocale: string;
  /** The setting, for example "system". */
  readonly appLocale: string;
  readonly subtitleName: string | undefined;
  readonly subtitleSetting: string;
  readonly systemLocale: string;
  readonly videoSyncVersion: number;
  readonly translationSyncVersion: number;
  readonly newRecommendations: boolean | null;
  readonly allTalks: string | null;
  readonly isAuthenticated: boolean;
  readonly email: string | null | undefined;
}

const versionText = (version: number) => (version > 0 ? String(version) : '');

/** Tools read these lines: their labels stay as they are. */
export function diagnosticsBlock(facts: Diagnostics): string {
  const lines: readonly (readonly [label: string, value: unknown])[] = [
    ['Timestamp', facts.nowMs],
    ['Package Name', facts.packageName],
    ['App Version', facts.appVersion],
    ['Build Number', facts.buildNumber],
    ['Device', facts.deviceName],
    ['Model', facts.model],
    ['OS Name', facts.osName],
    ['SDK Version', facts.osVersion],
    ['Brand', facts.brand],
    ['Network Type', facts.networkType],
    ['IP Address', facts.ipAddress],
    ['Language - App', `${facts.currentLocale} (${facts.appLocale})`],
    ['Language - Subtitle', `${facts.subtitleName ?? 'off'} ${facts.subtitleSetting}`],
    ['Language - System', facts.systemLocale],
    ['Video Version', versionText(facts.videoSyncVersion)],
    ['Translation Version', versionText(facts.translationSyncVersion)],
    ['Notification - Recommendations', facts.newRecommendations],
    ['Notifications - New Talks', facts.allTalks],
    ['Authenticated', facts.isAuthenticated ? 'yes' : 'no'],
  ];
  const email = facts.email ? `Email: ${facts.email}` : '';
  return `\n\n\n${'-'.repeat(42)}\n\n${lines.map(([label, value]) => `${label}: ${value}\n`).join('')}${email}\n`;
}

export const mailLink = (subject: string, body: string): string =>
  `mailto:${RECIPIENT}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
